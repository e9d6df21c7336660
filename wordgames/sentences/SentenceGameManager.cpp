/*
 * Plays a word-order puzzle round by round: a sentence is cut into words, which lie shuffled in a
 * pool and are dragged into a bar with a slot for each. currentWords is the solution; slots and
 * tiles are both built from it. A drop arrives through checkDrag, which has the bar checked once
 * it is full. A wrong bar stays open, a right one closes the round, and a coroutine starts the
 * next after a pause. The check, the hint and the gesture all ask firstWrongSlot, so they agree on
 * what is still to be done.
 */
#include "wordgames/sentences/SentenceGameManager.h"

#include <algorithm>
#include <charconv>

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/graphics/Graphics.h"
#include "engine/text/Characters.h"
#include "engine/ui/Box.h"
#include "engine/ui/PlaceUnder.h"
#include "engine/ui/Row.h"
#include "shared/Speech.h"
#include "wordgames/content/LevelChoice.h"
#include "wordgames/host/Furniture.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SentenceGameManager);

namespace {

/// At every single blank.
SentenceGameManager::Words splitSentence(const std::string& sentence) {
    // Starting with one word means an empty sentence gives one empty word; two blanks in a row
    // give an empty word between them.
    SentenceGameManager::Words words(1);
    for (const char letter : sentence) {
        if (letter == ' ')
            words.emplace_back();
        else
            words.back() += letter;
    }
    return words;
}

/// Its own mark, which is taken off; or else a full stop.
std::string takeEndMark(std::string& sentence) {
    // "Who is it ?" loses " ?" and gives "?". Where there is nothing but marks, npos + 1 is 0 and
    // the whole text is taken off.
    const std::size_t end = sentence.find_last_not_of(" .!?") + 1;
    const std::string mark = withoutOuterBlanks(sentence.substr(end));
    sentence.erase(end);
    return mark.empty() ? "." : mark;
}

bool soundSame(const std::string& one, const std::string& other) {
    return lowerCase(one) == lowerCase(other);
}

/// A wide screen has less height to spare.
float pictureScale() {
    const float aspect = graphics().screenSize().x / graphics().screenSize().y;
    return aspect >= 1.7f ? 0.55f : aspect >= 1.5f ? 0.75f : 1;
}

}  // namespace

SentenceGameManager::Words SentenceGameManager::shuffleWords(const Words& words) {
    constexpr int mostRetries = 10;
    Words shuffled = words;
    Random::shuffle(shuffled);
    // The limit is needed for a sentence of one word, or of equal words, which has no other order
    // and would be shuffled for ever.
    for (int i = 0; i < mostRetries && shuffled == words; ++i) {
        logInfo("Randomizing sentence for the: {0} time", i);
        Random::shuffle(shuffled);
    }
    return shuffled;
}

// The level

void SentenceGameManager::onStart() {
    takeSelectedLevel();
    // takeSelectedLevel cuts totalRounds down to the sentences there are, so 0 means an empty
    // level. Without sentenceDataSO it isn't cut, and currentSentence is played as it was set.
    if (totalRounds == 0) return gameStatusUI->refuseLevel();
    gameStatusUI->expectRounds(totalRounds);
    host->nextGesture = [this] { return nextGesture(); };
    host->greet();
    startNewRound();
}

void SentenceGameManager::onLateFrame() {
    insertSceneTemplateHere->transform.setLocalScale({pictureScale(), pictureScale(), 1});
}

void SentenceGameManager::takeSelectedLevel() {
    const auto [level, number] = LevelChoice::current();
    if (level) {
        levelNr = number;
        sentenceDataSO = level->sentenceDataSO;
        if (level->quizDataSoundsSO) quizDataSoundsSO = level->quizDataSoundsSO;
    }
    if (!sentenceDataSO) return;
    const bool isInOrder = level && level->useQuestionsInOrder;
    const std::size_t available = sentenceDataSO->sentence.size();
    totalRounds = isInOrder ? int(available) : std::min(totalRounds, int(available));
    firstSentence_ = firstEntryOfLevel(levelNr, totalRounds, available);
    // Clips count from 1. With 8 sentences played in order, level number 2 begins at clip 1 + 8 *
    // 2 = 17; otherwise the clip number is the sentence's index plus 1.
    firstClipNr_ = 1 + (isInOrder ? totalRounds * levelNr : int(firstSentence_));
}

