// Whole levels of the soup, the sentences, the quiz and the word puzzle.

#include "engine/audio/AudioSource.h"
#include "shared/BackgroundMusic.h"
#include "tests/readinggames/GameTable.h"

using namespace engine;
using namespace Kelvaro;
using enum KelvaroReadingLevelType;

namespace {

/// Runs the rest of the test once for each game.
KelvaroReadingLevelType eachGame() {
    // doctest runs the whole test again for each subcase, so what a test builds before this call,
    // such as its table, is made anew for each game.
    KelvaroReadingLevelType type{};
    SUBCASE("soup") { type = WordSoup; }
    SUBCASE("sentences") { type = Fablink; }
    SUBCASE("quiz") { type = Quiz; }
    SUBCASE("puzzle") { type = Wordl; }
    return type;
}

void playWholeCourse(const std::string& name, Play::Hand hand) {
    GameTable table(hand);
    KelvaroCourseSO& course = table.course(name);
    int played = 0;
    for (int number = 0; number < int(course.levels.size()); ++number) {
        auto* level = dynamic_cast<KelvaroReadingLevel*>(course.levels[std::size_t(number)].get());
        // Levels of another kind are passed over but still counted in number, which has to stay
        // the index within the course.
        if (!level) continue;
        CAPTURE(level->name());
        table.open(*level, number, course);
        table.playLevel();
        CHECK(table.storedStars() == 3);
        ++played;
    }
    // Without this a course whose levels were passed over would succeed without a single game
    // played.
    CHECK(played == 10);
    // Read once after the last level, so it covers the whole course. A missing recording is looked
    // for by its text, whatever the level it is logged at.
    for (const auto& line : takeLogLines()) {
        CHECK_MESSAGE(line.level != LogLevel::Error, line.text);
        CHECK_MESSAGE(!line.text.starts_with("Did not find audioclip"), line.text);
    }
}

}  // namespace

TEST_CASE("every level at the seaside is spoken, and played to three stars by touch") {
    playWholeCourse("Seaside", Play::Hand::Touch);
}
TEST_CASE("every level in space is spoken, and played to three stars by mouse") {
    playWholeCourse("Space", Play::Hand::Mouse);
}

TEST_CASE("taps alone lead from the start screen through a reading game and back to its map") {
    GameTable table;
    Play& play = table.play;
    const int number = table.numberOf(eachGame());
    PData& player = UserManagerScript::instance->pdata();
    player.AddCollectedKey("FoodKey");
    player.AddAnimatedKey("FoodKey");
    // Gives each level before the wanted one three stars, and the next line moves the top level up
    // to it, so that the map lets the child in.
    for (int before = 0; before < number; ++before) player.SetJLevelProgress("Seaside", before, {1, 1, 1});
    player.SetTopLevelNr("Seaside", number);

    play.open("LoadingScene");
    play.wait(3);
    for (const char* card : {"Food", "AtHome", "OnTheRoad"}) {
        play.hold(1, card);
        // Drags the card to the left edge at its own height, and rests there before the finger is
        // lifted.
        play.move(1, Vec2(10, play.placeOf(card).center().y));
        play.wait(0.5);
        play.release(1);
        play.wait(0.5);
    }
    play.tap("At the seaside");
    play.wait(4);
    // The buttons on the map count from one and the levels from zero: index 3 is "level4".
    play.tap(fmt::format("level{}", number + 1));
    play.wait(1);
    play.tap("playButton");
    play.wait(3);
    table.playLevel();
    table.skip(12);
    play.tap("continue");
    play.wait(3);
    CHECK(scenes().activeName() == "Map_Seaside");
    CHECK(player.TryGetJLevelProgress("Seaside", number)->GetStarCount() == 3);
}

