#pragma once

#include <string>
#include <vector>

namespace Kelvaro {

/// One line of a form, field by field.
using TypedLine = std::vector<std::string>;

/// What a game can take.
struct LineRules {
    using Fields = std::vector<std::size_t>;

    std::size_t mostLines;
    std::size_t mostLetters;      // in a field
    std::size_t mostWords = 100;  // in a field
    std::size_t linesPerRound = 1;
    bool isSpelled = false;  // letters only
    bool endsAtGap = false;  // nothing is read after a line that is only partly filled
    /// Of which no two may say the same, or a word would have two right places.
    std::vector<Fields> distinctFields = {};
};

struct LeftOutLine {
    int number;  // as on the form, from 1
    std::string why;
};

struct UsableLines {
    std::vector<TypedLine> lines;
    std::vector<int> numbers;  // of those, on the form
    std::vector<LeftOutLine> leftOut;

    std::vector<std::string> column(std::size_t field) const;
};

/// Tidies blanks and accents, and passes over empty lines without a word.
UsableLines usableLines(const std::vector<TypedLine>& typed, const LineRules& rules);

/// "Line 2: … Lines 9 to 40: …"
std::string describe(const std::vector<LeftOutLine>& leftOut);

}  // namespace Kelvaro
