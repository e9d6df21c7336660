/*
 * Has a word spelled by dragging its letters into boxes. prepareLevel collects the words, and
 * setUpRound turns one into a row of boxes in reading order and a shuffled row of tiles. Blanks
 * get a hidden box but no tile, so boxes_ and tiles_ start at equal length. accept fills a box and
 * removes the tile, and the difference between the two lists then tells how many letters are
 * placed. Tiles aren't bound to boxes: any tile with the same letter, in either case, will do.
 */
#include "wordgames/spelling/modes/SpellingMode.h"

#include <cmath>

#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/text/Characters.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SpellingMode);

namespace {

constexpr char32_t blank = U' ';

bool isSameLetter(char32_t one, char32_t other) { return lowerCase(toText(one)) == lowerCase(toText(other)); }

bool canBeSpelled(const GameplayObject& item) {
    const std::u32string letters = charactersOf(item.word);
    // Blanks count towards the limit, so "ice cream" just fits with nine. A word of nothing but
    // blanks is refused, as it would leave no box to fill.
    return letters.size() <= SpellingMode::mostLetters && letters.find_first_not_of(blank) != letters.npos;
}

}  // namespace

std::u32string SpellingMode::ShuffleLetters(const std::u32string& wordToScramble,
                                            const std::vector<std::string>& rudeWords) {
    constexpr int mostTries = 12;
    std::vector letters(wordToScramble.begin(), wordToScramble.end());
    const auto holds = [&](const std::string& word) {
        return !std::ranges::search(letters, word, isSameLetter).empty();
    };
    const auto isUnfit = [&] {
        return std::ranges::equal(letters, wordToScramble) || std::ranges::any_of(rudeWords, holds);
    };
    // The letters start out equal to the word, so at least one shuffle is made. A word such as "a"
    // or "oo" has no other order: it uses up all twelve tries and comes back unchanged.
    for (int i = 0; i < mostTries && isUnfit(); ++i) Random::shuffle(letters);
    return {letters.begin(), letters.end()};
}

// The level

const GameplayObjects* SpellingMode::wordSet() const {
    if (manager->level && manager->level->spellingObjects) return manager->level->spellingObjects.get();
    const auto& sets = manager->dictionaryObjects;
    // Levels without words of their own take the sets in turn: level number 7 with five sets gets
    // the one at index 2.
    return sets.empty() ? nullptr : sets[std::size_t(manager->levelNr) % sets.size()].get();
}

int SpellingMode::prepareLevel() {
    if (const GameplayObjects* set = wordSet())
        for (const GameplayObject& item : set->objects)
            if (wordItems.size() < mostRounds && canBeSpelled(item)) wordItems.push_back(item);
    return int(wordItems.size());
}

std::string SpellingMode::whyNoRounds() const {
    const GameplayObjects* set = wordSet();
    return set ? noWordOfAtMost(mostLetters, *set) : "";
}

// A round

void SpellingMode::ResetGameFields() {
    activeWordParent->clear();
    availableLettersParent->clear();
    boxes_.clear();
    tiles_.clear();
}

int SpellingMode::setUpRound(int roundNumber) {
    const GameplayObject& item = wordItems.at(std::size_t(roundNumber));
    currentWord = item.word;
    displayImage->show(item);
    displayImage->popIn(0);

    std::u32string wordToSpell = charactersOf(currentWord);
    addBoxes(wordToSpell);
    // The boxes are made before the blanks go, so "ice cream" has nine boxes, one of them hidden,
    // and eight tiles.
    std::erase(wordToSpell, blank);
    addTiles(ShuffleLetters(wordToSpell, rudeWords->wordlist));
    return int(boxes_.size());
}