// A round

void SentenceGameManager::startNewRound() {
    getNextSentance();
    // Has to come before the question is asked: showImage, called in here, settles whether the
    // picture holder is active.
    resetSentence();
    // Where no picture shows what the sentence is, it is said.
    host->ask({insertSceneTemplateHere->isActive() ? nullptr : reading()});
    isRoundOpen_ = true;
    gameStatusUI->startTimer();
    gameStatusUI->startCountdown();
}

void SentenceGameManager::resetSentence() {
    // A copy, since takeEndMark cuts it and reading needs currentSentence whole. The mark and the
    // words must be new before spawnSentence, because the last slot shows the mark as soon as it
    // is made.
    std::string sentence = currentSentence;
    endMark = takeEndMark(sentence);
    currentWords = splitSentence(sentence);
    destroyWords();
    spawnSentence();
    showImage();
}

void SentenceGameManager::getNextSentance() {
    if (!sentenceDataSO) return;
    const std::size_t index = firstSentence_ + std::size_t(roundNr);
    currentSentence = sentenceDataSO->sentence.at(index);
    const std::string number = index < sentenceDataSO->sceneNr.size() ? sentenceDataSO->sceneNr[index] : "";
    // from_chars leaves its target alone when it finds no number, so without this the last round's
    // picture would come back.
    sceneNr = 0;
    std::from_chars(number.data(), number.data() + number.size(), sceneNr);
}

void SentenceGameManager::destroyWords() {
    structureSentence->clear();
    availableWords->clear();
    slots.clear();
    tiles.clear();
}

void SentenceGameManager::spawnSentence() {
    for (const std::string& word : shuffleWords(currentWords)) {
        const std::size_t number = slots.size();
        slots.push_back(&addWord(*structureSentence, number));
        slots.back()->makeSlot(int(number));
        if (readsFromRight(currentSentence)) slots.back()->object().setSiblingIndex(0);
        tiles.push_back(&addWord(availableWords->addChild("place"), number));
        tiles.back()->makeTile(word);
    }
    shrinkToFit(*availableWords);
    fitBar();
}

SentenceGameSlot& SentenceGameManager::addWord(SceneObject& parent, std::size_t number) {
    SentenceGameSlot& made = *wordTemplate->make(&parent).get<SentenceGameSlot>();
    made.manager = this;
    popUp(*made.body, 0.06f * float(number));
    return made;
}

/// A long sentence makes it smaller as a whole, so that it is never wider than the pool.
void SentenceGameManager::fitBar() {
    const Line& row = *structureSentence->get<Line>();
    float width = row.padding[0] + row.padding[2];
    for (const auto& tile : tiles) width += tile->get<Box>()->size.x + row.spacing;
    // The tiles are as wide as slots that hold their words, so the bar has room for them from the
    // start. Four words at a cellSize of 150 need at least 750; if that is the width, a pool of
    // 600 scales the bar to 0.8.
    width = std::max(width, cellSize * float(currentWords.size() + 1));
    const float scale = std::min(1.f, availableWords->get<Box>()->size.x / width);
    structureSentence->get<Box>()->size.x = width;
    structureSentence->transform.setLocalScale({scale, scale, 1});
}

void SentenceGameManager::showImage() {
    SceneObject& holder = *insertSceneTemplateHere;
    for (int i = 1; i < holder.childCount(); ++i) holder.child(i)->hide();
    // sceneNr counts from 1; 0, a number beyond the list or an empty entry means no picture.
    const bool hasPicture =
        sceneNr >= 1 && sceneNr <= int(sceneTemplates.size()) && sceneTemplates[sceneNr - 1];
    holder.setActive(hasPicture);
    if (!hasPicture) return;
    sceneTemplates[sceneNr - 1]->show();
    popUp(*sceneTemplates[sceneNr - 1]);
}

Narrator::Clip SentenceGameManager::reading() const {
    if (!quizDataSoundsSO) return nullptr;
    const std::string name = quizDataSoundsSO->fileName + std::to_string(firstClipNr_ + roundNr);
    const auto recording = quizDataSoundsSO->findAudioClip(name);
    return recording ? recording : spokenWord(currentSentence);
}

// What the child does

SentenceGameSlot* SentenceGameManager::slotNear(Vec3 point) const {
    constexpr float reach = 60;  // canvas units
    const auto slot = placeUnder(
        point, slots, [](const auto& slot) { return &slot->object(); }, reach);
    return slot ? slot->get() : nullptr;
}

