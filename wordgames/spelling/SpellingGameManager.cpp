/*
 * Takes a level through its rounds: onStart picks the content and the mode and opens the first
 * round, and from then on the mode says what a touch means. Drops, taps and hints pass through
 * here and count only while isRoundOpen. CheckDrag lowers boxesLeft, and with none left
 * CheckWinConditions closes the round. closeRound then either schedules NextChallenge or ends the
 * level.
 */
#include "wordgames/spelling/SpellingGameManager.h"

#include <algorithm>

#include "wordgames/content/LevelChoice.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SpellingGameManager);

namespace {

// In seconds.
constexpr float pauseBetweenRounds = 2.5f, leastPauseBeforeScore = 1;

}  // namespace

// The level

void SpellingGameManager::onStart() {
    // The level must be taken first, as chooseMode goes by its type.
    takeSelectedLevel();
    chooseMode();
    const int rounds = mode_->prepareLevel();
    // Rounds are numbered from 0, so 5 of them end with number 4.
    totalRoundCount = rounds - 1;
    if (rounds == 0) {
        gameFinished = true;
        const std::string fault = firstFault({wordListenItemsA.get(), wordListenItemsB.get()});
        return gameStatusUI->refuseLevel(fault.empty() ? mode_->whyNoRounds() : fault);
    }
    gameStatusUI->maxTime = mode_->secondsPerScore;
    gameStatusUI->expectRounds(rounds * mode_->scoresPerRound());
    mode_->object().show();
    host->instruction = mode_->instruction;
    host->nextGesture = [this] { return isRoundOpen() ? mode_->nextGesture() : Gesture(); };
    host->greet();
    NewSpellingChallenge();
}

void SpellingGameManager::takeSelectedLevel() {
    const LevelChoice choice = LevelChoice::current();
    level = choice.level;
    levelNr = choice.levelNr;
    if (!level) return;
    kelvaroReadingLevelType = level->kelvaroReadingLevelType;
    if (level->catagory) wordItemsCatagory = level->catagory;
    if (level->quizDataSoundsSO) dataSoundsSO = level->quizDataSoundsSO;
}

// The first mode stands in when none has the wanted type; if several have it, the last one wins.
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
    // A word with 3 seconds left is heard out; in silence the pause is still 1 second.
    const auto lastWord = float(host->narrator->secondsLeft());
    callLater(&SpellingGameManager::SaveProgress, std::max(leastPauseBeforeScore, lastWord));
}

void SpellingGameManager::SaveProgress() { gameStatusUI->saveProgress(); }

// Rounds

void SpellingGameManager::NewSpellingChallenge() {
    challengeFinished = host->isResting = false;
    gameStatusUI->startTimer();
    mode_->ResetGameFields();
    boxesLeft = mode_->setUpRound(roundNumber);
    host->ask(mode_->task());
}

// Does nothing while a round is open, so a stray call can't skip one.
void SpellingGameManager::NextChallenge() {
    if (!challengeFinished) return;
    ++roundNumber;
    NewSpellingChallenge();
}

bool SpellingGameManager::CheckWinConditions() {
    host->isHandWanted = false;
    if (boxesLeft > 0) return false;
    closeRound(RoundEnd::Solved);
    return true;
}

void SpellingGameManager::closeRound(RoundEnd end) {
    host->isHandWanted = false;
    gameStatusUI->closeRound(end);
    if (end == RoundEnd::Solved) {
        gameStatusUI->stars->ShowStars(roundNumber + 1);
        host->cheer();
        mode_->celebrate();
        // After the last round the score board has the word.
        if (roundNumber < totalRoundCount) host->sayPraise();
    }
    host->isResting = true;
    gameStatusUI->stopTimer();
    // challengeFinished stays false after the last round, which keeps NextChallenge from going
    // past it; gameFinished closes the round instead.
    if (roundNumber >= totalRoundCount) return endLevel();
    challengeFinished = true;
    callLater(&SpellingGameManager::NextChallenge, pauseBetweenRounds);
}

void SpellingGameManager::countStep() {
    gameStatusUI->Correct();
    host->mascot->play("jump");
}

void SpellingGameManager::countFault() {
    gameStatusUI->FaultMade(/*startNewChallenge=*/false);
    host->comfort();
}

// What the child does

void SpellingGameManager::drop(SpellingGameItem& item, Vec3 point) {
    if (!isRoundOpen()) return;
    if (item.hasComeBack()) return item.itemButtonTap();
    SpellingGameItem* target = mode_->targetNear(item, point);
    // joined is also told when there is no target, while a tile let go near none is no fault.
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
    // Counted before accept, so that a CheckWinConditions call made in there would see the new
    // number.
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

}  // namespace Kelvaro