TEST_CASE("a reading game played slowly, wrongly and with hints ends without a star") {
    GameTable table(Play::Hand::Mouse);
    const KelvaroReadingLevelType type = eachGame();
    // For the quiz the table is set with QuizStory, while type stays Quiz for the check on hints
    // below.
    table.sitAt(type == Quiz ? QuizStory : type);
    table.playLevel([&] {
        // Hurries the game's clock past 120 so that the round counts as slow. The scale is shared
        // by the whole program, so it is set back before the round is played.
        Time::scale = 400;
        while (table.status().currentTime < 120) table.skip(0.25);
        Time::scale = 1;
        // In a quiz of two answers a hint leaves only the right one.
        if (type != Quiz || table.quiz().currentRoundNr % 2 == 0) table.play.tap("hintButton");
        table.playRound(false);
    });
    // Zero is a stored result, unlike the negative number that stands for none in the test with
    // taps on everything.
    CHECK(table.storedStars() == 0);
}

TEST_CASE("hints in a reading game cost their own star and no other") {
    GameTable table;
    table.sitAt(eachGame());
    table.playLevel([&] {
        // One hint in each round uses them up, down to a percentage of 0. The rounds themselves
        // are played right and without delay, so 3 - 1 = 2 stars are left.
        table.play.tap("hintButton");
        table.playRound();
    });
    CHECK(table.status().hintPercentage == 0);
    CHECK(table.storedStars() == 2);
}

TEST_CASE("a reading game that is left in the middle stores nothing") {
    GameTable table;
    const KelvaroReadingLevelType type = eachGame();
    table.sitAt(type);
    // The level must still be unfinished when escape is pressed, so the puzzle gets a wrong round
    // and the others a right one.
    table.playRound(type != Wordl);
    table.play.press("escape");
    table.play.wait(3);
    CHECK(scenes().activeName() == "Map_Seaside");
    CHECK_FALSE(UserManagerScript::instance->pdata().TryGetJLevelProgress("Seaside", table.numberOf(type)));
}

TEST_CASE("a reading game comes to its end under taps on everything, during every animation") {
    GameTable table;
    const KelvaroReadingLevelType type = eachGame();
    table.sitAt(type);
    for (int steps = 0; table.storedStars() < 0; ++steps) {
        // Ends the test when a game hangs; otherwise the loop would wait for its stars for ever.
        REQUIRE(steps < 100);
        // A new grid would begin the soup anew.
        table.play.tapEverything({"home", "scoreBoard", "restart"});
        // Asked after the taps but before the wait, as the table may change in between. A round is
        // played only if it was open then.
        const bool wasOpen = table.isOpen();
        table.skip(0.75);
        if (wasOpen) table.playRound();
    }
    // The stars are stored by now, so restart may be tapped too. The score board has to stand
    // through it.
    table.play.tapEverything({"home", "scoreBoard"});
    table.skip(4);
    table.play.see("scoreBoard");
    const std::map<KelvaroReadingLevelType, int> rounds{{WordSoup, 6}, {Fablink, 5}, {Quiz, 5}};
    // The puzzle has no entry in the map, and at() would throw for it.
    if (type != Wordl) CHECK(table.status().totalChallenges == rounds.at(type));
}

TEST_CASE("a level number beyond the content of a reading game plays it from the start") {
    GameTable table;
    table.sitAt(eachGame(), 77);
    table.playLevel();
    // Three stars show that the level can be played to its end and not merely opened.
    CHECK(table.storedStars() == 3);
}

TEST_CASE("the music of the games stays off once its button is tapped, and the help picture goes by itself") {
    GameTable table;
    // Looks the music up at each call, because the test goes on to a second game.
    const auto isMusicHeard = [] { return BackgroundMusic::find()->audioSource->isPlaying(); };
    table.sitAt(WordSoup);
    CHECK(isMusicHeard());
    table.play.see("help");
    table.play.tap("musicButton");
    table.play.wait(3);
    CHECK_FALSE(isMusicHeard());
    table.play.missing("help");
    // A bar that has begun to empty shows that the game's time is running once the picture has
    // gone.
    CHECK(table.status().timer->timerImage->fillAmount < 0.95f);

    table.sitAt(Wordl);
    // The choice made in the soup holds in the next game, and the button there has to show it.
    CHECK_FALSE(isMusicHeard());
    table.play.see("musicButton/silent");
    table.play.tap("musicButton");
    table.play.wait(0.5);
    CHECK(isMusicHeard());
    table.play.missing("musicButton/silent");
}
