#pragma once

#include <string>
#include <vector>

namespace Kelvaro {

/// The letters of a word soup, in lower case, and the rules by which words are hidden among them.
class LetterGrid {
public:
    /// Column and row, counted from the upper left; or the step from one letter to the next.
    struct Cell {
        int x = 0, y = 0;
        bool operator==(const Cell&) const = default;
    };
    using Cells = std::vector<Cell>;

    /// Of the word placed last, also in the grid before this one. The next word takes another.
    Cell lastDirection;

    /// Empties it.
    void reset(int rows, int columns);
    /// Hides it along its way of reading, downwards or diagonally, where it spells none of the `rudeWords`
    /// with the letters around it. Gives the cells of its letters; none if it fits nowhere.
    Cells placeWord(const std::u32string& word, const std::vector<std::string>& rudeWords);
    /// With letters of the same script that, read in any direction, take part in none of the `rudeWords`.
    void fillEmptyLetters(const std::vector<std::string>& rudeWords);

    char32_t at(Cell cell) const { return letters_.at(indexOf(cell)); }
    /// Row by row.
    std::size_t indexOf(Cell cell) const { return std::size_t(cell.y * columns_ + cell.x); }
    Cells allCells() const;

private:
    static constexpr char32_t empty = 0;

    bool contains(Cell cell) const {
        return cell.x >= 0 && cell.x < columns_ && cell.y >= 0 && cell.y < rows_;
    }
    /// None where the line leaves the grid.
    Cells line(Cell start, Cell direction, std::size_t length) const;
    bool testPlacement(const Cells& cells, const std::u32string& word) const;
    /// Whether that letter and others spell the word, in any direction, but for where all are in `hidden`.
    bool isPartOf(Cell cell, const std::string& word, const Cells& hidden = {}) const;
    /// Leaves all as it was where that would spell something rude.
    bool write(const std::u32string& word, const Cells& cells, const std::vector<std::string>& rudeWords);
    std::vector<char32_t> alphabet() const;

    int rows_ = 0, columns_ = 0;
    std::u32string letters_;
};

}  // namespace Kelvaro
