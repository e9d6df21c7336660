/*
 * Checks how goals in a listening game become stars, saved progress, tokens and an end screen.
 * Each test enters the same level through Listener, then either hands a number of stars to
 * keepStars or scores goals on the board with addScore, which saves and pays as it goes. A
 * SelectedLevel::Play stands for one play, across which the reward is reckoned as a whole.
 */
#include <doctest/doctest.h>

#include "engine/audio/AudioSource.h"
#include "skillgames/score/turnCounterScript.h"
#include "tests/listening/Listener.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("only stars that are new are paid for, and only the highest level opens the next") {
    // Only the stars above the saved ones are gained: 3 won with 2 saved gives 1, and 1 won with 3
    // saved gives 0 and keeps the 3. The top level rises only from 0, because level 0 is the one
    // played. isNew holds where that level was the top one or had no stars yet, so the last row is
    // new although it gains nothing.
    const struct {
        int top, saved, won;
        int topAfter, savedAfter, gained;
        bool isNew;
    } cases[]{{0, 0, 2, 1, 2, 2, true},  {4, 2, 3, 4, 3, 1, false}, {4, 0, 1, 4, 1, 1, true},
              {4, 3, 3, 4, 3, 0, false}, {4, 3, 1, 4, 3, 0, false}, {0, 3, 3, 1, 3, 0, true}};
    Listener child;
    child.begin("Listening/Melodies1");
    PData& player = child.player();
    for (const auto& game : cases) {
        player.SetTopLevelNr(child.map, game.top);
        player.SetLevelGroupSavedStars(child.map, 0, game.saved);
        player.starGainedForSkillGame = 0;
        player.justFinishedASkillGame = player.justFinishedANewSkillGame = false;
        // A new play for each row, since a play carries over what it has already been paid for.
        SelectedLevel::Play play;
        SelectedLevel::find()->keepStars(game.won, play);
        CHECK(player.GetTopLevelNr(child.map) == game.topAfter);
        CHECK(player.GetLevelGroupSavedStars(child.map, 0) == game.savedAfter);
        CHECK(player.starGainedForSkillGame == game.gained);
        CHECK(player.justFinishedASkillGame == (game.gained > 0));
        CHECK(player.justFinishedANewSkillGame == game.isNew);
    }
}

TEST_CASE("a star stays from the moment it is lit, and the stars of one play are one reward") {
    Listener child;
    child.begin("Listening/Melodies1");
    const int tokens = child.player().kelvaroTokens;
    // Five goals in a row. The third lights no further star, so nothing may change with it.
    for (const int stars : {0, 1, 1, 2, 3}) {
        child.board().addScore();
        CHECK(child.player().GetLevelGroupSavedStars(child.map, 0) == stars);
        CHECK(child.player().starGainedForSkillGame == stars);
        // The reward is the total for the play, not a sum for each star: 20 tokens at one star, 30
        // at two, 40 at three.
        CHECK(child.player().kelvaroTokens == tokens + (stars > 0 ? 10 + 10 * stars : 0));
    }
    CHECK(child.player().GetTopLevelNr(child.map) == 1);

    // A song from the shelf has no map.
    const LevelVisit shelf{.selectedMapName = "Songs", .mapScene = "Songs", .isPaidAtOnce = true};
    GameManagerScript::instance->visit(shelf.to(child.level("Piano/Piano4"), 3));
    // A second play is paid on top of the 40 from the first. Keeping 3 stars twice in it still
    // comes to 40, not 80.
    SelectedLevel::Play play;
    for (const int stars : {1, 3, 3}) {
        SelectedLevel::find()->keepStars(stars, play);
        CHECK(child.player().kelvaroTokens == tokens + 40 + 10 + 10 * stars);
        CHECK_FALSE(child.player().justFinishedASkillGame);
    }
}

TEST_CASE("goals become stars, and tries markers") {
    Listener child;
    child.begin("Listening/Melodies1");
    scoreScript& board = child.board();
    // The sixth goal comes after the last star, and the count stays at 3.
    for (int stars : {0, 1, 1, 2, 3, 3}) {
        board.addScore();
        CHECK(board.starCount == stars);
    }
    board.score = board.starCount = 0;
    // Makes two markers and sets all three goals to 1, so a single goal lights three stars at
    // once.
    board.setupScoreAndTurnCounter(2, 1, 1, 1);
    board.addScore();
    CHECK(board.starCount == 3);

    auto& markers = *board.turnCounter->get<turnCounterScript>();
    CHECK(board.turnCounter->childCount() == 2);
    // The third answer has no marker left. It is ignored, which is why one wrong answer is counted
    // and not two.
    for (bool isRight : {false, true, false}) markers.answerWas(isRight);
    CHECK(markers.turnCounterObjects[0]->get<Graphic>()->color == markers.incorrectColor);
    CHECK(markers.turnCounterObjects[1]->get<Graphic>()->color == markers.correctColor);
    CHECK(markers.incorrectAnswers == 1);
}

TEST_CASE("the end screen fills the won stars to a fanfare, unless music is off, and then leaves") {
    for (const bool isMuted : {false, true}) {
        Listener child;
        child.begin("Listening/Melodies1");
        // Stops the rounds, so that their notes don't mix with the fanfare.
        child.game().stopRoutines();
        child.player().muteBackgroundSound = isMuted;
        // Four goals make two stars, so the second is filled and the third is not.
        for (int i = 0; i < 4; ++i) child.board().addScore();
        child.game().endGame(true);
        child.wait(8);
        const scoreScript& board = child.board();
        CHECK(board.endGameStar2->get<Image>()->overridePicture);
        CHECK_FALSE(board.endGameStar3->get<Image>()->overridePicture);
        constexpr int trumpet = 56;
        CHECK(child.heard->programs() == (isMuted ? std::set<int>{} : std::set{trumpet}));
        CHECK(board.kelvaroThemeMusicShort->get<AudioSource>()->isPlaying() == !isMuted);
        // Empties the list, so that the ten notes counted below come from the tap alone. They are
        // expected with music off as well.
        child.heard->take();
        child.tap("heralds");
        child.wait(1.5);
        CHECK(child.heard->notes.size() == 10);
        child.waitUntil([] { return !Listener::Game::instance; }, "the way back", 5);
    }
}
