// Whole levels of the spelling game, in each of its modes.

#include "engine/core/Time.h"
#include "tests/wordgames/SpellingTable.h"

using namespace engine;
using namespace Kelvaro;
using enum KelvaroReadingLevelType;

namespace {

/// Runs the rest of the test once for each mode.
KelvaroReadingLevelType eachMode() {
    // doctest runs the test case again from its top for each SUBCASE, and enters one of them each
    // time. A test therefore calls this once, and whatever it does before the call is repeated
    // too.
    KelvaroReadingLevelType type{};
    SUBCASE("spelling") { type = SpellingGame; }
    SUBCASE("sorting") { type = CatagoryGame; }
    SUBCASE("connecting") { type = Connect; }
    SUBCASE("listening") { type = WordListen; }
    return type;
}

// Boxes are let off, whether they have a sound or not. Other items need one.
bool hasItsSound(const SpellingGameItem& item) {
    return item.spoken || item.object().name.starts_with("box_");
}

void playCourse(const std::string& name, Play::Hand hand) {
    // The scores that a whole level must bring. Sorting has three rounds of six tiles, hence 18. A
    // mode that isn't listed makes at() throw below.
    const std::map<KelvaroReadingLevelType, int> scorerRounds{
        {SpellingGame, 6}, {CatagoryGame, 18}, {Connect, 12}, {WordListen, 6}};
    SpellingTable table(hand);
    KelvaroCourseSO& course = table.course(name);
    int played = 0;
    for (int number = 0; number < int(course.levels.size()); ++number) {
        auto* level = dynamic_cast<KelvaroReadingLevel*>(course.levels[std::size_t(number)].get());
        // Levels of other kinds are passed over, but the number still counts them, because it is
        // the level's place in the course.
        if (!level) continue;
        CAPTURE(level->name());
        table.open(*level, number, course);
        table.playToTheEnd([&] {
            // Looked at in each round before it is answered. FAIL_CHECK goes on after a failure,
            // so one run names every silent item.
            for (auto* item : world().findAll<SpellingGameItem>())
                if (!hasItsSound(*item)) FAIL_CHECK(item->object().path(), " is silent");
            table.answer();
        });
        CHECK(table.score().totalChallenges == scorerRounds.at(level->kelvaroReadingLevelType));
        CHECK(table.storedStars() == 3);
        ++played;
    }
    // Without this the test would pass on a course in which no level was of the right kind.
    CHECK(played >= 8);
}

}  // namespace

TEST_CASE("every level of Animals is played to three stars by touch") {
    playCourse("Animals", Play::Hand::Touch);
}
TEST_CASE("every level of Food is played to three stars by mouse") { playCourse("Food", Play::Hand::Mouse); }
TEST_CASE("every level of AtHome is played to three stars by touch") {
    playCourse("AtHome", Play::Hand::Touch);
}
TEST_CASE("every level of OnTheRoad is played to three stars by mouse") {
    playCourse("OnTheRoad", Play::Hand::Mouse);
}

TEST_CASE("a word game played slowly, wrongly and with hints ends without a star") {
    SpellingTable table;
    table.open(eachMode());
    table.playToTheEnd([&] {
        // Hurries the clock until the round has taken a minute. The scale is shared by everything
        // that runs, so it is put back before the taps.
        Time::scale = 200;
        while (table.score().currentTime < 60) table.skip(0.25);
        Time::scale = 1;
        table.play.tap("hintButton");
        table.blunder();
        // A wrong answer can close the round by itself, as it does in the listening game.
        if (table.game().isRoundOpen()) table.answer();
    });
    CHECK(table.storedStars() == 0);
}

TEST_CASE("hints in a word game cost their own star and no other") {
    SpellingTable table;
    table.open(eachMode());
    table.playToTheEnd([&] {
        table.play.tap("hintButton");
        table.answer();
    });
    CHECK(table.score().hintPercentage <= 25);
    // Three stars less the one for hints; time and faults still earn theirs.
    CHECK(table.storedStars() == 2);
}

TEST_CASE("the home button leaves a word game in the middle of a touch, and nothing is stored") {
    SpellingTable table;
    table.open(eachMode());
    table.answer();
    // Where the first answer closed its round, this lets the next one come, so that there is a
    // move to begin.
    table.skip(3.5);
    const auto move = table.moves(true).at(0);
    table.play.hold(1, move.from);
    // A move without a goal is a mere tap, so there is nowhere to drag to.
    if (!move.to.empty()) table.play.move(1, move.to);
    table.play.tap("home");
    table.play.release(1);
    table.play.wait(3);
    CHECK(scenes().activeName() == "Map_Animals");
    // -1 means that no result is stored, unlike 0, which is a result without stars.
    CHECK(table.storedStars() == -1);
}

