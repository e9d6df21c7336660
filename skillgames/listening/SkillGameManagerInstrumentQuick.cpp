/*
 * Runs an instrument quiz in which the music is started once and plays on across rounds. Each
 * round raises a counter and starts a coroutine that ends the game if it is due, clears the old
 * round, then chooses and hands out new instruments.
 */
#include "skillgames/listening/SkillGameManagerInstrumentQuick.h"

#include "engine/core/Log.h"
#include "skillgames/listening/OptionPreviews.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(SkillGameManagerInstrumentQuick);

void SkillGameManagerInstrumentQuick::setupSkillGame() {
    logInfo("InstrumentSkillGameSetup");
    Layout layout = layoutFor(difficulty());
    // One performer, whatever the layout for this difficulty says.
    layout.performers = 1;
    setUpWith(layout);
}

void SkillGameManagerInstrumentQuick::startNewSkillGameRound() {
    // Has to come before the coroutine, which takes a count of 1 as the first round.
    ++roundNr;
    manager().run(startNewInstrumentQuickSkillGameRound());
}

Routine SkillGameManagerInstrumentQuick::startNewInstrumentQuickSkillGameRound() {
    co_await nextFrame();
    if (EndGameIfShould()) co_return;
    clearRound();
    co_await seconds(0.5);
    if (gameRound().gameEnded) co_return;
    chooseRound(/*counterAbove=*/0);
    showPlayerOptionButtons();
    handOutInstruments();
    // Once only: connecting OnFinished again each round would pile up handlers that all restart
    // the piece.
    if (IsFirstRound_Internal()) startPiece();
    co_await enableButtonsWithFirstNote();
}

/// It repeats at once, where the player's own repeat would wait.
void SkillGameManagerInstrumentQuick::startPiece() {
    for (MidiSeqKaraokeScript* player : characterScripts()->players()) {
        player->OnFinished.connect(*this, [player] { player->Play(); });
        player->Play();
    }
}

void SkillGameManagerInstrumentQuick::playCorrectAnswer() {
    OptionPreviews::playCorrectAnswer(*this, "InstrumentQuick");
}

}  // namespace Kelvaro::SkillGame
