/*
 * Drives two listening games in which a song is played and the player picks its notation. A round
 * ends the game if it is due, draws songs, puts their pictures on the buttons, and goes on in
 * showRound() through a callback from loading the right song. The rhythm game keeps that path and
 * replaces the setup, the choice of songs and the instrument list.
 */
#include "skillgames/listening/SkillGameManagerMelody.h"

#include "skillgames/round/SkillGameNotationHelper.h"

namespace Kelvaro::SkillGame {

using Util::GameHelper;

REGISTER(SkillGameManagerMelody);
REGISTER(SkillGameManagerRhythm);

void SkillGameManagerMelody::setupSkillGame() {
    setUpWith({canvasUI().melodySkillGame, canvasUI().melodyOptionButtons, canvasUI().melodyBackground});
    layOutOptions(1, optionCount());
}

void SkillGameManagerMelody::customize_onClickScript(OnClickScript& onClickScript) {
    onClickScript.normalSprite = highlightSprite("border_9slice1");
    onClickScript.shadowSprite = highlightSprite("fill_9slice1");
    onClickScript.get<engine::Image>()->color = AnswerColor::neutral;
}

void SkillGameManagerMelody::startNewSkillGameRound() {
    if (EndGameIfShould()) return;
    chooseRound();
    // The pictures follow the order of randomlyChosenOptions, so chooseRound() must have run.
    GameHelper::showPlayerOptionButtons(GameHelper::getCertainSpritesFromArray(
        gameRound().randomlyChosenOptions, gameRound().skillGameMidiImages));
    setCorrectMidiFileOnCharacters([this] { showRound(); });
}

void SkillGameManagerMelody::chooseRound() {
    const auto& level = gameManagerScript().kelvaroLevel;
    const int count = int(GameHelper::findAllPlayerOptionButtons().size());
    // A level in order moves on by a full set of answers: with two buttons and `tries` at 2, the
    // set starts at 4.
    offer(level && level->useQuestionsInOrder ? optionsFrom(count * scoreHandler().tries) : randomOptions());
}

void SkillGameManagerMelody::showRound() {
    SkillGameNotationHelper::linkPlayerOptionButtonsToNotationRhythmOrMelody(
        gameRound().correctOption, gameRound().randomlyChosenOptions, notationFiles());
    prepareToListen();
    // Both routines wait out the same lead-in side by side. The second then plays the song whose
    // first note lets the first enable the buttons.
    manager().run(enableButtonsWithSong());
    manager().run(waitAndThenPlayAllCharactersMidi(leadIn, /*repeatTrack=*/true));
}

void SkillGameManagerRhythm::setupSkillGame() {
    constexpr int singleAnswer = 100;
    setUpWith({canvasUI().rhythmSkillGame, canvasUI().rhythmOptionButtons, canvasUI().rhythmBackground});
    layOutOptions(1, gameManagerScript().currentDifficulty == singleAnswer ? 1 : optionCount());
}

void SkillGameManagerRhythm::chooseRound() {
    if (!manager().useDebugNonRandomPool) return SkillGameManagerMelody::chooseRound();
    // Starts at `tries` itself, so sets overlap: two buttons start from song 0, then from song 1.
    offer(optionsFrom(scoreHandler().tries));
    // Replaces the answer that offer() drew at random, so the right song is the first of the set.
    gameRound().correctOption = {gameRound().randomlyChosenOptions.front()};
}

}  // namespace Kelvaro::SkillGame
