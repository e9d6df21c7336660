/*
 * Sorts a round's word tiles under two headings, with `letter` as the link between them.
 * prepareLevel gives the headings A and B, addTiles stamps each tile with the letter of its
 * heading, and headingOf and the hints go by that. prepareLevel must therefore run before the
 * first round, and ResetGameFields between rounds, since addTiles appends to tiles_. A sorted tile
 * stays in tiles_, marked as done, but moves from the row to a place under its heading.
 */
#include "wordgames/spelling/modes/CatagoryMode.h"

#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CatagoryMode);

namespace {

// Needs a place that is still empty. Trades swap letters one for one, so a heading gets no more
// than three tiles in a round.
SceneObject& freePlaceUnder(const SpellingGameItem& heading) {
    auto& places = heading.dropArea->children();
    return **std::ranges::find_if(places, [](auto& place) { return place->childCount() == 0; });
}

}  // namespace

int CatagoryMode::prepareLevel() {
    catagoryA->letter = U'A';
    catagoryB->letter = U'B';
    words_ = WordTriples(*manager);
    return words_.rounds();
}

// A round

void CatagoryMode::ResetGameFields() {
    // Sorted tiles have left the row for the headings, so clearing the row alone would leave them
    // standing there.
    for (auto& tile : std::exchange(tiles_, {})) world().destroy(tile->object());
    availableLettersParent->clear();
}

int CatagoryMode::setUpRound(int roundNumber) {
    const std::size_t triple = words_.tripleOf(roundNumber);
    showHeadings(triple);
    addTiles(triple);
    return int(tiles_.size());
}

void CatagoryMode::showHeadings(std::size_t triple) {
    catagoryA->show(words_.spokenEntry(words_.set().catagoryNames, triple));
    catagoryB->show(words_.spokenEntry(words_.set().catagory2Names, triple));
    catagoryA->popIn(0);
    catagoryB->popIn(0.15f);
}

void CatagoryMode::addTiles(std::size_t triple) {
    std::vector<std::pair<GameplayObject, char32_t>> words;
    for (std::size_t i = 0; i < WordTriples::wordsPerRound; ++i) {
        // Triple 2 takes the entries 6, 7 and 8 of both lists. The letter is paired with its word
        // before the shuffle, so the two stay together.
        const std::size_t index = triple * WordTriples::wordsPerRound + i;
        words.emplace_back(words_.spokenEntry(words_.set().catagoryObjects, index), catagoryA->letter);
        words.emplace_back(words_.spokenEntry(words_.set().catagory2Objects, index), catagoryB->letter);
    }
    Random::shuffle(words);
    for (const auto& [word, letter] : words) {
        SpellingGameItem& tile = addItem(*charTemplate, *availableLettersParent, "word_" + word.word);
        tile.letter = letter;
        tile.show(word);
        tiles_.push_back(&tile);
    }
}

/// A word may stand under both headings.
bool CatagoryMode::belongs(SpellingGameItem& tile, const SpellingGameItem& target) {
    // A trade changes the tile's letter to that of the target, so headingOf agrees with where the
    // tile was dropped.
    return SpellingGameMode::belongs(tile, target) || tradeFor(target.letter, tile, tiles_);
}

void CatagoryMode::accept(SpellingGameItem& tile, SpellingGameItem& target) {
    tile.settleIn(freePlaceUnder(target));
    tile.setAsDone();
    tile.hintText->object().parent()->hide();
    target.hop();
    // Five tiles count as steps and the sixth solves the round, which makes up the six of
    // scoresPerRound.
    if (!manager->CheckWinConditions()) manager->countStep();
}

// Help

std::vector<Narrator::Clip> CatagoryMode::task() const {
    return {catagoryA->spoken, orClip, catagoryB->spoken};
}

SpellingGameMode::Items CatagoryMode::unsorted() const {
    Items left = tiles_;
    std::erase_if(left, [](auto& tile) { return tile->isDone(); });
    return left;
}

SpellingGameItem& CatagoryMode::headingOf(const SpellingGameItem& tile) const {
    return tile.letter == catagoryA->letter ? *catagoryA : *catagoryB;
}

Gesture CatagoryMode::gestureFor(const SpellingGameItem& tile) const {
    return {&tile.object(), &freePlaceUnder(headingOf(tile))};
}

/// Written, spoken and shown, for those who can't read it.
void CatagoryMode::giveHint() {
    Items left = unsorted();
    SpellingGameItem& tile = *Random::pick(left);
    const SpellingGameItem& heading = headingOf(tile);
    tile.hintText->text = heading.text();
    tile.hintText->object().parent()->show();
    tile.hop();
    manager->host->narrator->sayAfterChime(tile.spoken);
    manager->host->narrator->sayNext(heading.spoken);
    manager->host->hand->show(gestureFor(tile));
}

}  // namespace Kelvaro
