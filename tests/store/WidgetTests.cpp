/*
 * Tests small scripts on their own, in little scenes written as JSON right in the test. A Stage
 * builds such a scene, runs it by frames or seconds, feeds input or sends operations by name, and
 * then hands out objects to look at. Numbers in the JSON are chosen so that the expected places
 * can be worked out by hand. Only the last test uses a MapVisit child, because it needs managers
 * and real scenes to change to.
 */
#include "courses/map/worlds/WorldMapButtonBlink.h"
#include "courses/musicians/ItemScript.h"
#include "engine/graphics/shapes/LineStrip.h"
#include "engine/scene/SceneReader.h"
#include "spare/KelvaroMusicPlayer.h"
#include "tests/Stage.h"
#include "tests/courses/MapVisit.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Its canvas has the screen's pixels as units.
std::string onWidgetCanvas(const std::string& objects) {
    // The objects are pasted between the brackets of the canvas's children, so they must be JSON
    // objects separated by commas, without brackets around them.
    return R"([{"name": "Camera", "Camera": {"background": "#FF0000"}},
               {"name": "Canvas", "Canvas": {"referenceSize": [1280, 720]}, "children": [)" +
           objects + "]}]";
}

}  // namespace

TEST_CASE("the scroller runs on in whole steps, and stays within its content") {
    Stage stage(onWidgetCanvas(R"({"name": "view", "Box": {"size": [1280, 720]}, "Image": {},
        "KUIDevScrollRectHorizontal": {"content": "content"}, "children": [{"name": "content", "Box": {"size": [1500, 720]}}]})"));
    // Presses in the middle, moves by the given way and lets go, with a frame for each event. The
    // second afterwards lets the content run out before its place is read. The content isn't put
    // back, so each drag starts where the last one ended.
    const auto drag = [&](float way) {
        stage.frames(1);
        for (const InputEvent& event :
             std::vector<InputEvent>{PointerPressed{0, {640, 360}}, PointerMoved{0, {640 + way, 360}},
                                     PointerReleased{0, {640 + way, 360}}}) {
            stage.engine.input.feed(event);
            stage.frames(1);
        }
        stage.seconds(1);
        return stage.object("content").get<Box>()->position.x;
    };
    // After the 30 of the drag it runs on by 6, 5, 4, 3, 2 and 1, which is 21 more, and rests at
    // -51.
    CHECK(drag(-30) == doctest::Approx(-30 - (6 + 5 + 4 + 3 + 2 + 1)).epsilon(0.001));
    // -51 - 400 would be -451, but content of 1500 in a view of 1280 can go only 220 to the left.
    // The drag back would reach 180 and is held at 0.
    CHECK(drag(-400) == -220);
    CHECK(drag(400) == 0);
}

TEST_CASE("parallax layers follow a share of the content's way") {
    Stage stage(
        R"([{"name": "content", "parallaxParentScript": {}, "children": [{"name": "told", "ParallaxScript": {}}]},
        {"name": "following", "ParalaxScrollContainerMovement": {"contentContainer": "content", "parallaxRatio": 0.5}}])");
    // A frame before the move, so that the layers have started while the content is still at its
    // first place.
    stage.frames(1);
    stage.object("content").transform.setPosition({40, 100, 0});
    stage.frames(2);
    // This layer is a child of the content and moves along with it, so only its local position
    // shows its own shift. The other one stands apart and gets half of (40, 100) in the world.
    CHECK(stage.object("told").transform.localPosition() == Vec3(1, 1, 0));
    CHECK(stage.object("following").transform.position() == Vec3(20, 50, 0));
}

TEST_CASE("the pager stops at its ends, and lines and travellers keep to their places") {
    Stage stage(R"([{"name": "next"}, {"name": "prev"},
        {"name": "column", "PlayMenu_CyclePage": {"pages": ["a", "b"], "buttonNext": "next", "buttonPrev": "prev"},
         "children": [{"name": "a"}, {"name": "b", "position": [0, -7]}]},
        {"name": "line", "LineStrip": {}, "pathLineRenderer": {"locations": ["a", "line", "b"]}},
        {"name": "road", "MapPath": {"points": [[0, 0], [10, 0]]}},
        {"name": "car", "TraversePath": {"pathName": "road", "traverseTime": 2, "delayTime": 1}}])");
    stage.seconds(4);
    // Of the 4 seconds, 1 is delay and 2 go into the whole road. The last one is half of a further
    // run, which from either end is at 5 of 10.
    CHECK(stage.object("car").transform.position().x == doctest::Approx(5).epsilon(0.05));
    // The line names itself between the two pages, yet only two points are expected, both at a
    // depth of -1.
    CHECK(stage.the<LineStrip>().points == std::vector<Vec3>{{0, 0, -1}, {0, -7, -1}});
    CHECK_FALSE(stage.object("prev").isActive());
    // Two pages allow only one step, so the second call must change nothing. Page b lies at -7,
    // and the column rises by 7 to bring it to where page a was.
    for (int i = 0; i < 2; ++i) stage.object("column").send("NextPage");
    CHECK(stage.object("column").transform.position().y == 7);
    CHECK_FALSE(stage.object("next").isActive());
    CHECK(stage.object("prev").isActive());
}

