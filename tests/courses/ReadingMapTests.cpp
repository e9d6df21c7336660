/*
 * Checks what the reading product adds to the course maps: the drop-down of courses, the way to
 * the next course, the trophies and the child's painting as a background. The cases write
 * progress, keys or picture files first and visit a map afterwards, then look at the screen or at
 * the map's reading component. For the paintings it also matters who is playing at the time of the
 * visit. One case goes through the whole list of reading courses and names what a course lacks.
 */
#include "courses/map/reading/BookCaseTrophy.h"
#include "courses/map/reading/UpdateMapsForKelvaroReading.h"
#include "engine/files/Files.h"
#include "engine/graphics/pictures/BitmapFiles.h"
#include "shared/PaintingFile.h"
#include "tests/courses/MapVisit.h"
#include "tests/courses/ReadingCourses.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Looked up at each call, because a visit opens a map's scene again and a kept reference would
// belong to the one before.
UpdateMapsForKelvaroReading& readingMap() { return *world().find<UpdateMapsForKelvaroReading>(); }

// Writes an empty picture whose width is its mark: by 12 or 16 a case can tell which file the map
// has taken.
void paint(const std::string& file, int width) {
    const auto png = encodePng(Bitmap(width, 9));
    files().write(file, std::string(png.begin(), png.end()));
}

}  // namespace

TEST_CASE("the drop-down lists courses with their stars, and leads behind the gate only with its key") {
    MapVisit child;
    child.hasPlayed("Food", {3, 2});
    const auto tapAtHome = [&] {
        child.visit("Animals");
        // Two quick taps must leave the drop-down open, not open and close it again.
        child.doubleTap("title");
        child.wait(0.5);
        // Food's 3 and 2 stars, out of eight levels with three each.
        child.see("5/24");
        child.tap("Learn");
        child.missing("2. Food");
        child.tap("1. At home");
    };
    tapAtHome();
    child.see("AtHome/lock");
    CHECK(child.said() == "gate");

    // The gate stays shut on the first try. The key of the Food course is what opens it for the
    // second.
    child.player().AddCollectedKey("FoodKey");
    tapAtHome();
    child.waitForScene("Map_AtHome");
    child.tap("title");
    child.wait(0.5);
    child.see("Play");
    // The course whose map is open already: choosing it just closes the list.
    child.tap("1. At home");
    child.wait(0.5);
    child.missing("courses");
}

TEST_CASE("a finished course shows the way to the next one of its list, stars or not") {
    MapVisit child;
    // Seven of eight levels aren't a finished course, so the three stars on each don't help.
    child.hasPlayed("Animals", std::vector(7, 3));
    child.visit("Animals");
    child.missing("nextCourse");
    const auto& last = *assets().content<KelvaroCourseList>("courses/lists/Reading.json")->courses.back();
    child.hasPlayed(last.iD(), std::vector(last.levels.size(), 3));
    child.visit(last.iD());
    child.missing("nextCourse");

    child.hasPlayed("AtHome", std::vector(8, 3));
    child.visit("AtHome");
    child.tap("nextLock");
    CHECK(child.said() == "gate");

    // Eight levels without a star do count as finished, since hasPlayed moves the top level past
    // them.
    child.hasPlayed("Animals", std::vector(8, 0));
    child.visit("Animals");
    child.tap("nextCourse");
    child.waitForScene("Map_Food");
}

TEST_CASE("a trophy is lit by all stars of its course, and the bar fills on the way there") {
    MapVisit child;
    child.hasPlayed("Food", std::vector(8, 3));
    child.hasPlayed("Animals", std::vector(6, 3));
    child.visit("Animals");
    // 6 × 3 of 24 stars. 0.75 has an exact float value, so it can be compared directly.
    CHECK(readingMap().kelvaroStarProgressBar->value == 0.75f);
    child.tap("trophies");
    const auto trophies = world().findAll<BookCaseTrophy>();
    REQUIRE(trophies.size() >= 6);
    for (const auto* place : trophies) {
        const std::string& id = place->trophy->rewardCourse->iD();
        INFO(id);
        // White marks a lit trophy, which Food has earned with 24 stars and Animals with 18
        // hasn't. The highlight goes by the open map instead.
        CHECK((place->image->color == Color::white()) == (id == "Food"));
        CHECK(place->highlight->isActive() == (id == "Animals"));
    }
}

TEST_CASE("each course of the list has its map, a page to colour, a trophy, and the way there") {
    MapVisit child;
    const KelvaroCourseSO* before = nullptr;
    for (const auto* course : readingCourses()) {
        const std::string& id = course->iD();
        // Gates are left out of this list, so nextCourse has to lead from one real course to the
        // next, past a gate between them. These are checks and not requirements, so one run names
        // the gaps of several courses.
        if (before)
            CHECK_MESSAGE(before->nextCourse == course, id, " isn't the \"nextCourse\" of ", before->iD());
        CHECK_MESSAGE(loadLineDrawing(id), "there is no pictures/painting/", id, ".png");
        child.visit(id);
        const auto isHere = [&](auto* place) { return place->trophy->rewardCourse == course; };
        CHECK_MESSAGE(std::ranges::any_of(world().findAll<BookCaseTrophy>(/*inactiveToo=*/true), isHere), id,
                      " has no trophy in templates/map/BookCase.json");
        before = course;
    }
}

TEST_CASE("the child's painting takes the place of the landscape") {
    MapVisit child;
    userManager().play({.userId = "mum", .isFamily = true, .playerId = "ida"});
    // Belongs to player bo and must not appear for ida.
    paint("S_Animals_pid_bo.png", 30);
    child.visit("Animals");
    child.missing("seePainting");

    paint("S_Animals.png", 12);  // from when paintings didn't say whose they are
    child.visit("Animals");
    child.missing("seePainting");
    // Without a named player the file without an id is used, which ida didn't get to see.
    userManager().play({});
    child.visit("Animals");
    CHECK(readingMap().backgroundImage->picture->size().x == 12);
    userManager().play({.userId = "mum", .isFamily = true, .playerId = "ida"});
    // Now ida has a file of her own, and its width of 16 tells it from the older one.
    paint("S_Animals_pid_ida.png", 16);
    child.visit("Animals");
    CHECK(readingMap().backgroundImage->picture->size().x == 16);
    child.missing("scenery");

    // The first tap clears the nodes away to show the painting, the second brings them back to be
    // played.
    child.tap("seePainting");
    child.missing("level1");
    child.wait(0.5);  // or it is a double tap
    child.tap("seePainting");
    child.tap("level1");
    child.see("playButton");
}

TEST_CASE("neither title nor player id lead a painting's file into another folder") {
    CHECK(paintingFile("On the road", "ida") == "S_On the road_pid_ida.png");
    // Slashes and backslashes turn into underscores: "a/../../b" becomes "a_.._.._b". The dots may
    // stay, because without separators they are just part of a name.
    CHECK(paintingFile("a/../../b", "..\\../c") == "S_a_.._.._b_pid_.._.._c.png");
}
