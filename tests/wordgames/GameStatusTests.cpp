/*
 * Plays scripted rounds through a ScoredLevel and checks what GameStatusUI makes of them: the
 * gauges during play, then the stored result, the stars, the score board and the report. Each
 * letter given to playRounds or playLevel is one round, and the number is the seconds that it
 * takes. The gauges are read before a result is saved, and saving is what fills the stored values.
 * Expected figures follow from the rounds: shares of rounds in percent, and the sum of their
 * times.
 */
#include "engine/analytics/Analytics.h"
#include "tests/wordgames/ScoredLevel.h"
#include "wordgames/content/KelvaroReadingLevel.h"

using namespace engine;
using namespace Kelvaro;
using doctest::Approx;

TEST_CASE("rounds fill the gauges, and count once however many faults and hints they had") {
    ScoredLevel level;
    GameStatusUI& status = level.start();
    status.FaultMade(false);
    for (int i = 0; i < 3; ++i) status.HintGiven();
    // Closes the first round, which had two faults and three hints but counts as one of each. The
    // four rounds below bring the total to five.
    status.FaultMade(/*startNewChallenge=*/true);
    level.playRounds("rh", 19);
    level.playRounds("rr", 20);
    level.seconds(1);

    CHECK(status.totalChallenges == 5);
    CHECK(status.faults == 1);
    CHECK(status.hintsGiven == 2);
    const auto& gauges = status.stars->fillImages;
    CHECK(gauges[Stars::timeStar]->fillAmount == 1);
    // Four of five rounds had no fault, and three of five had no hint, as one of those below has
    // one too.
    CHECK(gauges[Stars::correctStar]->fillAmount == Approx(0.8));
    CHECK(gauges[Stars::hintStar]->fillAmount == Approx(0.6));

    status.saveProgress();
    // 19 + 19 + 20 + 20 seconds.
    CHECK(level.stored().time == Approx(78));
    CHECK(level.stored().faults == 80);
    CHECK(level.stored().rereads == 60);
    CHECK_MESSAGE(level.stored().star3 == 0, "three of five is not more than 60 %");
}

TEST_CASE("the gauge of the time is full just when its star is won") {
    ScoredLevel level;
    // Five rounds have 100 seconds in all. The first case takes 110, the second 97 despite its
    // slow start, and the third exactly 100, which is no longer enough.
    const std::pair<std::vector<float>, bool> cases[]{
        {{5, 5, 5, 5, 90}, false}, {{35, 35, 25, 1, 1}, true}, {{20, 20, 20, 20, 20}, false}};
    for (const auto& [times, isWon] : cases) {
        level.start().expectRounds(5);
        for (const float time : times) level.playRounds("r", time);
        level.seconds(1);
        CHECK((level.status().stars->fillImages[Stars::timeStar]->fillAmount == 1) == isWon);
        level.status().keepResult();
        CHECK(level.status().result()->star1 == isWon);
    }
}

TEST_CASE("time counts unless it is stopped or the level is untimed, and a story quiz has twice as much") {
    ScoredLevel level;
    GameStatusUI& status = level.start();
    level.seconds(1);
    status.stopTimer();
    level.seconds(1);
    status.startTimer();
    level.seconds(0.5);
    // The second that passed while the timer stood still is missing from the sum. The tolerance
    // allows for time that advances in whole frames.
    CHECK(status.currentTime == Approx(1.5).epsilon(0.02));
    status.holdTimer();
    // Starting must not undo the hold: the second that follows isn't counted.
    status.startTimer();  // a new task, under the settings
    level.seconds(1);
    status.releaseTimer();
    CHECK(status.currentTime == Approx(1.5).epsilon(0.02));

    KelvaroReadingLevel story;
    story.kelvaroReadingLevelType = KelvaroReadingLevelType::QuizStory;
    story.levelType = SharedUtil::LevelTypeEnum::wendrel_SpellingGame;
    const LevelVisit before = level.game().currentVisit();
    level.game().visit(LevelVisit{.mapScene = "JamMap"}.to(story, 0));  // on a map without a course
    // Twice the 20 seconds that a round has otherwise.
    CHECK(level.start().maxTime == 40);
    // Puts the earlier visit back, so that the untimed level below is stored where stored() looks
    // for it.
    level.game().visit(before);

    // A negative maxTime makes the level untimed. Its timer never runs out, the stored time is 0
    // and the star for time can't be won, so a perfect round brings two stars.
    GameStatusUI& untimed = level.start(R"("GameStatusUI": {"maxTime": -1})");
    level.seconds(1);
    CHECK_FALSE(untimed.timer->timeOut);
    untimed.Correct();
    untimed.saveProgress();
    CHECK(level.stored().time == 0);
    CHECK(level.stored().star1 == 0);
    CHECK(level.stored().GetStarCount() == 2);
}

