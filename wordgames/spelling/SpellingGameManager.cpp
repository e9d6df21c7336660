#include "wordgames/spelling/SpellingGameManager.h"

#include "app/GameManagerScript.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SpellingGameManager);

namespace {

// In seconds.
constexpr float pauseBetweenRounds = 2.5f, pauseBeforeScore = 1, patience = 5;

}  // namespace

// The level

void SpellingGameManager::onStart() {
    takeSelectedLevel();
    chooseMode();
    const int rounds = mode_->prepareLevel();
    totalRoundCount = rounds - 1;
    if (rounds == 0) {
        gameFinished = true;
        return gameStatusUI->refuseLevel(firstFault({wordListenItemsA.get(), wordListenItemsB.get()}));
    }
    gameStatusUI->maxTime = mode_->secondsPerScore;
    gameStatusUI->expectRounds(rounds * mode_->scoresPerRound());
    mode_->object().show();
    mascot->play("wave");
    narrator->say(mode_->instruction);
    NewSpellingChallenge();
}

void SpellingGameManager::takeSelectedLevel() {
    const auto game = GameManagerScript::instance;
    if (!game) return;
    levelNr = std::max(game->selectedLevelNr, 0);
    auto* selected = dynamic_cast<KelvaroReadingLevel*>(game->kelvaroLevel.get());
    if (!selected || selected->levelType != SharedUtil::LevelTypeEnum::wendrel_SpellingGame) return;
    level = selected;
    kelvaroReadingLevelType = level->kelvaroReadingLevelType;
    if (level->catagory) wordItemsCatagory = level->catagory;
    if (level->quizDataSoundsSO) dataSoundsSO = level->quizDataSoundsSO;
}

void SpellingGameManager::chooseMode() {
    mode_ = modes.at(0);
    for (auto& other : modes)
        if (other->type() == kelvaroReadingLevelType) mode_ = other;
    mode_->manager = this;
}

void SpellingGameManager::endLevel() {
    gameFinished = true;
    gameStatusUI->keepResult();
    quitButton->hide();  // the score board is about to come
    callLater("SaveProgress", pauseBeforeScore);
}

void SpellingGameManager::SaveProgress() { gameStatusUI->saveProgress(); }

// Rounds

void SpellingGameManager::NewSpellingChallenge() {
    challengeFinished = false;
    gameStatusUI->startTimer();
    mode_->ResetGameFields();
    boxesLeft = mode_->setUpRound(roundNumber);
    mode_->ask();
}

void SpellingGameManager::NextChallenge() {
    if (!challengeFinished) return;
    ++roundNumber;
    NewSpellingChallenge();
}

bool SpellingGameManager::CheckWinConditions() {
    needsShowingHow_ = false;
    if (boxesLeft > 0) return false;
    gameStatusUI->Correct();
    mascot->playFromStart("cheer");
    confetti->play();
    mode_->celebrate();
    // After the last round the score board has the word.
    if (roundNumber < totalRoundCount) narrator->sayNext(Random::pick(praise));
    endRound();
    return true;
}

void SpellingGameManager::loseRound() {
    needsShowingHow_ = false;
    gameStatusUI->FaultMade(/*startNewChallenge=*/true);
    endRound();
}

void SpellingGameManager::passRound() {
    gameStatusUI->StartingNewChallenge();
    endRound();
}

void SpellingGameManager::endRound() {
    gameStatusUI->stopTimer();
    if (roundNumber >= totalRoundCount) return endLevel();
    challengeFinished = true;
    callLater("NextChallenge", pauseBetweenRounds);
}

void SpellingGameManager::countStep() {
    gameStatusUI->Correct();
    mascot->play("jump");
}

void SpellingGameManager::countFault() {
    gameStatusUI->FaultMade(/*startNewChallenge=*/false);
    if (narrator->isSilent()) narrator->say(tryAgain);
}

// What the child does

void SpellingGameManager::drop(SpellingGameItem& item, Vec3 point) {
    if (!isRoundOpen()) return;
    SpellingGameItem* target = mode_->targetNear(item, point);
    if (item.connect)
        mode_->joined(item, target);
    else if (target)
        CheckDrag(item, *target);
}

bool SpellingGameManager::CheckDrag(SpellingGameItem& draggedObject, SpellingGameItem& comparisonObject) {
    if (!mode_->belongs(draggedObject, comparisonObject)) {
        draggedObject.wobble();
        countFault();
        return false;
    }
    --boxesLeft;
    mode_->accept(draggedObject, comparisonObject);
    return true;
}

void SpellingGameManager::selectCharItem(SpellingGameItem& spellingGameItem) {
    if (isRoundOpen()) mode_->select(spellingGameItem);
}

void SpellingGameManager::giveHint() {
    if (!isRoundOpen()) return;
    mode_->giveHint();
    gameStatusUI->HintGiven();
}

void SpellingGameManager::repeatInstruction() {
    mascot->playFromStart("jump");
    if (!isRoundOpen()) return;
    narrator->say(mode_->instruction);
    mode_->ask();
}

/// A child who hasn't yet found out what to do is shown, again and again.
void SpellingGameManager::onFrame() {
    if (!needsShowingHow_ || !isRoundOpen()) return;
    const bool isBusy = input().touchCount() > 0 || hand->isShowing();
    idleTime_ = isBusy ? 0 : idleTime_ + Time::delta;
    if (idleTime_ > patience) hand->show(mode_->nextGesture());
}

}  // namespace Kelvaro
