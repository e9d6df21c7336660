/*
 * Hides words in a grid of letters and fills the other cells, testing both steps against a list of
 * rude words. reset comes first, then placeWord for each word, then fillEmptyLetters, which takes
 * its alphabet from what is hidden by then. Both steps put letters in first and then let isPartOf
 * look for what they complete. letters_ holds the grid row by row, with 0 for a cell that is still
 * free.
 */
#include "wordgames/soup/LetterGrid.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "engine/core/Contains.h"
#include "engine/core/Random.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using engine::Random;

void LetterGrid::reset(int rows, int columns) {
    rows_ = rows;
    columns_ = columns;
    letters_.assign(std::size_t(rows * columns), empty);
}

LetterGrid::Cells LetterGrid::allCells() const {
    Cells cells;
    for (int y = 0; y < rows_; ++y)
        for (int x = 0; x < columns_; ++x) cells.push_back({x, y});
    return cells;
}

LetterGrid::Cells LetterGrid::line(Cell start, Cell direction, std::size_t length) const {
    Cells cells;
    for (Cell cell = start; cells.size() < length; cell = {cell.x + direction.x, cell.y + direction.y}) {
        // All or nothing: in 5 columns, 3 letters to the right from x = 3 leave the grid at x = 5,
        // and the cells found so far are dropped.
        if (!contains(cell)) return {};
        cells.push_back(cell);
    }
    return cells;
}

// Hiding words

bool LetterGrid::testPlacement(const Cells& cells, const std::u32string& word) const {
    const auto fits = [this](Cell cell, char32_t letter) { return at(cell) == empty || at(cell) == letter; };
    return !cells.empty() && std::ranges::equal(cells, word, fits);
}

bool LetterGrid::write(const std::u32string& word, const Cells& cells,
                       const std::vector<std::string>& rudeWords) {
    const std::u32string before = letters_;
    for (std::size_t i = 0; i < word.size(); ++i) letters_[indexOf(cells[i])] = word[i];
    // Only a cell that was empty can complete something new. Passing the word's own cells as
    // hidden lets through a rude word that is merely a piece of it.
    const auto isRude = [&](Cell cell) {
        return before[indexOf(cell)] == empty &&
               std::ranges::any_of(rudeWords, [&](auto& rude) { return isPartOf(cell, rude, cells); });
    };
    if (std::ranges::none_of(cells, isRude)) return true;
    letters_ = before;
    return false;
}

LetterGrid::Cells LetterGrid::placeWord(const std::u32string& word,
                                        const std::vector<std::string>& rudeWords) {
    const int ahead = engine::readsFromRight(engine::toText(word.front())) ? -1 : 1;
    Cells directions{{0, 1}, {ahead, 0}, {ahead, 1}};
    Random::shuffle(directions);
    // The {0, 0} at the start removes nothing. Later a word may stay out although the direction
    // used last had room: 4 letters in 3 columns only fit downwards.
    std::erase(directions, lastDirection);
    for (const Cell direction : directions) {
        std::vector<Cells> candidates;
        for (const Cell start : allCells())
            if (Cells cells = line(start, direction, word.size()); testPlacement(cells, word))
                candidates.push_back(std::move(cells));
        Random::shuffle(candidates);
        for (const Cells& cells : candidates) {
            if (!write(word, cells, rudeWords)) continue;
            lastDirection = direction;
            return cells;
        }
    }
    return {};
}

// Filling up

bool LetterGrid::isPartOf(Cell cell, const std::string& word, const Cells& hidden) const {
    constexpr Cell everyWay[]{{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, -1}, {1, -1}, {-1, 1}};
    const auto holds = [this](Cell other, char letter) { return at(other) == char32_t(letter); };
    const auto isHidden = [&](Cell other) { return engine::contains(hidden, other); };
    for (int i = 0; i < int(word.size()); ++i) {
        if (!holds(cell, word[std::size_t(i)])) continue;
        for (const Cell way : everyWay) {
            // If the cell holds letter i, the word began i steps back: for the t of "cat" at x =
            // 5, read to the right, at x = 3. Beyond the edge line gives no cells, which match no
            // word.
            const Cells place = line({cell.x - i * way.x, cell.y - i * way.y}, way, word.size());
            if (std::ranges::equal(place, word, holds) && !std::ranges::all_of(place, isHidden)) return true;
        }
    }
    return false;
}

/// Among Hebrew or Greek letters others would tell where the words are; there it is the letters of the words.
std::vector<char32_t> LetterGrid::alphabet() const {
    std::set<char32_t> hidden(letters_.begin(), letters_.end());
    hidden.erase(empty);
    constexpr char32_t lastLatin = 0x24F;
    // The set is sorted, so if its smallest letter lies above Latin, all do; a single Latin letter
    // brings a to z.
    if (!hidden.empty() && *hidden.begin() > lastLatin) return {hidden.begin(), hidden.end()};
    std::vector<char32_t> latin(26);
    std::iota(latin.begin(), latin.end(), U'a');
    return latin;
}

void LetterGrid::fillEmptyLetters(const std::vector<std::string>& rudeWords) {
    std::vector<char32_t> alphabet = this->alphabet();
    for (const Cell cell : allCells()) {
        if (at(cell) != empty) continue;
        // A rude word would be completed by the last of its letters to be filled in, so it is caught there.
        Random::shuffle(alphabet);
        // If each letter completes something, the last one tried stays, so no cell is left empty.
        for (const char32_t letter : alphabet) {
            letters_[indexOf(cell)] = letter;
            if (std::ranges::none_of(rudeWords, [&](auto& word) { return isPartOf(cell, word); })) break;
        }
    }
}

}  // namespace Kelvaro
