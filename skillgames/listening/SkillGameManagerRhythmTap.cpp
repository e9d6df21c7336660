/*
 * Runs a drumming round: a rhythm is shown, a countdown passes, and the song then repeats while a
 * drum picture changes colour with the beat. Setup connects the beat signal once, and each round
 * starts a delayed coroutine whose handle is kept in song_. The answer button is enabled long
 * before that coroutine plays, so scoring has to be able to cancel it.
 */
#include "skillgames/listening/SkillGameManagerRhythmTap.h"

#include "engine/midi/GeneralMidi.h"
#include "skillgames/round/SkillGameNotationHelper.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(SkillGameManagerRhythmTap);

void SkillGameManagerRhythmTap::setupSkillGame() {
    const SkillGameStage& stage = canvasUI();
    setUpWith({stage.rhythmAndMelodySkillGame, stage.rhythmTap1OptionButton, stage.rhythmTapDrumButton,
               stage.rhythmBackground});
    CharacterScript& musician = *Ref(GetMainCharacterScript());
    musician.characterIsSelected = true;
    musician.midiSeqKaraokeScript()->OnBeatCount.connect(*this, OnBeatCount);
}

/// Three stars don't end this game: all its tries are played.
void SkillGameManagerRhythmTap::startNewSkillGameRound() {
    // The game ends once the tries are used up, and a single star is enough to pass true to
    // endGame().
    if (scoreHandler().tries >= scoreHandler().scoreMaxTries) return endGame(scoreHandler().starCount > 0);
    offer(randomOptions());
    setCorrectMidiFileOnCharacters();
    SkillGameNotationHelper::linkPlayerOptionButtonsToNotationRhythmOrMelodyFind(
        gameRound().correctOption, gameRound().randomlyChosenOptions, notationFiles());
    prepareToListen();
    // The button is usable after 2 seconds, while the song starts after 10, so a round can be over
    // before any music.
    manager().run(waitAndThenEnableButtonsAfterTime(leadIn));
    // Puts the drum on its colour for beat 1 before the player sends any beats.
    OnBeatCount(1);
    song_ = manager().run(playAfterCountDown());
    // Hiding first means that show() starts from a hidden countdown, even if the last one was
    // still up.
    canvasUI().countDown->hide();
    canvasUI().countDown->show();
}

Routine SkillGameManagerRhythmTap::playAfterCountDown() {
    co_await seconds(10);
    if (gameRound().gameEnded) co_return;
    CharacterScript& musician = *GetMainCharacterScript();
    // The musician may have no notation, and the song then plays without a position line.
    if (auto* notation = SkillGameNotationHelper::notationOf(musician)) {
        notation->state = Notation::NotationController::State::PLAYING;
        notation->showPositionLine = notation->useMidiPosition = true;
    }
    MidiSeqKaraokeScript& player = *musician.midiSeqKaraokeScript();
    player.repeatBarSelection = true;
    player.startBar = 0;
    // Bars count from 0 and the last one is included: a piece of 8 bars repeats bars 0 to 7, which
    // is all of it.
    player.endBar = player.barCount() - 1;
    player.Play(/*withPickUpBar=*/true);
}

/// A round that is ticked off early neither counts down any more nor plays.
void SkillGameManagerRhythmTap::addScore() {
    // Cancels the pending start first, or the song could begin after the round was scored.
    manager().stop(song_);
    canvasUI().countDown->hide();
    characterScripts()->StopAllCharactersMidi();
    SongGame::addScore();
}

void SkillGameManagerRhythmTap::OnBeatCount(float beatCount) {
    Image& drumPicture = *canvasUI().rhythmTapDrumButton->child(0)->get<Image>();
    // The fraction is cut off, so 2.9 counts as beat 2. Even beats are green, odd ones red.
    drumPicture.color = int(beatCount) % 2 == 0 ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1};
}

void SkillGameManagerRhythmTap::hitDrum() {
    constexpr int snare = 38;
    GetMainCharacterScript()->playNoteForDuration(snare, 120, percussionChannel, 0.1f);
}

}  // namespace Kelvaro::SkillGame
