/*
 * Checks the star rule without engine or scene: tables of plays run through judgeLevel, which
 * turns one play into stars and figures, and through mergeToBestProgress, which joins such a
 * result with a stored one.
 */
#include <doctest/doctest.h>

#include "wordgames/status/StarRule.h"

using namespace Kelvaro;

// The time allowed grows with the rounds: 5 rounds of 20 s make 100 s, so 99.9 s earns the first
// star and 100 s does not. Percentages are judged before they lose their fraction: 60.5 earns a
// star and is kept as 60.
TEST_CASE("each of a level's three stars has to be beaten, not just reached") {
    const struct {
        const char* what;
        LevelPlay play;
        JLevelProgress result;
    } cases[] = {
        {"just in time, just enough", {5, 99.9f, 20, 60.5f, 66.67f}, {1, 1, 1, 99.9f, 60, 66}},
        {"exactly on all three marks", {5, 100, 20, 60, 60}, {0, 0, 0, 100, 60, 60}},
        {"right, but with hints", {3, 70, 20, 100, 33.33f}, {0, 1, 0, 70, 100, 33}},
        {"not timed", {5, 0, -1, 100, 100}, {0, 1, 1, 0, 100, 100}},
        {"no round at all", {0, 0, 20, 0, 0}, {}},
    };
    for (auto& [what, play, result] : cases) CHECK_MESSAGE(judgeLevel(play) == result, std::string(what));
}

TEST_CASE("a replay keeps the best of each star with its figure, and never takes a star away") {
    const struct {
        const char* what;
        JLevelProgress stored, played, kept;
    } cases[] = {
        {"slower, but more right", {1, 0, 1, 80, 50, 100}, {0, 1, 1, 90, 80, 70}, {1, 1, 1, 80, 80, 100}},
        {"better in all", {1, 0, 0, 80, 20, 20}, {1, 0, 1, 60, 40, 80}, {1, 0, 1, 60, 40, 80}},
        {"worse in all", {0, 1, 1, 200, 90, 70}, {0, 1, 0, 300, 70, 10}, {0, 1, 1, 200, 90, 70}},
        {"faster, but over fewer rounds", {1, 0, 0, 100}, {0, 0, 0, 70}, {1, 0, 0, 100}},
        {"slower, but over more rounds", {0, 0, 0, 70}, {1, 0, 0, 100}, {1, 0, 0, 100}},
        {"60.5 % and 60 % are both kept as 60",
         {0, 1, 1, 9, 60, 60},
         {0, 0, 0, 9, 60, 60},
         {0, 1, 1, 9, 60, 60}},
    };
    // A star outranks its figure: 70 s without the star does not replace 100 s with it. With
    // nothing stored, the new result stays unchanged.
    for (auto& [what, stored, played, kept] : cases) {
        CHECK_MESSAGE(mergeToBestProgress(played, &stored) == kept, std::string(what));
        CHECK(mergeToBestProgress(played, nullptr) == played);
    }
}
