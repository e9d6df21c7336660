/*
 * Runs a listening round: two characters say their words in turn, and the child's choice of
 * character is judged. setUpRound fills both characters, draws the word to find and queues the
 * first reading; playAudio and wordFinishedReadingForCharacter then alternate, with callLater
 * between them, until checkWordListenAnswer cancels the loop. wordsHeard_ and firstHeardAt_, set
 * by the reading side, decide when an answer or a helping gesture is allowed. ResetGameFields has
 * to clear the counters between rounds, since setUpRound leaves them as they are.
 */
#include "wordgames/spelling/modes/WordListenMode.h"

#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordListenMode);

namespace {

constexpr float pauseBeforeWord = 1, pauseBeforeRepeating = 2;  // seconds

}  // namespace

// The shorter list sets the number of rounds, so that both at(round) calls in setUpRound stay in
// range: lists of 5 and 3 items give 3. A missing list gives 0.
int WordListenMode::prepareLevel() {
    onlooker->hide();
    const auto &first = manager->wordListenItemsA, &second = manager->wordListenItemsB;
    return first && second ? int(std::min(first->objects.size(), second->objects.size())) : 0;
}

int WordListenMode::setUpRound(int roundNumber) {
    const auto round = std::size_t(roundNumber);
    wordListenCharacters.at(0)->setSpellingGameItem(manager->wordListenItemsA->objects.at(round));
    wordListenCharacters.at(1)->setSpellingGameItem(manager->wordListenItemsB->objects.at(round));
    const GameplayObject& wordListenActiveWord = Random::pick(wordListenCharacters)->gameplayObject;
    // Compares words, not characters: if both items hold the same word, either character is right.
    // At least one is, because the active word was drawn from these two, and nextGesture relies on
    // that.
    for (auto& character : wordListenCharacters)
        character->hasCorrect = character->gameplayObject.word == wordListenActiveWord.word;
    wordListenActiveWordSpellingGameItem->show(wordListenActiveWord);
    wordListenActiveWordSpellingGameItem->popIn(0);

    manager->gameStatusUI->stopTimer();  // until there has been something to hear
    callLater(&WordListenMode::startReadingForCurrentCharacter, pauseBeforeWord);
    // The single answer that the round waits for; checkWordListenAnswer takes it off boxesLeft.
    return 1;
}

// Reading

void WordListenMode::startReadingForCurrentCharacter() {
    wordListenCharacters[currentCharacter]->playAudio();
}

// Moves the loop on by one word. The time is noted at the first word only, so later repeats don't
// push back the moment from which taps count.
void WordListenMode::wordFinishedReadingForCharacter() {
    manager->gameStatusUI->startTimer();
    if (wordsHeard_++ == 0) firstHeardAt_ = Time::realNow;
    if (++currentCharacter == wordListenCharacters.size()) return finishedReadingForAllCharacters();
    callLater(&WordListenMode::startReadingForCurrentCharacter, pauseBeforeWord);
}

void WordListenMode::finishedReadingForAllCharacters() {
    currentCharacter = 0;
    callLater(&WordListenMode::startReadingForCurrentCharacter, pauseBeforeRepeating);
}

// The answer

bool WordListenMode::isAnswered() const {
    return canBeAnswered() && input().latestPressAt() >= firstHeardAt_;
}

bool WordListenMode::checkWordListenAnswer(const WordListenCharacter& wordListenCharacter) {
    // The next reading may already be queued, and would otherwise talk over the answer.
    cancelCalls();
    for (auto& character : wordListenCharacters) {
        character->stopAllInvokes();
        character->showAnswer();
        if (character->hasCorrect) character->figure->playFromStart("wave");
    }
    manager->host->narrator->sayAfterChime(wordListenActiveWordSpellingGameItem->spoken);
    --manager->boxesLeft;
    if (wordListenCharacter.hasCorrect) return manager->CheckWinConditions();
    manager->closeRound(RoundEnd::Lost);
    return false;
}

// Help

Gesture WordListenMode::nextGesture() const {
    // With two characters this waits for four words, that is two full turns.
    if (wordsHeard_ < 2 * wordListenCharacters.size()) return {};
    const auto right =
        std::ranges::find_if(wordListenCharacters, [](auto& each) { return each->hasCorrect; });
    return {.from = &(*right)->object(), .isTap = true};
}

void WordListenMode::giveHint() {
    for (auto& character : wordListenCharacters) {
        if (!character->hasCorrect) continue;
        character->hintSpotlight->show();
        character->figure->playFromStart("jump");
    }
}

}  // namespace Kelvaro
