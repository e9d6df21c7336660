/*
 * Checks how earned stars are counted and shown on an area's counter and on a total label, and how
 * a twinkling star's brightness changes. Area builds a small scene from JSON and holds references
 * to its counter and frame. Its tests change the stored stars, call text(), which makes the
 * counter recount, and only then look at the frame's picture. The last two tests let scene time
 * run and compare what is shown at chosen moments.
 */
#include "courses/counters/MapItemFrame.h"
#include "courses/counters/SideBarArea.h"
#include "courses/map/LevelLocationScript.h"
#include "tests/Stage.h"
#include "tests/app/Shell.h"
#include "tests/courses/FirstLevels.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// An area of two games and a key, with its counter.
class Area : public Shell {
public:
    // The key and the tree must add nothing: the tests expect 6 possible stars, three for each of
    // the two games.
    Area() {
        add(R"({"name": "locations", "children": [
            {"name": "first", "LevelLocationScript": {"kelvaroLevel": "courses/Food/Food1.json"}},
            {"name": "second", "LevelLocationScript": {"kelvaroLevel": "courses/Food/Food2.json"}},
            {"name": "key", "LevelLocationScript": {"kelvaroLevel": "courses/Food/FoodKey.json"}},
            {"name": "tree"}]})");
        counter = add(R"({"name": "counter", "SideBarArea": {"mapButtonCountAllLevels": true}, "Box": {},
            "Label": {}, "Image": {}, "MapItemFrame": {"bronzFrame": "pictures/ui/key.svg",
                "silverFrame": "pictures/ui/lock.svg", "goldFrame": "pictures/ui/star.svg"}})")
                      .get<SideBarArea>();
        frame = counter->get<MapItemFrame>();
    }
    std::string text() {
        counter->updateStars();
        return counter->get<Label>()->text;
    }
    std::shared_ptr<Picture> shownFrame() { return counter->get<Image>()->picture; }

    Ref<SideBarArea> counter;
    Ref<MapItemFrame> frame;
};

}  // namespace

TEST_CASE_FIXTURE(Area, "an area counts the stars of its games, and its frame tells how many they are") {
    const std::pair<int, std::shared_ptr<Picture>> cases[]{{2, nullptr},
                                                           {3, frame->bronzFrame},
                                                           {4, frame->bronzFrame},
                                                           {5, frame->silverFrame},
                                                           {6, frame->goldFrame}};
    // An odd number gives the second game one more: 5 becomes 2 and 3. The frame is bronze from
    // half of the 6 stars, silver at 5 and gold only when none is missing.
    for (const auto& [stars, picture] : cases) {
        object("first").get<LevelLocationScript>()->levelStarCount = stars / 2;
        object("second").get<LevelLocationScript>()->levelStarCount = stars - stars / 2;
        CHECK(text() == std::to_string(stars) + "/6");
        CHECK(shownFrame() == picture);
    }
}

TEST_CASE_FIXTURE(Area, "a counter takes its own course first, then its world, then the open course") {
    keepFirstLevels();
    // Four levels with 3 stars give the 12 of "12/24". The world map is set as well, so this count
    // also proves that the counter's own course goes before it.
    for (int level = 0; level < 4; ++level) earn(level, 3);
    counter->kelvaroCourse = &course("Animals");
    counter->useSelectedWorldMap = true;
    counter->worldMap = KelvaroMapNames::PianoMap;
    CHECK(text() == "12/24");
    CHECK_FALSE(shownFrame());

    counter->kelvaroCourse = nullptr;
    player().SetupCourse("PianoMap");
    player().SetLevelGroupSavedStars("PianoMap", 4, 2);
    CHECK(text() == "2/69");

    counter->useSelectedWorldMap = false;
    game().visit(LevelVisit::onMapOf(course("Animals")));
    CHECK(text() == "12/24");
    // The same 12/24 had no frame while the counter had a course of its own; counted from the open
    // course it gets bronze.
    CHECK(shownFrame() == frame->bronzFrame);
    // With this flag the open course no longer counts, and the counter falls back to the area's
    // locations, whose two games have no stars yet.
    course("Animals").oldKelvaroMap = true;
    CHECK(text() == "0/6");
}

TEST_CASE_FIXTURE(Shell, "the total of stars follows the player, at its own pace") {
    auto& quick = *add(R"({"name": "a", "Box": {}, "Label": {}, "StarsCollectedScript": {}})").get<Label>();
    auto& slow =
        *add(R"({"name": "b", "Box": {}, "Label": {}, "StarsCollectedScript": {"lateUpdate": true}})")
             .get<Label>();
    seconds(0.6);
    earn(0, 2);
    seconds(0.6);
    CHECK(quick.text == "2");
    // After the same 0.6 seconds the label with lateUpdate still has its old number; it has caught
    // up by 2.6 seconds after the stars were earned.
    CHECK(slow.text == "0");
    seconds(2);
    CHECK(slow.text == "2");
}

TEST_CASE("a twinkling star dims, and grows bright again") {
    Stage stage(R"([{"name": "star", "SpriteRenderer": {},
                     "StarLightScript": {"brightTimer": 2, "randomBrightTimerUpperLimit": 2}}])");
    // The waits add up, so the star is looked at after 1.8, 3.6 and 4.6 seconds: almost dark,
    // bright again, and on its way down once more. The order of the checks matters.
    auto alphaAfter = [&](double seconds) {
        stage.seconds(seconds);
        return stage.the<Drawable>().color.a;
    };
    CHECK(alphaAfter(1.8) < 0.15f);
    CHECK(alphaAfter(1.8) > 0.9f);
    CHECK(alphaAfter(1) < 0.6f);
}
