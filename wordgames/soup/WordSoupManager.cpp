/*
 * Builds a word search out of the level's words and scores the lines drawn over it. resetGame
 * clears the old grid, lays the words into letters_, and only then makes the cells and the word
 * list from what found room. A selection comes in through check, where wordUnder turns it into a
 * word or nothing, and foundWord or didNotFindWord tells the scorer and the host. placedWords
 * keeps its order as long as the grid lasts, while placedWordSoupWords loses a word when it is
 * found, and the level is won when that runs empty.
 */
#include "wordgames/soup/WordSoupManager.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/text/Characters.h"
#include "engine/ui/Box.h"
#include "engine/ui/Grid.h"
#include "shared/Speech.h"
#include "wordgames/content/LevelChoice.h"
#include "wordgames/host/Furniture.h"
#include "wordgames/soup/WordSoupEntry.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordSoupManager);

namespace {

/// As they are hidden: in lower case, without blanks, each once.
std::vector<std::string> shuffleWords(const std::vector<std::string>& words) {
    std::vector<std::string> distinct;
    for (const std::string& given : words) {
        // Words are compared after the clean-up, so "Ice Cream", "icecream" and a blank line give
        // just "icecream".
        std::string word = lowerCase(composed(given));
        std::erase_if(word, [](char letter) { return letter == ' ' || letter == '\t'; });
        if (!word.empty() && !contains(distinct, word)) distinct.push_back(word);
    }
    Random::shuffle(distinct);
    return distinct;
}

/// The largest cells with which so many fit its box.
void divide(Grid& grid, int rows, int columns) {
    const Vec2 count(columns, rows);
    grid.columns = columns;
    // Between n cells lie n - 1 gaps: a box 430 wide with spacing 10 and 4 columns gives (430 -
    // 30) / 4 = 100 for a cell.
    grid.cellSize = (grid.get<Box>()->size - grid.spacing * (count - 1.f)) / count;
}

}  // namespace

// The level

void WordSoupManager::onStart() {
    const LevelChoice choice = LevelChoice::current();
    if (choice.level) wordSoupDataExtra = choice.level->wordSoupData;
    if (!forceLevelIndex) selectedLevelIndex = choice.levelNr;
    resetGame(true);
    if (placedWords.empty()) return gameStatusUI->refuseLevel();
    host->nextGesture = [this] { return nextGesture(); };
    host->greet();
}

// A level's own list wins, even an empty one, and is taken whole; the scene's sets serve only
// levels without it. From a set, words with a space or of more than seven characters are left out,
// and charactersOf does the counting because size() would count bytes.
void WordSoupManager::fillWordsFromData() {
    constexpr std::size_t mostLetters = 7;
    words = wordSoupDataExtra ? wordSoupDataExtra->wordlist : std::vector<std::string>();
    if (wordSoupDataExtra || wordSoupData.empty()) return;
    const auto& set = wordSoupData[firstEntryOfLevel(selectedLevelIndex, 1, wordSoupData.size())];
    for (const GameplayObject& item : set->objects)
        if (item.word.find(' ') == item.word.npos && charactersOf(item.word).size() <= mostLetters)
            words.push_back(item.word);
}

// The text comes from `words`, the picture and the clip from the first set that has the word. A
// word that no set has goes without a picture and gets its clip from spokenWord.
GameplayObject WordSoupManager::getWordData(const std::string& word) const {
    const auto given = std::ranges::find(words, word, [](auto& each) { return lowerCase(composed(each)); });
    const std::string& asGiven = given == words.end() ? word : *given;
    for (const auto& set : wordSoupData)
        for (const GameplayObject& item : set->objects)
            if (lowerCase(item.word) == word) return {asGiven, item.displayImage, item.readName};
    return {asGiven, nullptr, spokenWord(word)};
}

// After a win victory is already on its way, and it would hide the new grid.
void WordSoupManager::RestartLevel() {
    if (!isWon()) resetGame(true);
}

void WordSoupManager::victory() {
    wordGrid->hide();
    foundWordsLines->hide();
    gameStatusUI->saveProgress();
}

// A grid

