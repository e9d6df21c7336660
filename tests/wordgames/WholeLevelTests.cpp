// Whole levels of every word game.

#include "engine/core/Time.h"
#include "shared/BackgroundMusic.h"
#include "shared/Speech.h"
#include "tests/courses/ReadingCourses.h"
#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;
using enum KelvaroReadingLevelType;

namespace {

// Each runs the rest of the test once for every game.

KelvaroReadingLevelType eachMode() {
    // doctest enters one of these blocks per pass and starts the test case again from its top for
    // the next, so a table made in the test is new for each game.
    KelvaroReadingLevelType type{};
    SUBCASE("spelling") { type = SpellingGame; }
    SUBCASE("sorting") { type = CatagoryGame; }
    SUBCASE("connecting") { type = Connect; }
    SUBCASE("listening") { type = WordListen; }
    return type;
}

// Quiz has no entry in scorerRounds, so a test that compares the count of rounds turns it into
// QuizStory.
KelvaroReadingLevelType eachLaterGame() {
    KelvaroReadingLevelType type{};
    SUBCASE("soup") { type = WordSoup; }
    SUBCASE("sentences") { type = Fablink; }
    SUBCASE("quiz") { type = Quiz; }
    SUBCASE("puzzle") { type = Wordl; }
    return type;
}

// The blocks nest: a pass enters one here and then one in the function called, which makes 4 + 4 =
// 8 passes.
KelvaroReadingLevelType eachGame() {
    KelvaroReadingLevelType type{};
    SUBCASE("a mode of the spelling game") { type = eachMode(); }
    SUBCASE("a later game") { type = eachLaterGame(); }
    return type;
}

/// How many rounds the scorer counts; a soup and a puzzle have as many as it takes.
const std::map<KelvaroReadingLevelType, int> scorerRounds{
    {SpellingGame, 6}, {CatagoryGame, 18}, {Connect, 12}, {WordListen, 6}, {Fablink, 5}, {QuizStory, 5}};

// Null stops at the first test, so path() is asked only of a real clip.
bool isRecorded(const Narrator::Clip& clip) { return clip && !clip->path().empty(); }

/// The app's own voice is for what people type.
void checkRecordings(GameTable& table) {
    // FAIL_CHECK goes on after a failure, so one run names all items without a recording: by clip
    // name, or by object path where there is no clip.
    for (auto* item : world().findAll<SpellingGameItem>()) {
        const std::string& name = item->object().name;
        if (!name.starts_with("box_") && !name.starts_with("guess_") && !isRecorded(item->spoken))
            FAIL_CHECK("nobody has recorded ", item->spoken ? item->spoken->name() : item->object().path());
    }
    if (table.find<WordSoupManager>())
        for (const std::string& word : table.soup().placedWords)
            CHECK_MESSAGE(isRecorded(table.soup().getWordData(word).readName), word);
    if (table.find<SentenceGameManager>())
        for (const std::string& word : table.sentences().currentWords)
            CHECK_MESSAGE(isRecorded(spokenWord(word)), word);
}

// The number is the index among all levels of the course. Levels of other kinds are passed over
// but still counted, so a reading level behind two of them has number 2.
void playCourse(GameTable& table, KelvaroCourseSO& course) {
    for (int number = 0; number < int(course.levels.size()); ++number) {
        auto* level = dynamic_cast<KelvaroReadingLevel*>(course.levels[std::size_t(number)].get());
        if (!level) continue;
        CAPTURE(level->name());
        table.open(*level, number, course);
        table.playLevel([&] {
            checkRecordings(table);
            table.playRound();
        });
        // Only types with a fixed count are compared; for a soup, a puzzle or a Quiz the lookup
        // finds nothing.
        if (const auto rounds = scorerRounds.find(level->kelvaroReadingLevelType);
            rounds != scorerRounds.end())
            CHECK(table.status().totalChallenges == rounds->second);
        // CHECK and not REQUIRE, so that a level short of three stars does not keep the rest of
        // the course from being played.
        CHECK(table.storedStars() == 3);
    }
}

/// Every second one.
void playCourses(std::size_t first, Play::Hand hand) {
    GameTable table(hand);
    const auto courses = readingCourses();
    // From 0 this takes the courses 0, 2, 4 and so on, from 1 it takes 1, 3, 5, so the two tests
    // below share out the list without overlap.
    for (std::size_t i = first; i < courses.size(); i += 2) playCourse(table, *courses[i]);
}

}  // namespace

TEST_CASE("every level of the first reading course, the third and so on is played to three stars by touch") {
    playCourses(0, Play::Hand::Touch);
}
TEST_CASE(
    "every level of the second reading course, the fourth and so on is played to three stars by mouse") {
    playCourses(1, Play::Hand::Mouse);
}