TEST_CASE("a word game played with two fingers at once counts each answer once") {
    SpellingTable table;
    table.open(eachMode());
    Play& play = table.play;
    table.playToTheEnd([&] {
        // Another right move; where there is none, both fingers make the same.
        const auto moves = table.moves(true);
        // With a single move left, front and back are the same one.
        const auto first = moves.front(), second = moves.back();
        play.hold(1, first.from);
        play.hold(2, second.from);
        if (!first.to.empty()) {
            // Both goals are looked up before either finger moves, so the first drag can't change
            // where the second one goes.
            const Vec2 goals[] = {play.placeOf(first.to).center(), play.placeOf(second.to).center()};
            play.move(1, goals[0]);
            play.move(2, goals[1]);
        }
        play.release(2);
        play.release(1);
    });
    CHECK(table.score().faults == 0);
    // totalRoundCount is the number of the last round, counted from 0, so there is one round more
    // than it says.
    CHECK(table.score().totalChallenges ==
          (table.game().totalRoundCount + 1) * table.game().mode().scoresPerRound());
    CHECK(table.storedStars() == 3);
}

TEST_CASE("a word game comes to its end under taps on everything, during every animation") {
    SpellingTable table;
    table.open(eachMode());
    Play& play = table.play;
    // Taps on these could leave the level or the board, and the test would lose its game.
    const std::vector<std::string> waysOut{"home", "scoreBoard"};
    for (int steps = 0; !table.game().gameFinished; ++steps) {
        REQUIRE(steps < 300);
        play.tapEverything(waysOut);
        play.wait(0.1);
        // While the round is closed the loop only goes on tapping, which brings the taps into the
        // animations between rounds.
        if (!table.game().isRoundOpen()) continue;
        play.tapEverything(waysOut);  // a new round is still popping up
        play.wait(0.5);
        // The taps may have finished the round themselves, so this is asked again.
        if (table.game().isRoundOpen()) table.answer();
    }
    play.tapEverything({"scoreBoard"});  // not even home may lose the result now
    table.skip(2);
    CHECK(table.score().totalChallenges ==
          (table.game().totalRoundCount + 1) * table.game().mode().scoresPerRound());
    CHECK(table.storedStars() >= 0);
    for (auto* item : world().findAll<SpellingGameItem>()) {
        CAPTURE(item->object().path());
        // An animation that was broken off must not leave an item shrunk, swollen or out of its
        // place.
        CHECK(glm::distance(item->body->transform.localScale(), Vec3(1)) < 0.001f);
        CHECK(glm::length(item->body->transform.localPosition()) < 0.5f);
    }
}

TEST_CASE("between two rounds of a word game no answer, hint or time counts") {
    SpellingTable table;
    table.open(eachMode());
    while (table.game().isRoundOpen()) table.answer();
    const GameStatusUI& score = table.score();
    const auto counts = [&] {
        return std::tuple(score.totalChallenges, score.faults, score.hintsGiven, score.currentTime);
    };
    const auto before = counts();
    table.play.tapEverything({"home"});
    table.play.wait(0.5);
    // The comparison means something only while the next round hasn't begun.
    REQUIRE(table.game().roundNumber == 0);
    CHECK(counts() == before);
    table.skip(7);
    CHECK(table.game().roundNumber == 1);
    CHECK(score.currentTime > 0);
}

TEST_CASE("a word game says what to do, and a hand shows it to a child who waits, until the first success") {
    SpellingTable table;
    table.open(eachMode());
    CHECK(table.game().narrator->isSaying(table.game().mode().instruction));
    auto handComes = [&] {
        // Waits up to 28 * 0.25 = 7 seconds, and stops as soon as the hand is there. After the
        // first success the same wait must pass without it.
        for (int i = 0; i < 28 && !table.game().hand->isShowing(); ++i) table.skip(0.25);
        return table.game().hand->isShowing();
    };
    table.play.missing("hand");
    REQUIRE(handComes());
    table.answer();
    CHECK_FALSE(handComes());
    // The hand comes by itself and costs nothing, unlike a hint that was asked for.
    CHECK(table.score().hintsGiven == 0);
}
