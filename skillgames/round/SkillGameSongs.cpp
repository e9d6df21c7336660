/*
 * Loads a song into a musician's player, decides how its playback starts, and looks after the
 * metronome and the piano tempo. setMidiFileOnCharacter clears the player, sets its flags,
 * initialises it and then picks the way to start. changeMidiInstruments passes on a callback that
 * sets up the metronome where the level wants one; from then on the time keeper's beats arrive in
 * TimeKeeper_OnBeat, which drops them once gameEnded is set.
 */
#include <fmt/format.h>

#include <cmath>

#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "engine/text/Label.h"
#include "skillgames/round/SkillGameManagerScript.h"
#include "skillgames/round/SkillGameNotationHelper.h"

using namespace engine;

namespace Kelvaro {

using enum SharedUtil::LevelTypeEnum;

namespace {

/// A line and length bars in place of lit notes, hit windows and the ball.
void setUpForSinging(Notation::NotationController& notation) {
    notation.highlightIfPlayingNote = notation.highlightUpcomingNote = notation.highlightHittableNote = false;
    notation.highlightPausedNote = notation.highlightNotePianoKey = false;
    notation.useHitWindow = notation.useNotationBall = notation.usePlaybackLength = false;
    notation.skipOptTimingCurve = false;
    notation.showPositionLine = notation.useFreqSpan = notation.useFreqSpanLineOnlyIfCorrect = true;
    notation.useExactPosition = notation.useKaraokeMode = true;
}

// The vocals and music flags follow from the clips the level has: one with music alone leaves
// vocals false. Clips, lyric track and flags are in place before Initialize runs.
void loadWithRecordings(MidiSeqKaraokeScript& player, SkillGameRound::Song song,
                        const KelvaroLevelSO& level) {
    logInfo("SGMB.setMidiFileOnCharacter - kelvaroLevel");
    logInfo("SGMB.setMidiFileOnCharacter - acVoval = {0}", level.acVocal ? level.acVocal->name() : "");
    logInfo("SGMB.setMidiFileOnCharacter - acMusic = {0}", level.acMusic ? level.acMusic->name() : "");
    player.vocalsClip = level.acVocal;
    player.musicClip = level.acMusic;
    player.lyricTrack = level.lyricTrackNr;
    player.vocals = bool(level.acVocal);
    player.music = bool(level.acMusic);
    player.Initialize(std::move(song), level.acVocal, level.acMusic);
}

}  // namespace

void SkillGameManagerScript::setMidiFileOnCharacter(CharacterScript& characterScript, Song midifile,
                                                    bool play, int nr,
                                                    const std::function<void()>& afterLoading,
                                                    const KelvaroLevelSO* kelvaroLevel) {
    MidiSeqKaraokeScript& player = *characterScript.midiSeqKaraokeScript();
    Notation::NotationController* notation = SkillGameNotationHelper::notationOf(characterScript);
    const bool isSung = isType(typeKaraokeLS);
    // The player is reused from song to song, so the last one is cleared and stopped before flags
    // are set for the next.
    player.cleanUpMidi();
    player.Stop();
    // Singing, piano and clapping share the instrument flags, but singing goes without the router.
    // For other level types these three flags stay as they were.
    if (isSung || isType(typePianoLS, typeClapLS)) {
        player.setInstrumentByTrackName = player.useInstrumentTrack = true;
        player.useMidiRouter = !isSung;
    }
    if (isSung && notation) setUpForSinging(*notation);
    if (isSung && kelvaroLevel)
        loadWithRecordings(player, std::move(midifile), *kelvaroLevel);
    else
        player.Initialize(std::move(midifile));

    // Runs after the song is initialised and before a Play from here, so the callback can still
    // adjust the player ahead of the first note.
    if (afterLoading) afterLoading();
    // Without notation the song starts at once, pick-up bar included. With notation, rhythm and
    // melody levels start 0.2 seconds later, and other types aren't started here even if `play` is
    // true.
    if (!notation && play) player.Play(/*withPickUpBar=*/true);
    if (notation && play && isType(typeRhythm, typeMelody)) run(waitAndThenPlayMidi(&player, 0.2f));
    if (notation && skillGameManagerPiano) skillGameManagerPiano->loadNotationPiano(nr, player, *notation);
}

Routine SkillGameManagerScript::waitAndThenPlayMidi(Ref<MidiSeqKaraokeScript> songPlayer, float wait) {
    logInfo("waitAndThenPlayMidi");
    co_await seconds(wait);
    // Tested after the wait rather than before it, as the reference may have become empty in the
    // meantime.
    if (songPlayer) songPlayer->Play();
}

void SkillGameManagerScript::changeMidiInstruments(const Numbers& instrumentsToUse,
                                                   SceneObject* instrumentListToUse) {
    // The return value tells the helper whether a metronome is in use; the beats it passes become
    // the metronome's time signature numerator.
    const auto startMetronome = [this](int beats) {
        if (checkIfWeShouldUseMetronome()) addTimeKeeperBeat(beats);
        return checkIfWeShouldUseMetronome();
    };
    run(Util::GameHelper::changeMidiInstrumentsAfterDelay(characterScripts().items, instrumentsToUse,
                                                          instrumentListToUse, startMetronome));
}

bool SkillGameManagerScript::checkIfWeShouldUseMetronome() const {
    return gameManagerScript && gameManagerScript->kelvaroLevel &&
           gameManagerScript->kelvaroLevel->useMetronome;
}

void SkillGameManagerScript::addTimeKeeperBeat(int timeSignatureNumerator) {
    auto& onBeat = midi().timeKeeper.onBeat;
    // Disconnecting first keeps one connection per manager. Without it, a second change of
    // instruments would have each beat update the metronome twice.
    onBeat.disconnect(*this);
    onBeat.connect(*this, [this](int beat, int, int) { TimeKeeper_OnBeat(beat); });
    kelvaroRhythmMetronome->setupMetronome(timeSignatureNumerator);
}

void SkillGameManagerScript::TimeKeeper_OnBeat(int beat) {
    if (!gameEnded) kelvaroRhythmMetronome->updateStatus(beat);
}

void SkillGameManagerScript::ChangeTempoWithSlider(Slider* slider) {
    if (slider || !isType(typePiano) || !pianoTempoSlider || !skillGameManagerPiano) return;
    // The exchange yields false on the first change alone, so startSpeed holds the speed from
    // before the slider had any effect, not one already overridden.
    if (!std::exchange(startSpeedSet, true)) startSpeed = skillGameManagerPiano->currentSpeed();
    // The slider counts in per cent and the manager in shares: 80 becomes 0.8 here and "80%" in
    // the text.
    skillGameManagerPiano->overrideSpeedByShare(pianoTempoSlider->value / 100);
    if (Label* text = pianoTempoSlider->object().getBelow<Label>(/*inactiveToo=*/true))
        text->text = fmt::format("{}%", std::lrint(pianoTempoSlider->value));
}

}  // namespace Kelvaro