TEST_CASE("taps alone lead from the start screen through a reading game and back to its map") {
    GameTable table;
    Play& play = table.play;
    const int number = table.numberOf(eachLaterGame());
    PData& player = UserManagerScript::instance->pdata();
    player.AddCollectedKey("FoodKey");
    player.AddAnimatedKey("FoodKey");
    // For number 3, levels 0, 1 and 2 get three stars each and 3 becomes the top level, as if the
    // child had come that far. It is written before the first scene opens.
    for (int before = 0; before < number; ++before) player.SetJLevelProgress("Seaside", before, {1, 1, 1});
    player.SetTopLevelNr("Seaside", number);

    play.open("LoadingScene");
    play.wait(3);
    for (const char* card : {"Food", "AtHome", "OnTheRoad"}) {
        // The card is pulled to x = 10 at its own height and held there for half a second. The
        // next one is looked up only after that, where it then lies.
        play.hold(1, card);
        play.move(1, Vec2(10, play.placeOf(card).center().y));
        play.wait(0.5);
        play.release(1);
        play.wait(0.5);
    }
    play.tap("At the seaside");
    play.wait(4);
    // Places on the map count from 1 and levels from 0, so number 3 is tapped as level4.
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

TEST_CASE("a word game played slowly, wrongly and with hints ends without a star") {
    GameTable table;
    const KelvaroReadingLevelType type = eachGame();
    // Only the level changes to a QuizStory one; type itself stays Quiz, because the choice about
    // the hint below depends on it.
    table.sitAt(type == Quiz ? QuizStory : type);
    table.playLevel([&] {
        // Speeds up game time until the status clock reads 120, so that being slow costs few
        // frames.
        Time::scale = 400;
        while (table.status().currentTime < 120) table.skip(0.25);
        // The scale is not part of the table, so it has to be set back here, before the hint and
        // the moves run at the same speed.
        Time::scale = 1;
        // In a quiz of two answers a hint leaves only the right one.
        if (type != Quiz || table.quiz().currentRoundNr % 2 == 0) table.play.tap("hintButton");
        // A quiz got its hint only in a round with an even number, so the odd ones still have a
        // wrong answer to give.
        table.playRound(false);
    });
    // 0 means finished without a star; -1 would mean that no result was stored.
    CHECK(table.storedStars() == 0);
}

TEST_CASE("hints in a word game cost their own star and no other") {
    GameTable table;
    table.sitAt(eachGame());
    table.playLevel([&] {
        table.play.tap("hintButton");
        table.playRound();
    });
    // The hint star has to beat 60 percent, so a figure of 25 or less loses it.
    CHECK(table.status().hintPercentage <= 25);
    CHECK(table.storedStars() == 2);
}

TEST_CASE("a word game that is left in the middle stores nothing") {
    GameTable table;
    const KelvaroReadingLevelType type = eachGame();
    table.sitAt(type);
    table.playRound(type != Wordl);
    table.skip(3.5);
    const auto moves = table.moves(true);
    // Without a move there is nothing to hold, so such a game is left by key.
    if (moves.empty()) {
        table.play.press("escape");
    } else {  // in the middle of a touch, too
        // Finger 1 is still down when home is tapped and lifts only afterwards, so the drag is cut
        // off by leaving.
        table.play.hold(1, moves[0].from);
        if (!moves[0].to.empty()) table.play.move(1, moves[0].to);
        table.play.tap("home");
        table.play.release(1);
    }
    table.play.wait(3);
    CHECK(scenes().activeName() == table.courseOf(type).scene);
    CHECK(table.storedStars() == -1);
}

TEST_CASE("a word game comes to its end under taps on everything, during every animation") {
    GameTable table;
    KelvaroReadingLevelType type = eachGame();
    if (type == Quiz) type = QuizStory;
    table.sitAt(type);
    const std::vector<std::string> spared{"home", "scoreBoard", "restart"};  // a new grid would begin anew
    // A result below 0 means that the level is not finished yet. The limit of 300 steps makes a
    // game that hangs fail instead of running on.
    for (int steps = 0; table.storedStars() < 0; ++steps) {
        REQUIRE(steps < 300);
        table.play.tapEverything(spared);
        table.play.wait(0.1);
        // Between rounds the loop just goes on tapping every 0.1 s, which is how the animations
        // there get their taps.
        if (!table.isOpen()) continue;
        table.play.tapEverything(spared);  // a new round is still popping up
        table.skip(0.75);
        // The taps may have ended the round by themselves, so this is asked again before playing.
        if (table.isOpen()) table.playRound();
    }
    table.play.tapEverything({"home", "scoreBoard"});
    table.skip(4);
    table.play.see("scoreBoard");
    if (const auto rounds = scorerRounds.find(type); rounds != scorerRounds.end())
        CHECK(table.status().totalChallenges == rounds->second);
    for (auto* item : world().findAll<SpellingGameItem>()) {
        CAPTURE(item->object().path());
        // An animation started over an unfinished one must not leave a thing squashed or shifted,
        // so each body has to be back at scale 1 and close to its place.
        CHECK(glm::distance(item->body->transform.localScale(), Vec3(1)) < 0.001f);
        CHECK(glm::length(item->body->transform.localPosition()) < 0.5f);
    }
}

TEST_CASE("a word game played with two fingers at once counts each answer once") {
    SpellingTable table;
    table.open(eachMode());
    Play& play = table.play;
    table.playToTheEnd([&] {
        // Another right move; where there is none, both fingers make the same.
        const auto moves = table.moves(true);
        const auto first = moves.front(), second = moves.back();
        play.hold(1, first.from);
        play.hold(2, second.from);
        if (!first.to.empty()) {
            // Both goals are read before either finger moves, so the first drag cannot change
            // where the second one goes.
            const Vec2 goals[] = {play.placeOf(first.to).center(), play.placeOf(second.to).center()};
            play.move(1, goals[0]);
            play.move(2, goals[1]);
        }
        // The fingers lift in the opposite order to their coming down. Where there is nothing to
        // drag to, press and release alone make the tap.
        play.release(2);
        play.release(1);
    });
    CHECK(table.score().faults == 0);
    CHECK(table.score().totalChallenges ==
          (table.game().totalRoundCount + 1) * table.game().mode().scoresPerRound());
    CHECK(table.storedStars() == 3);
}

TEST_CASE("between two rounds of a word game no answer, hint or time counts") {
    SpellingTable table;
    table.open(eachMode());
    while (table.game().isRoundOpen()) table.answer();
    const GameStatusUI& score = table.score();
    // The tuple copies the values, so before keeps the old ones while score follows the game.
    const auto counts = [&] {
        return std::tuple(score.totalChallenges, score.faults, score.hintsGiven, score.currentTime);
    };
    const auto before = counts();
    table.play.tapEverything({"home"});
    table.play.wait(0.5);
    // Had the next round opened already, the counts could rightly change and the comparison would
    // prove nothing.
    REQUIRE(table.game().roundNumber == 0);
    CHECK(counts() == before);
    table.game().host->repeatInstruction();
    CHECK_FALSE(table.game().host->narrator->isSaying(table.game().mode().instruction));
    table.skip(7);
    CHECK(table.game().roundNumber == 1);
    CHECK(score.currentTime > 0);
}

TEST_CASE("a word game says what to do, and a hand shows it to a child who waits, until the first success") {
    SpellingTable table;
    table.open(eachMode());
    CHECK(table.game().host->narrator->isSaying(table.game().mode().instruction));
    // Looks 60 times in steps of 0.25 s, so the hand counts as not coming after 15 s.
    auto handComes = [&] {
        for (int i = 0; i < 60 && !table.game().host->hand->isShowing(); ++i) table.skip(0.25);
        return table.game().host->hand->isShowing();
    };
    table.play.missing("hand");
    REQUIRE(handComes());
    table.answer();
    CHECK_FALSE(handComes());
    CHECK(table.score().hintsGiven == 0);
}

TEST_CASE("a word game says its task again to a child who waits, and not once the level is over") {
    GameTable table;
    table.sitAt(Quiz);
    const GameHost& host = *table.quiz().host;
    // Waits out what is being said, then allows 90 steps of 0.25 s, or 22.5 s, for the next words.
    // Words other than the instruction give false.
    const auto isTold = [&] {
        while (!host.narrator->isSilent()) table.skip(0.25);
        for (int i = 0; i < 90 && host.narrator->isSilent(); ++i) table.skip(0.25);
        return host.narrator->isSaying(host.instruction);
    };
    CHECK(isTold());
    table.playLevel();
    CHECK_FALSE(isTold());
}

TEST_CASE("a level number beyond the content of a reading game plays it from the start") {
    GameTable table;
    table.sitAt(eachLaterGame(), 77);
    table.playLevel();
    CHECK(table.storedStars() == 3);
}

TEST_CASE("the music of the games stays off once its button is tapped, and the help picture goes by itself") {
    GameTable table;
    const auto isMusicHeard = [] { return BackgroundMusic::find()->audioSource->isPlaying(); };
    table.sitAt(WordSoup);
    CHECK(isMusicHeard());
    table.play.see("help");
    // Two quick taps must count as one, or the second would turn the music on again.
    table.play.doubleTap("musicButton");
    table.play.wait(3);
    CHECK_FALSE(isMusicHeard());
    table.play.missing("help");
    CHECK(table.status().timer->timerImage->fillAmount < 0.95f);

    // Another game in another scene: the choice has to carry over, and the button has to show it.
    table.sitAt(Wordl);
    CHECK_FALSE(isMusicHeard());
    table.play.see("musicButton/silent");
    table.play.tap("musicButton");
    table.play.wait(0.5);
    CHECK(isMusicHeard());
    table.play.missing("musicButton/silent");
}