TEST_CASE("a timer's bar runs empty, changes colour and can be started anew") {
    ScoredLevel level;
    level.showOnCanvas(R"({"Box": {}, "Image": {},
        "Timer": {"timerImage": ".", "timeOutColor": "#FF0000", "totaltimer": 2, "currentTimer": 2}})");
    Timer& timer = *world().find<Timer>();
    level.seconds(1);
    CHECK(timer.timerImage->fillAmount == Approx(0.5).epsilon(0.02));
    level.seconds(1.1);
    // 2.1 seconds have passed of the 2 that the timer had.
    CHECK(timer.timeOut);
    CHECK(timer.timerImage->color == timer.timeOutColor);
    timer.startNewTimer(4);
    level.seconds(1);
    // One of the new 4 seconds is gone, and the colour of the timeout has to be gone as well.
    CHECK(timer.timerImage->fillAmount == Approx(0.75).epsilon(0.02));
    CHECK(timer.timerImage->color == Color::white());
}

TEST_CASE("a finished level is kept even if the app is closed as the board appears") {
    ScoredLevel level(2);
    // Two of three rounds without a fault are 67 %, which is above the 60 % needed, so all three
    // stars are won.
    level.playLevel("rrf", 5);
    level.restart();
    CHECK(level.stored(2).GetStarCount() == 3);
    CHECK(level.player().GetTopLevelNr("Animals") == 3);
    CHECK(level.player().justFinishedASkillGame);
    CHECK(level.player().starGainedForSkillGame == 3);
}

TEST_CASE("a poorer replay is rewarded as it was played, and lowers neither result nor top level") {
    ScoredLevel level;
    level.player().SetTopLevelNr("Animals", 5);
    level.playLevel("rrr", 5);
    // Only the star for time is won: 30 seconds are within the limit, but one good round in three
    // is too few for the other two.
    level.playLevel("bbr", 10);
    CHECK(level.stored().GetStarCount() == 3);
    CHECK(level.player().starGainedForSkillGame == 1);
    CHECK(level.player().GetTopLevelNr("Animals") == 5);
    CHECK(level.board().reportText->text == "Could be improved.");
}

TEST_CASE("a level ends once, and without a course it is only shown and reported") {
    ScoredLevel level;
    // Gathers the values of all reports of finished levels, so that comparing two such lists also
    // shows an extra report.
    const auto reports = [] {
        std::vector<Json> found;
        for (auto& entry : analytics().entries())
            if (entry.name == "FinishedChallenge") found.push_back(entry.values);
        return found;
    };
    level.playLevel("rrhh", 5);
    const auto first = reports();
    REQUIRE_FALSE(first.empty());
    CHECK(first.back() == Json{{"KelvaroCourse", "Animals"},
                               {"LevelNr", 0},
                               {"Time", 20},
                               {"Correct", 100},
                               {"Hints", 50},
                               {"Stars", 2}});
    // Clears the flag by hand, so that a second reward from the repeated saving would show.
    level.player().SetJustFinishedSkillGame(false);
    level.status().saveProgress();
    CHECK(reports() == first);
    CHECK_FALSE(level.player().justFinishedASkillGame);

    level.game().visit({});
    level.playLevel("r", 5);
    CHECK(level.board().object().isActive());
    CHECK(reports().back()["KelvaroCourse"] == "Test");
    // Still the two stars of the first play, since a level without a course has nowhere to store
    // its result.
    CHECK(level.stored().GetStarCount() == 2);
    CHECK_FALSE(level.player().justFinishedASkillGame);
}