void WordSoupManager::resetGame(bool getNewWords) {
    // The cells are still needed to reach their lines, and resetGrid empties that list.
    for (const auto& cell : cells) cell->dropLine();
    host->hand->object().hide();
    // placeWords keeps a grid only if it beats the count in here, so leftovers could shut out the
    // new one.
    placedWordSoupWords.clear();
    resetGrid();
    resetWordList();

    if (getNewWords) fillWordsFromData();
    placeWords(shuffleWords(words));
    letters_.fillEmptyLetters(rudeWords->wordlist);
    printOutGrid();
    makeCells();
    makeWordList();
    // Adds to the count that is there already: 3 with 5 words placed makes 8.
    gameStatusUI->expectRounds(gameStatusUI->totalChallenges + int(placedWords.size()));
}

void WordSoupManager::resetGrid() {
    wordGrid->clear();
    cells.clear();
    letters_.reset(gridRows, gridCols);
}

void WordSoupManager::resetWordList() {
    placedWordList->clear();
    foundWordsLines->clear();
    placedWords.clear();
    foundWords.clear();
}

/// In the fullest of several grids. After the first one long words go first, which find room the hardest.
void WordSoupManager::placeWords(std::vector<std::string> shuffled) {
    const auto inOneGrid = [&] {
        std::vector<PlacedWordSoupWord> placed;
        for (const std::string& word : shuffled)
            if (LetterGrid::Cells cells = letters_.placeWord(charactersOf(word), rudeWords->wordlist);
                !cells.empty())
                placed.push_back({word, std::move(cells)});
        return placed;
    };
    LetterGrid fullest;
    for (int i = 0; i < maxPlaceWordTries && placedWordSoupWords.size() < shuffled.size(); ++i) {
        if (i == 1) std::ranges::stable_sort(shuffled, std::greater(), &std::string::size);
        letters_.reset(gridRows, gridCols);
        auto placed = inOneGrid();
        // A tie keeps the earlier grid: with 6 words and tries that place 4, 5 and 5, the second
        // stays.
        if (placed.size() <= placedWordSoupWords.size()) continue;
        placedWordSoupWords = std::move(placed);
        fullest = letters_;
    }
    // letters_ holds the last try, which may not be the best. If nothing was placed, fullest was
    // never given a size, so the grid that was just reset stays.
    if (!placedWordSoupWords.empty()) letters_ = fullest;
    for (const auto& placed : placedWordSoupWords) placedWords.push_back(placed.word);
    // foundWord takes words out of placedWordSoupWords, but wordUnder must still know where they
    // lay.
    hidden_ = placedWordSoupWords;
}

void WordSoupManager::printOutGrid() const {
    logInfo("======================");
    for (int y = 0; y < gridRows; ++y) {
        std::string row;
        for (int x = 0; x < gridCols; ++x) row += toText(letters_.at({x, y}));
        logInfo("{0}", upperCase(row));
    }
    logInfo("======================");
}

void WordSoupManager::makeCells() {
    divide(*wordGrid->get<Grid>(), gridRows, gridCols);
    // cellAt looks a cell up by letters_.indexOf, so they must be made in that same order.
    for (const LetterGrid::Cell place : letters_.allCells()) {
        auto& cell = *letterTemplate->make(wordGrid.get()).get<WordSoupItemHandler>();
        cell.wordSoupManager = this;
        cell.letter = letters_.at(place);
        cell.textField->text = upperCase(toText(cell.letter));
        cell.object().name = fmt::format("{}_{}", cell.textField->text, cells.size());
        popUp(cell.background->object(), 0.03f * float(place.x + place.y));
        cells.push_back(&cell);
    }
}

void WordSoupManager::makeWordList() {
    constexpr int columns = 2, leastRows = 4;
    // Half the words, rounded up: 9 need 5 rows. With 3 there are still 4 rows, so a short list
    // doesn't get huge entries.
    divide(*placedWordList->get<Grid>(), std::max(leastRows, (int(placedWords.size()) + 1) / columns),
           columns);
    // markAsFound reaches an entry by the word's number in placedWords, so both must keep the same
    // order.
    for (const std::string& word : placedWords)
        placedWordTemplate->make(placedWordList.get())
            .get<WordSoupEntry>()
            ->show(getWordData(word), *host->narrator);
}

// What the child does

ConnectLine& WordSoupManager::beginLine(WordSoupItemHandler& first) {
    ConnectLine& line = *world().copy(dragLine->object(), dragLine->object().parent()).get<ConnectLine>();
    line.from = line.to = &first.object();
    line.object().show();
    return line;
}

void WordSoupManager::showSelections() {
    for (const auto& first : cells)
        for (const auto& cell : first->selection()) cell->showAsSelected();
}

