/*
 * Goes through a whole course as a child would, by taps on named things and waits for the
 * animations between them. The steps build on each other: each level won adds three stars, and
 * these bring the review card, the instruments, the gift and the key in turn. At the end the app
 * is restarted, to see that the results were stored.
 */
#include "courses/list/KelvaroCourses.h"
#include "courses/map/LevelLocationScript.h"
#include "courses/map/MapManagerScript.h"
#include "courses/map/reading/UpdateMapsForKelvaroReading.h"
#include "tests/courses/FirstLevels.h"
#include "tests/wordgames/SpellingTable.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("a child plays a whole course by touch alone, finds its key, and the gate opens for good") {
    SpellingTable table;
    Play& play = table.play;
    const auto startApp = [&] {
        keepFirstLevels();
        play.open("LoadingScene");
        play.wait(4);
    };
    startApp();
    play.tap("Gate");
    play.wait(3);
    play.tap("Food");
    play.wait(3);
    play.tap("level1");

    for (int level = 1; level <= 8; ++level) {
        CAPTURE(level);
        play.wait(1);
        play.tap("playButton");
        play.wait(2);
        table.playToTheEnd();
        play.wait(1);
        play.tap("continue");
        play.wait(2);
        // The nodes count from 0, the levels from 1.
        CHECK(world().find<MapManagerScript>()->nodes()[level - 1]->levelStarCount == 3);
        play.wait(5);
        if (level == 3) play.tap("closeReview");  // the first time with more than six stars
        play.wait(1);
        // The wait lets the instrument show itself first, and then be gone before the next level
        // is tapped.
        if (level == 3 || level == 7) {  // an instrument is free
            play.wait(3);
            play.see("unlock/front");
            play.wait(10);
        }
    }
    play.wait(2);
    play.tap("dressUp/card/close");  // the gift
    play.wait(14);                   // the key flies, the gate opens
    REQUIRE(scenes().activeName() == GameManagerScript::instance->startSceneName);

    play.restart();
    startApp();
    // Eight levels with three stars each make 24.
    play.see("24/24");
    play.see("320");
    // Remembers the courses as the start scene lists them, since the map opened next must list the
    // same ones in the same order.
    const auto row = world().find<KelvaroCourses>()->kelvaroCourses;
    play.tap("At home");
    play.wait(3);
    CHECK(scenes().activeName() == "Map_AtHome");
    CHECK(world().find<UpdateMapsForKelvaroReading>()->courseList->courses == row);
}
