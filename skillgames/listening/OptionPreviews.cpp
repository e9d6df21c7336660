/*
 * Plays the answers of a listening game through one shared MidiPlaylist, either all in a loop or
 * one alone. Each item passes the playlist's events on to its button's transport and highlight. An
 * answerId serves as the item's number, so the items must be added in that order after clear.
 * Nothing is stored here: the state lives in the playlist and in the game round.
 */
#include "skillgames/listening/OptionPreviews.h"

#include "engine/core/Log.h"
#include "skillgames/round/SkillGameManagerBase.h"

using namespace engine;

namespace Kelvaro::SkillGame {

MidiPlaylist& OptionPreviews::midiPlaylist() {
    return SkillGameManagerBase::manager().object().getOrAdd<MidiPlaylist>();
}

void OptionPreviews::clear() {
    // Stopped while the items and their handlers still exist.
    midiPlaylist().Stop();
    midiPlaylist().ClearMidiItems();
}

void OptionPreviews::add(MusicOptionButton& button, const Transport& transport) {
    // The handlers below hold references to the item and the button, so both must stay in place
    // until the playlist is cleared. The transport is copied.
    MidiPlaylistItem& item = midiPlaylist().AddMidiItem();
    item.obj = &button;
    Event<>& songEnd = button.midiSeqKaraokeScript->OnFinished;
    const auto end = [&button, &songEnd, transport] {
        // Disconnected before the stop, so that stopping the song can't count as finishing it.
        songEnd.disconnect(button);
        transport.stop();
        button.OnHighlightOff();
    };
    item.OnPlay.connect(button, [&button, &songEnd, &item, transport] {
        // An item can be played again and again; without this, each play would add another handler
        // for the same song end.
        songEnd.disconnect(button);
        songEnd.connect(button, [&item] { item.Finished(); });
        button.midiSeqKaraokeScript->repeatBarSelection = false;
        transport.play();
        button.OnHighlightOn();
    });
    item.OnPause.connect(button, transport.pause);
    item.OnContinue.connect(button, transport.resume);
    item.OnStop.connect(button, end);
    // Only a song that ran to its end moves the playlist on; a stopped one just tidies up.
    item.OnFinished.connect(button, [end] {
        end();
        midiPlaylist().Next();
    });
}

void OptionPreviews::playAll() {
    MidiPlaylist& playlist = midiPlaylist();
    playlist.Stop();
    playlist.playNext = playlist.loop = true;
    if (playlist.SetPlayingItemNr(0)) playlist.Play();
}

void OptionPreviews::playAlone(int nr) {
    MidiPlaylist& playlist = midiPlaylist();
    playlist.Stop();
    playlist.playNext = playlist.loop = false;
    // Nothing plays if the playlist doesn't accept the number.
    if (playlist.SetPlayingItemNr(nr)) playlist.Play();
}

/// Stopping the replay of the right answer would leave the round without an end.
void OptionPreviews::OnClickMusicPlayButton(MusicPlayButton& playButton) {
    if (!SkillGameManagerBase::gameRound().firstPassDone) return;
    playButton.isOn ? midiPlaylist().Stop() : playAlone(playButton.musicOptionButton->answerId);
}

void OptionPreviews::playCorrectAnswer(const SkillGameManagerBase& game, std::string_view logName) {
    logInfo("{0} - PlayCorrectAnswer", logName);
    game.gameRound().replayingCorrect = true;
    for (const OptionButton* button : game.FindOptionButtons()) {
        if (!game.IsCorrectOption(*button)) continue;
        logInfo("{0} - Play Correct {1}", logName, button->answerId);
        // Only the first right answer found is replayed, even if several are right.
        return playAlone(button->answerId);
    }
}

void OptionPreviews::hidePlayingMidi() {
    for (OptionButton* button : SkillGameManagerBase::FindOptionButtons()) button->OnHighlightOff();
}

void OptionPreviews::showCurrentlyPlayingMidi() {
    hidePlayingMidi();
    for (OptionButton* button : SkillGameManagerBase::FindOptionButtons())
        if (midiPlaylist().IsPlayingItemNr(button->answerId)) button->OnHighlightOn();
}

bool OptionPreviews::stopAndJudge(SkillGameManagerBase& game, IOptionButton& answer) {
    // If no answer is taken now, the previews and the waiting routines go on untouched, but the
    // judge is still asked and its verdict returned.
    if (game.CanAnswer()) {
        hidePlayingMidi();
        game.manager().stopRoutines();
        midiPlaylist().Stop();
        game.disableAllOptionsButtons();
    }
    return game.manager().checkAnswerOption_Internal(answer);
}

}  // namespace Kelvaro::SkillGame
