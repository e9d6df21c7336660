#include "wordgames/creator/TypedLines.h"

#include <fmt/format.h>
#include <glib.h>

#include <algorithm>
#include <sstream>

#include "engine/core/Contains.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

namespace {

constexpr const char* hasGap = "Fill in every box.";

std::string tidied(const std::string& text) {
    std::istringstream words(composed(text));
    std::string tidy;
    for (std::string word; words >> word;) tidy += (tidy.empty() ? "" : " ") + word;
    return tidy;
}

/// Empty where there is nothing wrong with it.
std::string faultOf(const TypedLine& line, const LineRules& rules) {
    for (const std::string& text : line) {
        const std::u32string letters = charactersOf(text);
        if (letters.empty()) return hasGap;
        if (rules.isSpelled &&
            !std::ranges::all_of(letters, [](char32_t c) { return c == U' ' || g_unichar_isalpha(c); }))
            return "Use letters only.";
        if (std::size_t(std::ranges::count(text, ' ')) >= rules.mostWords)
            return rules.mostWords == 1 ? "Use one word only."
                                        : fmt::format("Use at most {} words.", rules.mostWords);
        if (letters.size() > rules.mostLetters)
            return fmt::format("Too long: at most {} letters.", rules.mostLetters);
        if (rules.isSpelled && letters.size() < 2) return "Too short: at least 2 letters.";
    }
    return {};
}

void dropUnfinishedRound(UsableLines& usable, std::size_t linesPerRound) {
    while (usable.lines.size() % linesPerRound != 0) {
        usable.leftOut.push_back(
            {usable.numbers.back(), fmt::format("A round needs {} lines.", linesPerRound)});
        usable.lines.pop_back();
        usable.numbers.pop_back();
    }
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
        for (std::string& text : line) text = rules.isSpelled ? lowerCase(tidied(text)) : tidied(text);
        if (std::ranges::all_of(line, &std::string::empty)) continue;

        std::string why = gapNumber ? fmt::format("Finish line {} first.", gapNumber) : faultOf(line, rules);
        if (why == hasGap && rules.endsAtGap) gapNumber = number;
        if (why.empty() && contains(usable.lines, line)) why = "It is there twice.";
        if (why.empty() && usable.lines.size() == rules.mostLines)
            why = fmt::format("The game takes {} lines.", rules.mostLines);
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
        text += text.empty() ? "" : " ";
        text += last == first ? fmt::format("Line {}: ", first->number)
                              : fmt::format("Lines {} to {}: ", first->number, last->number);
        text += first->why;
        first = last + 1;
    }
    return text;
}

}  // namespace Kelvaro
