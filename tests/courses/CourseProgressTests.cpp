/*
 * Tests the rules for course progress, the fixed order of levels, the gate between courses and the
 * purchase of store items, without a screen. The first test builds its courses by hand and feeds
 * plain player data to CourseProgress. The others use a Tablet and the real course and store
 * contents, so they also fail when that content changes in a way that would break saved progress.
 */
#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "courses/content/CourseProgress.h"
#include "tests/courses/ReadingCourses.h"
#include "tests/playerdata/Tablet.h"

using namespace engine;
using namespace Kelvaro;
using enum SharedUtil::LevelTypeEnum;

TEST_CASE("a course's stars come from whichever record each level writes, and only games are to be played") {
    const SharedUtil::LevelTypeEnum types[] = {wendrel_SpellingGame, typeReward,           typeMelody,
                                               typeRhythm,           wendrel_SpellingGame, typeKeyReward};
    KelvaroLevelSO levels[std::size(types)];
    KelvaroCourseSO course;
    for (std::size_t i = 0; i < std::size(types); ++i) {
        levels[i].levelType = types[i];
        course.levels.push_back(&levels[i]);
    }
    // An empty entry must be passed over. Only the two spelling games, the melody and the rhythm
    // give stars, 3 each, hence 12; the two rewards give none.
    course.levels.push_back(nullptr);
    PData player;
    player.SetupCourse(course.iD());
    const CourseProgress progress(course, player);
    CHECK(progress.possibleStars() == 12);
    CHECK(progress.firstLevelToPlay() == 0);

    player.SetJLevelProgress(course.iD(), 0, {.star1 = 1, .star3 = 1});
    // Each star has its own bit, the first one the lowest, so stars 1 and 3 without 2 give 0b101.
    // Next to play is 2, as level 1 is a reward.
    CHECK(progress.stars(0) == 0b101);
    CHECK(progress.firstLevelToPlay() == 2);

    player.SetLevelGroupSavedStars(course.iD(), 2, 2);
    // Music levels store only a number of stars, which fills the bits from below: 2 becomes 0b011.
    CHECK(progress.stars(2) == 0b011);
    player.SetTopLevelNr(course.iD(),
                         5);  // the rhythm level was played without a star; the next has no result
    // For the rhythm level 3 it is enough that a later level was opened. The spelling game at 4
    // writes a result when it is played, so a missing one means it is still to be done.
    CHECK(progress.firstLevelToPlay() == 4);

    // A result without any star still counts as played. The key at the end isn't a game and
    // doesn't keep the course from being finished.
    player.SetJLevelProgress(course.iD(), 4, {});
    CHECK(progress.isFinished());
    player.SetJLevelProgress(course.iD(), 2, {.star1 = 1});  // in both records: the better counts, once
    // Level 0 has 2 stars. Level 2 has 1 in its result and 2 in the music record, of which the
    // larger counts: 2 + 2 = 4. The player's total below takes the results only: 2 + 1 = 3.
    CHECK(progress.earnedStars() == 4);
    CHECK(player.GetTotalStars() == 3);  // those of the results, without the music's
    CHECK_FALSE(progress.hasAllStars());

    // Categories are played side by side, so the highest opened level tells nothing of those before it.
    KelvaroCourseSO inCategories;
    inCategories.rhythmLevels = {&levels[3]};
    inCategories.pianoLevels = {&levels[1], &levels[2]};
    PData other;
    other.SetupCourse(inCategories.iD());
    other.SetTopLevelNr(inCategories.iD(), 3);
    // The highest opened level is 3, beyond all three levels, yet place 0, the rhythm level, is
    // still to be played because it has no record of its own.
    CHECK(CourseProgress(inCategories, other).firstLevelToPlay() == 0);
}