const std::string& SentenceGameManager::asWrittenIn(const SentenceGameSlot& slot,
                                                    const std::string& word) const {
    // Where "The" is wanted, "the" becomes "The", so that firstWrongSlot can compare exactly. The
    // result is a reference to currentWords or to the argument, so copy it to keep it.
    const std::string& wanted = currentWords.at(slot.slotIndex);
    return soundSame(word, wanted) ? wanted : word;
}

void SentenceGameManager::checkDrag(SentenceGameSlot& dragWord, SentenceGameSlot& sentenceSlot) {
    if (!isRoundOpen_) return;
    host->isHandWanted = false;
    sentenceSlot.hold(dragWord);
    // A slot that only shows a hint has no lastWord, so the bar isn't full until a tile is dragged
    // there.
    if (std::ranges::all_of(slots, [](auto& slot) { return bool(slot->lastWord); })) checkVictory();
}

SentenceGameSlot* SentenceGameManager::firstWrongSlot() const {
    for (const auto& slot : slots)
        if (!slot->lastWord || slot->word != currentWords[slot->slotIndex]) return slot.get();
    return nullptr;
}

void SentenceGameManager::checkVictory() {
    if (!firstWrongSlot()) return celebrate();
    logInfo("Nice try! no stars for u?");
    tween(*structureSentence).colorTo(inCorrectColor, 0.25f).colorTo(oldColor, 0.5f);
    gameStatusUI->FaultMade(/*startNewChallenge=*/false);
    host->narrator->say(host->tryAgain);
    host->isHandWanted = true;
}

void SentenceGameManager::celebrate() {
    logInfo("Sentence Completed!");
    // From here slots give up no word and checkDrag takes none, so the finished bar stays as it is
    // through the pause.
    isRoundOpen_ = false;
    tween(*structureSentence).colorTo(correctColor, 0.25f);
    gameStatusUI->Correct();
    gameStatusUI->stopTimer();
    gameStatusUI->timer->stopTimer();
    host->cheer();

    // Fetched before roundNr goes up, since reading works out the clip's number from it.
    const Narrator::Clip sentence = reading();
    host->narrator->sayAfterChime(sentence);
    const bool gameFinished = roundNr >= totalRounds - 1;
    if (gameFinished)
        gameStatusUI->keepResult();
    else
        ++roundNr;
    run(StartNextRoundAfterDelay(sentence ? float(host->narrator->secondsLeft()) : 1.5f, gameFinished));
}

Routine SentenceGameManager::StartNextRoundAfterDelay(float delay, bool gameFinished) {
    co_await seconds(delay);
    if (gameFinished) {
        insertSceneTemplateHere->hide();
        gameStatusUI->saveProgress();
        logInfo("Game Finished");
    } else {
        host->sayPraise();
        tween(*structureSentence).colorTo(oldColor, 0.25f);
        startNewRound();
    }
}

// Help

void SentenceGameManager::getHint() {
    SentenceGameSlot* slot = firstWrongSlot();
    if (!slot) return;
    const std::string& word = currentWords[slot->slotIndex];
    slot->showHint(word, gameStatusUI->hintsColor);
    // showHint has already sent back a wrong tile from this slot. If the word sits in another
    // slot, that one is emptied too; on a tile resetSlot does nothing.
    whereIs(word).resetSlot();
    gameStatusUI->HintGiven();
    host->narrator->sayAfterChime(spokenWord(word));
}

SentenceGameSlot& SentenceGameManager::whereIs(const std::string& word) const {
    for (const auto& tile : tiles)
        if (soundSame(tile->word, word) && tile->object().isActive()) return *tile;
    // Ask only for the word of a wrong slot. Tiles and slots share the same words, so while one
    // slot lacks its word, a tile with it is in the pool or in a slot that wants another.
    // Otherwise this would dereference the end.
    return **std::ranges::find_if(slots, [&](auto& slot) {
        return slot->lastWord && soundSame(slot->word, word) && currentWords[slot->slotIndex] != slot->word;
    });
}

Gesture SentenceGameManager::nextGesture() const {
    const SentenceGameSlot* slot = firstWrongSlot();
    if (!slot) return {};
    return {&whereIs(currentWords[slot->slotIndex]).object(), &slot->object()};
}

}  // namespace Kelvaro
