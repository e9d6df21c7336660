/*
 * Sorts the lines typed into a form into those that a game can take and those that are left out,
 * with a reason for each of the latter. usableLines tidies a line, checks it by itself, then
 * against the lines accepted so far, and at the end takes off what doesn't fill a round. describe
 * makes one text of the reasons. Numbers count empty lines too, so that they agree with the form.
 */
#include "wordgames/creator/TypedLines.h"

#include <glib.h>

#include <algorithm>
#include <set>
#include <sstream>

#include "app/localization/Worded.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

namespace {

std::string hasGap() { return worded("creator_gap", "Fill in every box."); }

// Reading word by word drops the blanks at both ends and leaves one between words: "  a   pear "
// becomes "a pear". The word count in faultOf relies on this.
std::string tidied(const std::string& text) {
    std::istringstream words(composed(text));
    std::string tidy;
    for (std::string word; words >> word;) tidy += (tidy.empty() ? "" : " ") + word;
    return tidy;
}

/// Capitals make no difference.
bool isSame(const std::string& a, const std::string& b) { return lowerCase(a) == lowerCase(b); }

// The second value of insert is false when the text is there already. Fields beyond the end of the
// line are passed over.
bool hasTwins(const TypedLine& line, const LineRules::Fields& fields) {
    std::set<std::string> seen;
    return std::ranges::any_of(fields, [&](std::size_t field) {
        return field < line.size() && !seen.insert(lowerCase(line[field])).second;
    });
}

/// Empty where there is nothing wrong with it.
std::string faultOf(const TypedLine& line, const LineRules& rules) {
    for (const std::string& text : line) {
        // Counted in characters instead of bytes, so an accented letter isn't taken for two.
        // Blanks between words count towards mostLetters as well.
        const std::u32string letters = charactersOf(text);
        if (letters.empty()) return hasGap();
        if (rules.isSpelled &&
            !std::ranges::all_of(letters, [](char32_t c) { return c == U' ' || g_unichar_isalpha(c); }))
            return worded("creator_letters_only", "Use letters only.");
        // A tidied text has one blank fewer than it has words. With mostWords at 2, "a big pear"
        // has 2 blanks and is refused, while "big pear" has 1 and passes.
        if (std::size_t(std::ranges::count(text, ' ')) >= rules.mostWords)
            return rules.mostWords == 1 ? worded("creator_one_word", "Use one word only.")
                                        : worded("creator_most_words", "Use at most {0} words.",
                                                 std::to_string(rules.mostWords));
        if (letters.size() > rules.mostLetters)
            return worded("creator_too_long", "Too long: at most {0} letters.",
                          std::to_string(rules.mostLetters));
        if (rules.isSpelled && letters.size() < 2)
            return worded("creator_too_short", "Too short: at least 2 letters.");
    }
    // Comes after the loop, so that two empty boxes are reported as a gap and not as twins.
    if (std::ranges::any_of(rules.distinctFields, [&](auto& fields) { return hasTwins(line, fields); }))
        return worded("creator_twins", "Two boxes say the same.");
    return "";
}

// Takes lines off the end until whole rounds are left: of 7 lines at 3 a round, the last one goes.
// linesPerRound must not be 0, as it divides.
void dropUnfinishedRound(UsableLines& usable, std::size_t linesPerRound) {
    while (usable.lines.size() % linesPerRound != 0) {
        usable.leftOut.push_back({usable.numbers.back(), worded("creator_round", "A round needs {0} lines.",
                                                                std::to_string(linesPerRound))});
        usable.lines.pop_back();
        usable.numbers.pop_back();
    }
    // The lines just taken off were added at the end, though their numbers may be lower than
    // others there. describe only joins neighbours that follow each other in order.
    std::ranges::sort(usable.leftOut, {}, &LeftOutLine::number);
}

}  // namespace

std::vector<std::string> UsableLines::column(std::size_t field) const {
    std::vector<std::string> texts;
    for (const TypedLine& line : lines) texts.push_back(line.at(field));
    return texts;
}

UsableLines usableLines(const std::vector<TypedLine>& typed, const LineRules& rules) {
    UsableLines usable;
    int number = 0, gapNumber = 0;
    for (TypedLine line : typed) {
        ++number;
        for (std::string& text : line) text = tidied(text);
        if (std::ranges::all_of(line, &std::string::empty)) continue;

        // Once gapNumber is set, a later line that isn't empty gets this reason without being
        // checked. As that differs from the reason for a gap, gapNumber stays at the first one.
        std::string why =
            gapNumber ? worded("creator_finish_first", "Finish line {0} first.", std::to_string(gapNumber))
                      : faultOf(line, rules);
        if (why == hasGap() && rules.endsAtGap) gapNumber = number;
        const auto isThere = [&](const TypedLine& other) { return std::ranges::equal(line, other, isSame); };
        if (why.empty() && std::ranges::any_of(usable.lines, isThere))
            why = worded("creator_twice", "It is there twice.");
        // Only accepted lines count towards the limit. A repeated line is still called a repeat
        // when the game is full, because that check comes first.
        if (why.empty() && usable.lines.size() == rules.mostLines)
            why = worded("creator_most_lines", "The game takes {0} lines.", std::to_string(rules.mostLines));
        if (why.empty()) {
            usable.lines.push_back(line);
            usable.numbers.push_back(number);
        } else {
            usable.leftOut.push_back({number, why});
        }
    }
    dropUnfinishedRound(usable, rules.linesPerRound);
    return usable;
}

std::string describe(const std::vector<LeftOutLine>& leftOut) {
    std::string text;
    for (auto first = leftOut.begin(); first != leftOut.end();) {
        auto last = first;
        while (last + 1 != leftOut.end() && last[1].why == first->why && last[1].number == last->number + 1)
            ++last;
        const std::string from = std::to_string(first->number), to = std::to_string(last->number);
        text += text.empty() ? "" : " ";
        text += last == first ? worded("creator_line", "Line {0}:", from)
                              : worded("creator_lines", "Lines {0} to {1}:", from, to);
        text += " " + first->why;
        first = last + 1;
    }
    return text;
}

}  // namespace Kelvaro