TEST_CASE("every level keeps its place in its course, for that is where a child's stars are kept") {
    Tablet tablet;
    std::map<std::string, std::string> orders{
        {"Animals", "1 2 3 4 5 6 7 8 Gift Diploma"},
        {"AtHome", "1 2 3 4 5 6 7 8 Gift Diploma"},
        {"Food", "1 2 3 4 5 6 7 8 Gift Key"},
        {"OnTheRoad", "1 2 3 4 5 6 7 8 Gift Diploma"},
        {"Seaside", "1 2 3 4 5 6 7 8 9 10 Gift Diploma"},
        {"Space", "1 2 3 4 5 6 7 8 9 10 Gift Diploma"},
        {"Pictures",
         "FarmInstructions FarmQuestions FarmWordbook KitchenInstructions KitchenQuestions "
         "KitchenWordbook BeachInstructions BeachQuestions BeachWordbook Gift Diploma"},
        {"Listening",
         "InstrumentCards InstrumentPairs InstrumentGuess Instruments1 Instruments2 SoundPairs "
         "Instruments4 FastFind Instruments3 Instruments5 RhythmCards RhythmGuess RhythmPairs "
         "Rhythms1 Rhythms2 Rhythms3 MelodyCards MelodyGuess MelodyPairs Melodies1 Melodies2 "
         "Melodies3 KeyCards Keys1 Keys2 Keys3 Gift"},
        {"Notes",
         "NameCards Names1 MelodyPairs MoreNameCards Names2 Melody1 Melody2 LengthCards Lengths "
         "RhythmPairs Rhythm1 Rhythm2 Gift Diploma"},
        {"Piano", "1 2 3 4 5 6 7 8 9 10 Gift Diploma"},
        {"Singing", "Clap1 Clap2 Karaoke1 Clap3 Karaoke2 Clap4 Clap5 Karaoke3 Gift Diploma"},
    };
    // Reading courses without a row above get an empty order, so a new course fails here until its
    // levels are written down. Rows that exist are left as they are.
    for (const auto* course : readingCourses()) orders.try_emplace(course->iD());
    for (const auto& [id, order] : orders) {
        const auto course = assets().content<KelvaroCourseSO>("courses/" + id + ".json");
        std::string found;
        // The five lists are read in this fixed order and joined into one row, so moving a level
        // from one list to another shows up as well.
        for (const auto* levels : {&course->levels, &course->instrumentLevels, &course->rhythmLevels,
                                   &course->melodyLevels, &course->pianoLevels})
            for (const auto& level : *levels) {
                const std::string& name = level->name();
                // The course id is cut from the front of a name, so FoodKey becomes Key; names
                // without it stay whole.
                found += (found.empty() ? "" : " ") + name.substr(name.starts_with(id) ? id.size() : 0);
            }
        CHECK_MESSAGE(found == order, id, ": a new level comes last, in the course and then here");
    }
}

TEST_CASE("a gate holds back the courses after it until its key is won, except for a school's guests") {
    Tablet tablet;
    std::vector<Ref<KelvaroCourseSO>> list;
    for (std::string name : {"Food", "Gate", "AtHome"})
        list.push_back(assets().content<KelvaroCourseSO>("courses/" + name + ".json"));
    // Asks anew at each call, so the same question gives another answer after the key or the
    // account has changed.
    const auto isClosed = [&](int place) { return isBehindClosedGate(*list[place], list, tablet.user()); };
    CHECK_FALSE(isClosed(0));
    CHECK(isClosed(2));
    // The body runs once for each subcase with a new tablet, so the key and the guest open the
    // gate independently. The key's id is read from Food's last level.
    SUBCASE("the key") { tablet.player().AddCollectedKey(list[0]->levels.back()->keyID); }
    SUBCASE("a guest") { tablet.user().lpdata.isSchoolAccount = true; }
    CHECK_FALSE(isClosed(2));
}

TEST_CASE("an item is paid for and owned after a restart, and a gift costs nothing") {
    Tablet tablet;
    const auto item = [](const std::string& name) {
        return assets().content<KelvaroStoreItemSO>("store/" + name + "Trophy.json");
    };
    tablet.player().SetKelvaroTokens(50);
    item("Food")->saveItemToUser(&tablet.user(), 30);
    // The gift is saved twice but owned once: with the Food trophy that makes 2 items, and the 20
    // tokens left of 50 show that only the trophy was paid for.
    for (int i = 0; i < 2; ++i) item("Animals")->saveItemToUser(&tablet.user(), 0);
    tablet.restart();
    CHECK(tablet.player().kelvaroTokens == 20);
    CHECK(tablet.player().kelvaroTokensSpent == 30);
    CHECK(tablet.player().boughtKelvaroStoreItems.size() == 2);
    CHECK(item("Food")->checkIfItemHasBeenBought(&tablet.user()));
    CHECK_FALSE(item("AtHome")->checkIfItemHasBeenBought(&tablet.user()));
}
