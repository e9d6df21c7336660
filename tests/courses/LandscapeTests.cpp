/*
 * Tries out the landscapes of the reading courses in a scrolling view, with a finger, a voice and
 * a camera. LandscapeStage loads one landscape by its course id and turns presses, moves and
 * releases into input, with a frame after each. The tests then look at what is spoken, how far the
 * view has scrolled and how much memory the pictures take.
 */
#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/ScrollView.h"
#include "tests/Stage.h"
#include "tests/courses/ReadingCourses.h"

using namespace engine;

namespace {

// The ids are copied as strings, so they can be used after the stage made here is gone.
std::vector<std::string> courses() {
    Stage stage;
    std::vector<std::string> ids;
    for (const auto* course : readingCourses()) ids.push_back(course->iD());
    return ids;
}

/// A course's landscape alone in a view that scrolls, and a finger on it.
struct LandscapeStage : Stage {
    LandscapeStage(const std::string& course, int width, int height)
        : Stage(R"([{"name": "Camera", "Camera": {}}, {"name": "voice", "AudioSource": {}, "Narrator": {}},
                    {"name": "Canvas", "Canvas": {}, "children": [
                     {"name": "view", "Box": {"size": [1920, 1080]},
                      "ScrollView": {"content": "Landscape", "isHorizontal": true, "isVertical": false},
                      "children": [{"template": "templates/landscapes/)" +
                    course + R"(.json"}]}]}])",
                width, height) {}

    /// Presses on its middle, goes that far and lets go.
    void touch(const SceneObject& thing, Vec2 way = Vec2(0)) {
        // The start is measured on the screen at the moment of the touch, so the thing must have
        // been scrolled into view before. Without a way the finger stays in place, which makes it
        // a tap; otherwise it goes half the way and then all of it, in separate frames, as a real
        // drag does.
        const Vec2 start = the<Camera>().toScreen(thing.get<Box>()->worldBounds().center);
        feed(PointerPressed{0, start, true});
        for (float share : {0.5f, 1.f}) feed(PointerMoved{0, start + way * share});
        feed(PointerReleased{0, start + way});
    }

    /// All that are heard at this moment.
    std::vector<std::string> spokenWords() {
        std::vector<std::string> words;
        for (const AudioSource* voice : engine.world.findAll<AudioSource>())
            if (voice->isPlaying()) words.push_back(voice->clip->name());
        return words;
    }

    template <class Happening>
    void feed(const Happening& happening) {
        // A frame after every event lets the scene react to it before the next one arrives.
        engine.input.feed(happening);
        frames(1);
    }
};

}  // namespace

TEST_CASE(
    "everybody who lives on a map can be reached, and answers a tap with a hop and a word, one at a time") {
    for (const std::string& course : courses()) {
        LandscapeStage stage(course, 640, 360);
        stage.seconds(6);  // the train has left its tunnel
        const auto inhabitants = stage.engine.world.findAll<Button>();
        // Without this a map whose inhabitants failed to load would pass, as the loop would have
        // nothing to check.
        CHECK(inhabitants.size() >= 10);
        for (Button* inhabitant : inhabitants) {
            SceneObject& object = inhabitant->object();
            INFO(course, ": ", object.name);
            // The view jumps there, and the half second lets things settle before the place is
            // measured for the touch.
            stage.the<ScrollView>().reveal(*object.get<Box>(), /*atOnce=*/true);
            stage.seconds(0.5);
            stage.touch(object);
            // Digits at the end only tell namesakes apart, so a "horse2" would have to say
            // "horse". The list must hold exactly this one word: if the inhabitant before were
            // still talking, there would be two.
            CHECK(stage.spokenWords() ==
                  std::vector{object.name.substr(0, object.name.find_last_not_of("0123456789") + 1)});
            CHECK(object.child("figure")->get<Animator>()->current() == "hop");
        }
    }
}

TEST_CASE("a drag that begins on an inhabitant scrolls the map, and the inhabitant keeps quiet") {
    LandscapeStage stage("Animals", 640, 360);
    auto& view = stage.the<ScrollView>();
    view.setHorizontalPosition(0);
    stage.frames(2);
    // Dragging 200 to the left moves the view to the right, away from the 0 it was set to.
    stage.touch(stage.object("horse"), {-200, 0});
    CHECK(view.horizontalPosition() > 0.1f);
    CHECK(stage.spokenWords().empty());
}

TEST_CASE("the pictures of a whole map take less than 30 MB on a screen of 1920 by 1080") {
    for (const std::string& course : courses()) {
        LandscapeStage stage(course, 1920, 1080);
        // Drawing both ends of the map makes the pictures along it load before their bytes are
        // added up. Megabytes are counted as millions of bytes.
        for (float position : {0.f, 1.f}) {
            stage.the<ScrollView>().setHorizontalPosition(position);
            stage.frames(2);
            stage.engine.draw();
        }
        const double megabytes = double(stage.engine.graphics.pictures.bytes()) / 1e6;
        INFO(course);
        CHECK(megabytes > 15);  // else the land itself wasn't drawn
        CHECK(megabytes < 30);
    }
}
