/*
 * Plays levels through ScoredLevel, where each letter of a string is one round, and checks what
 * the score board makes of them. The tests let time pass in small steps, so that the board can be
 * looked at before, during and after its count. A clip on the board's voice is taken as the sign
 * that the count is over. The last two tests play no rounds: one puts a board beside a made-up
 * game, the other asks a started board for a mascot directly.
 */
#include "tests/wordgames/ScoredLevel.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Such as "*-*".
std::string shownStars(const JScoreBoard& board) {
    std::string shown;
    for (auto& star : board.stars) shown += star->isActiveInTree() ? '*' : '-';
    return shown;
}

}  // namespace

TEST_CASE("the score board shows each star in its own place, with verdict, mascot and a kind word") {
    const struct {
        const char* rounds;
        float secondsEach;
        std::string stars, verdict, mascot;
    } cases[] = {{"bbr", 21, "---", "Needs more practice.", "gondu"},
                 {"hhr", 21, "-*-", "Could be improved.", "zorbek"},
                 {"ffr", 2, "*-*", "Good results!", "pirla"},
                 {"rrb", 2, "***", "Great results!", "wobbin"}};
    ScoredLevel level;
    for (auto& [rounds, secondsEach, stars, verdict, mascot] : cases) {
        level.playLevel(rounds, secondsEach);
        JScoreBoard& board = level.board();
        level.seconds(0.05);
        // Shortly after the start no star may show, not even in the case that ends with three.
        CHECK(shownStars(board) == "---");
        // Gives the board up to 6 seconds, 60 steps of 0.1, and goes on as soon as the voice has
        // its clip.
        for (int i = 0; i < 60 && !board.voice->clip; ++i) level.seconds(0.1);
        CHECK(shownStars(board) == stars);
        CHECK(board.reportText->text == verdict);
        CHECK(board.celebration->isActive() == (stars == "***"));
        // The kind words are ordered by the number of stars, wherever these stand: "*-*" has two
        // and takes entry 2.
        CHECK(board.voice->clip == board.kindWords[std::ranges::count(stars, '*')]);
        for (auto& monster : board.kelvaroMonsters) CHECK(monster->isActive() == (monster->name == mascot));
    }
}

TEST_CASE("the score board's rows count in strides, then one by one, and end on their figures") {
    ScoredLevel level;
    level.playLevel("fhh", 100.1f);
    JScoreBoard& board = level.board();
    std::vector<std::string> seen;
    for (int frame = 0; frame < 360; ++frame) {
        level.play.engine().update(1 / 60.);
        // Keeps a text only when it differs from the last one, as a number may stay for several
        // frames.
        if (seen.empty() || seen.back() != board.time->text) seen.push_back(board.time->text);
    }
    std::erase(seen, "0");  // may be over within the frame in which the board starts
    std::vector<std::string> expected;
    // Gives 3, 6 and so on to 273, then 274, 275 up to 300: strides of three until 27 are left,
    // then single steps.
    for (int i = 3; i <= 300; i += i < 273 ? 3 : 1) expected.push_back(std::to_string(i));
    expected.push_back("300 sec");
    CHECK(seen == expected);
    // Two rounds of three show as 66%, not 67%, so the fraction is cut off.
    CHECK(board.faults->text == "66%");
    CHECK(board.reReads->text == "33%");
    CHECK(board.targetTime->text == "A star for less than 60 sec");
    CHECK(board.levelName->text == "Animals");
}

TEST_CASE("the score board leaves out numbers on a slow computer, and is done as soon as on a fast one") {
    ScoredLevel level;
    level.playLevel("fhh", 100.1f);
    // These 30 frames of 0.2 seconds make 6 seconds, as long as the 360 frames of the test above.
    for (int frame = 0; frame < 6 * 5; ++frame) level.play.engine().update(1 / 5.);
    CHECK(level.board().time->text == "300 sec");
    CHECK(level.board().reReads->text == "33%");
    CHECK(level.board().voice->clip);
}

TEST_CASE("the score board's buttons work while it still counts, and nothing behind it does") {
    for (const std::string button : {"continue", "again", "escape"}) {
        ScoredLevel level;
        level.game().visit(level.game().currentVisit().to(*level.course().levels.at(0), 0));
        level.playLevel("rrr", 5);
        level.play.wait(0.1);
        CHECK_THROWS_AS(level.play.tap("home"), Play::Refused);
        // The finger that gave the last answer still taps.
        for (const double seen = Time::realNow; Time::realNow < seen + 0.8; level.play.wait(0.1))
            button == "escape" ? level.play.press(button) : level.play.tap(button);
        // The taps of the first 0.8 seconds must not have closed the board.
        REQUIRE(world().find<JScoreBoard>());
        level.play.wait(0.4);
        CHECK_FALSE(level.board().voice->clip);  // it still counts
        button == "escape" ? level.play.press(button) : level.play.tap(button);
        const std::string wanted =
            button == "again" ? level.game().kelvaroLevel->scene : level.game().kelvaroCourse->scene;
        for (int i = 0; i < 100 && scenes().activeName() != wanted; ++i) level.play.wait(0.1);
        CHECK(scenes().activeName() == wanted);
        // Leaving before the count is over must not cost the child any stars.
        CHECK(level.stored().GetStarCount() == 3);
    }
}

TEST_CASE("a board that scores by itself turns a song's points into stars, and stores them as they are") {
    const auto song = [](int score) {
        return fmt::format(R"("scoreScript": {{"score": {}}},
            "SkillGameManagerPiano": {{"_isKaraokeGame": true, "scoreScript": "."}})",
                           score);
    };
    // Below 70000 points the third star goes, and 39999 leaves one. The last three cases have no
    // score to go by: only the one marked as karaoke gets no stars, the others get all three.
    const std::pair<std::string, std::string> cases[] = {
        {song(70000), "***"},
        {song(69999), "**-"},
        {song(39999), "*--"},
        {song(24999), "---"},
        {R"("SkillGameManagerPiano": {})", "***"},
        {R"("SkillGameManagerPiano": {"_isKaraokeGame": true})", "---"},
        {R"("name": "no game")", "***"},
    };
    ScoredLevel level(1);
    for (auto& [game, stars] : cases) {
        level.showOnCanvas("{" + game +
                           R"(}, {"template": "templates/challenges/ScoreBoard.json", "active": true,
            "JScoreBoard": {"autoInit": true, "hideText": true}})");
        level.seconds(0.5);
        JScoreBoard& board = *world().find<JScoreBoard>();
        CHECK(shownStars(board) == stars);
        CHECK_FALSE(board.time->isActiveAndEnabled());
        // Three stars are followed by two, one and none on the same level, and the stored count
        // has to go down with them instead of keeping the best.
        CHECK(level.stored(1).GetStarCount() == std::ranges::count(stars, '*'));
    }
    CHECK(level.player().GetTopLevelNr("Animals") == 2);
}

TEST_CASE("the first mascot stands in for one that the board lacks") {
    ScoredLevel level;
    level.start();
    level.board().kelvaroMonsters[2] = nullptr;
    level.board().showMonster(2);
    CHECK(level.board().kelvaroMonsters[0]->isActive());
}