void SpellingMode::addBoxes(const std::u32string& wordToSpell) {
    for (std::size_t i = 0; i < wordToSpell.size(); ++i) {
        SpellingGameItem& box = addItem(*boxTemplate, *activeWordParent, fmt::format("box_{}", i));
        box.letter = wordToSpell[i];
        // Moving each new box to the front puts the first letter at the far right. boxes_ still
        // follows the order of reading, so hints begin with the first letter.
        if (readsFromRight(currentWord)) box.object().parent()->setSiblingIndex(0);
        // The hidden box keeps the gap between two words. Left out of boxes_, it is neither a
        // target nor counted as something to do.
        if (box.letter == blank)
            box.object().hide();
        else
            boxes_.push_back(&box);
    }
    shrinkToFit(*activeWordParent);
}

void SpellingMode::addTiles(const std::u32string& scrambledWord) {
    constexpr Color shade{0.8f, 0.76f, 0.82f};
    // Each round starts one colour further on: round 2 with four colours takes the indices 2, 3,
    // 0, 1. tileColors must not be empty.
    std::size_t turn = std::size_t(manager->roundNumber);
    for (const char32_t letter : scrambledWord) {
        SpellingGameItem& tile = addItem(*charTemplate, *availableLettersParent, "letter_" + toText(letter));
        tile.letter = letter;
        tile.textChar->text = toText(letter);
        tile.spoken = spokenLetter(letter);
        tile.foreGroundImage->color = tileColors.at(turn++ % tileColors.size());
        tile.backgroundImage->color = tile.foreGroundImage->color * shade;
        tiles_.push_back(&tile);
    }
    shrinkToFit(*availableLettersParent);
}

bool SpellingMode::belongs(SpellingGameItem& tile, const SpellingGameItem& target) {
    return target.acceptsDrag && isSameLetter(tile.letter, target.letter);
}

void SpellingMode::accept(SpellingGameItem& tile, SpellingGameItem& target) {
    constexpr std::array<float, mostLetters> majorScale{0, 2, 4, 5, 7, 9, 11, 12, 14};  // semitones
    // This tile is still in the list, so the first letter gives 0 and plays at normal pitch, while
    // the fourth gives 3, which is 5 semitones or a factor of about 1.33. With nine boxes the last
    // index is 8, the end of the scale; a higher mostLetters needs more notes.
    chime->pitch = std::exp2(majorScale.at(boxes_.size() - tiles_.size()) / 12);
    chime->play();

    // From here on firstEmptyBox passes this box over.
    target.acceptsDrag = false;
    target.spoken = tile.spoken;
    // Shows the box's own letter and not the tile's, so "Anna" keeps its capital whichever "a" was
    // dragged.
    target.textChar->text = toText(target.letter);
    target.textChar->color = inkColor;
    target.setAsDone();
    target.hop();
    // Leaves the list while it still exists. Nothing may use `tile` after it is destroyed.
    std::erase(tiles_, &tile);
    world().destroy(tile.object());
    if (!manager->CheckWinConditions()) manager->host->mascot->play("jump");
}

void SpellingMode::celebrate() {
    hopAll(boxes_);
    displayImage->wobble();
    manager->host->narrator->sayAfterChime(displayImage->spoken);
}

// Help

std::vector<Narrator::Clip> SpellingMode::task() const { return {displayImage->spoken}; }

// Needs a box that is still open.
SpellingGameItem& SpellingMode::firstEmptyBox() const {
    return **std::ranges::find_if(boxes_, [](auto& box) { return box->acceptsDrag; });
}

Gesture SpellingMode::nextGesture() const {
    const SpellingGameItem& box = firstEmptyBox();
    // There is a match for every open box, since each accepted letter takes away one box and one
    // tile that are equal but for case.
    const auto tile =
        std::ranges::find_if(tiles_, [&](auto& left) { return isSameLetter(left->letter, box.letter); });
    return {&(*tile)->object(), &box.object()};
}

void SpellingMode::giveHint() {
    SpellingGameItem& box = firstEmptyBox();
    // The box goes on accepting a tile, so the child still has to fill it; accept then replaces
    // the hint's colour with inkColor.
    box.textChar->text = toText(box.letter);
    box.textChar->color = manager->gameStatusUI->hintsColor;
    box.spoken = spokenLetter(box.letter);
    box.hop();
    manager->host->narrator->sayAfterChime(box.spoken);
}

}  // namespace Kelvaro