// Needs at least one cell. A hidden word is known by its two ends alone, in either direction, and
// found ones are still recognised, so check doesn't take them for faults.
std::string WordSoupManager::wordUnder(const WordSoupItemHandler::Selection& selection) const {
    const auto joins = [&](const WordSoupItemHandler& one, const WordSoupItemHandler& other) {
        return selection.front() == &one && selection.back() == &other;
    };
    for (const auto& [word, place] : hidden_) {
        const auto &first = cellAt(place.front()), &last = cellAt(place.back());
        if (joins(first, last) || joins(last, first)) return word;
    }
    // Letters may also spell a listed word where it wasn't hidden. Cells t, a, c give "tac" and
    // "cat", and either will do if it is on the list.
    std::string forwards, backwards;
    for (const auto& cell : selection) {
        forwards += toText(cell->letter);
        backwards.insert(0, toText(cell->letter));
    }
    for (const std::string& word : {forwards, backwards})
        if (contains(placedWords, word)) return word;
    return "";
}

void WordSoupManager::check(const WordSoupItemHandler::Selection& selection) {
    if (isWon()) return;
    const std::string word = wordUnder(selection);
    if (selection.size() < 2 && word.empty()) return;
    for (const auto& cell : cells) cell->showAsIdle();  // a hint has served its time
    showSelections();
    word.empty() ? didNotFindWord() : foundWord(word, selection);
}

void WordSoupManager::didNotFindWord() {
    gameStatusUI->FaultMade(/*startNewChallenge=*/false);
    host->comfort();
}

void WordSoupManager::foundWord(const std::string& word, const WordSoupItemHandler::Selection& selection) {
    if (contains(foundWords, word)) return;
    // Must come before the word joins foundWords, since its colour goes by how many were found
    // until now.
    markAsFound(word, selection);
    foundWords.push_back(word);
    std::erase_if(placedWordSoupWords, [&](auto& placed) { return placed.word == word; });
    gameStatusUI->Correct();
    gameStatusUI->startCountdown();
    host->isHandWanted = false;
    host->mascot->playFromStart("jump");

    const Narrator::Clip readName = getWordData(word).readName;
    run(correctWordFound(readName));
    if (!isWon()) return;
    logInfo("WON!");
    host->cheer();
    gameStatusUI->timer->stopTimer();
    gameStatusUI->keepResult();
    // correctWordFound waits 0.75 seconds before it speaks, so a clip of 2 seconds ends at 2.75
    // and the grid goes at 3.
    callLater(&WordSoupManager::victory, 1 + (readName ? float(readName->length()) : 0));
}

void WordSoupManager::markAsFound(const std::string& word, const WordSoupItemHandler::Selection& selection) {
    const Color color = lineColors.at(foundWords.size() % lineColors.size());
    const auto number = std::ranges::find(placedWords, word) - placedWords.begin();
    placedWordList->child(int(number))->get<WordSoupEntry>()->showAsFound();

    SceneObject& line = foundLineTemplate->make(foundWordsLines.get());
    line.get<ConnectLine>()->from = &selection.front()->object();
    line.get<ConnectLine>()->to = &selection.back()->object();
    RoundedBox& band = *line.getBelow<RoundedBox>();
    band.borderColor = color;
    band.color = {color.r, color.g, color.b, band.color.a};
    for (const auto& cell : selection) cell->punch();
}

// The clip is passed by value, as the routine goes on after its caller has returned.
Routine WordSoupManager::correctWordFound(Narrator::Clip readName) {
    co_await seconds(0.75);
    host->narrator->say(readName);
}

// Help

void WordSoupManager::getHint() {
    if (placedWordSoupWords.empty()) return;
    const PlacedWordSoupWord& placed = Random::pick(placedWordSoupWords);
    for (const LetterGrid::Cell cell : placed.cells) {
        logInfo("{0} {1}", cell.x, cell.y);
        cellAt(cell).showAsHint();
    }
    gameStatusUI->HintGiven();
    host->narrator->sayAfterChime(getWordData(placed.word).readName);
}

// Points along the first word not yet found, so it moves on only when that one is found.
Gesture WordSoupManager::nextGesture() const {
    if (placedWordSoupWords.empty()) return {};
    const LetterGrid::Cells& word = placedWordSoupWords.front().cells;
    return {&cellAt(word.front()).object(), &cellAt(word.back()).object()};
}

}  // namespace Kelvaro