TEST_CASE("the small player goes on where it paused, and its volume rises to the very end") {
    Stage stage(onWidgetCanvas(R"({"name": "player", "AudioSource": {"volume": 0.3}, "MusicManagement": {},
        "Box": {"size": [600, 20]}, "Image": {},
        "KelvaroPlayButton": {"playButtonAsset": "pictures/ui/sign-play.svg", "pauseButtonAsset": "pictures/ui/sign-pause.svg"},
        "KelvaroMusicPlayer": {"audioSource": ".", "selectedAudioClip": "sounds/start-tune.ogg", "seekGO": "marker", "trackRT": ".", "kelvaroPlayButton": "."},
        "children": [{"name": "marker", "Box": {}}]})"));
    auto& player = stage.the<KelvaroMusicPlayer>();
    // The sign shows what a press would do next, so the pause sign means that it plays. Of the
    // three seconds the first and the last are heard, and the middle one is paused.
    for (const char* face : {"sign-pause", "sign-play", "sign-pause"}) {
        player.PlayButtonPressed();
        CHECK(player.get<Image>()->picture->name() == face);
        stage.seconds(1);
    }
    CHECK(player.audioSource->volume == 1);
    // Two seconds have been heard. The track is 600 wide around its middle, so the marker starts
    // at -300: in a clip of 10 seconds it would now be at 600 * 2 / 10 - 300 = -180.
    CHECK(player.seekGO->position.x ==
          doctest::Approx(600 * 2 / player.audioSource->length() - 300).epsilon(0.02));
}

TEST_CASE("a box keeps what was seen in it, colours are handed on, and instruments get their bubbles") {
    Stage stage(onWidgetCanvas(R"({"name": "capture", "Box": {"size": [40, 20]}, "KelvaroRectCapture": {}},
        {"name": "model", "Box": {"position": [300, 0]}, "Image": {"color": "#00FF00"}, "WorldMapButtonBlink": {"svgImage": "twin"}},
        {"name": "twin", "Box": {"position": [500, 0]}, "Image": {}, "UseSameColor": {"referenceImage": "model"}},
        {"name": "slider", "active": false, "children": [{"template": "templates/musicians/items/Violin.json"}]},
        {"name": "circle", "KelvaroCircleInstrumentSelection": {"instrumentSlider": "slider", "bubbleTemplate": "templates/customize/Bubble.json"}})"));
    stage.frames(3);
    CHECK(stage.object("capture").get<Image>()->picture->size() == Vec2(40, 20));
    // The twin has no colour of its own in the scene; this is the model's green.
    CHECK(stage.object("twin").get<Image>()->color == Color{0, 1, 0, 1});
    stage.the<WorldMapButtonBlink>().UpdateColor(Color::white());
    // No frame has passed since the call, so the white was handed on at once.
    CHECK(stage.object("twin").get<Image>()->color == Color::white());
    // The slider isn't active, as behind a closed tab, and its violin has to be found all the
    // same.
    stage.object("circle").send("setupCircle");
    CHECK(stage.object("circle").getBelow<ItemScript>()->instrumentNr ==
          int(KelvaroCharacterInstruments::Violin));
}

TEST_CASE("plain start buttons open their scene without the loading scene, and no manager is made twice") {
    MapVisit child;
    SceneObject& buttons =
        world().adopt(readTemplate(Json::parse(R"({"name": "buttons", "StartSelectionManager": {},
        "SkipIntroScript": {}, "SkillGameSetupScript": {}, "SkillGameStartScript": {"GameManager": "/"}, "unlockInstrumentScreenAnimation": {},
        "StartupScript": {"gameManagerTemplate": "templates/GameManager.json", "userManagerTemplate": "templates/UserManager.json"}})"),
                                   "buttons"));
    child.wait(0.1);
    // The world already has its managers, and StartupScript brings templates for both; it must
    // leave the user manager at one.
    CHECK(world().findAllByTag("UserManager").size() == 1);
    // All the scripts sit on one object, so each operation is sent there by name. The short wait
    // afterwards leaves no time for a loading scene.
    for (const char* operation : {"StartSkillGame", "moveToNextLevel", "startKelvaro"})
        buttons.send(operation);
    child.wait(0.1);
    CHECK(child.scene() == "Intro");
}
