/*
 * Tries small scene behaviours, each on a Stage that is built from a scene in JSON, by letting
 * frames pass and then looking at what has become of the objects. Messages are sent by name where
 * a button or an animation might send them. Many checks lie shortly before and shortly after a
 * change, and the waits within a test add up, so a wait that is altered shifts all later checks of
 * that test.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "app/road/LoadingBackground.h"
#include "app/ui/KelvaroLoadingSpinner.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Pattern.h"
#include "engine/core/Time.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/text/TextElement.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "spare/AudioFadeScript.h"
#include "spare/CircleBeat.h"
#include "spare/ScalingScript.h"
#include "spare/ShowOnPhoneOrPad.h"
#include "tests/Stage.h"

using namespace Kelvaro;
using engine::SceneObject;
using engine::Vec3;

TEST_CASE("a spinner turns and gives up, but not because the app was away") {
    Stage stage(
        R"([{"name": "spinner", "KelvaroLoadingSpinner": {"spinRectComponent": "./wheel", "timoutTimer": 2},
                     "children": [{"name": "wheel"}]}])");
    auto& spinner = stage.the<KelvaroLoadingSpinner>();
    stage.seconds(0.5);
    // Half a second has to bring about -100 degrees. The epsilon is relative, so roughly 5 degrees
    // either way are allowed.
    CHECK(stage.object("wheel").transform.localAngle() == doctest::Approx(-100).epsilon(0.05));
    // The app loses the focus, and then one step of 30 seconds stands for the time away. If that
    // counted, the timeout of 2 seconds would be over at once.
    stage.engine.world.tell([](engine::Component& component) { component.onAppFocus(false); });
    stage.engine.step(30);
    CHECK(spinner.object().isActive());
    // Only 0.5 and 1.3 seconds count so far, 1.8 of the 2, so the spinner still shows. The next
    // 0.3 take it past the limit.
    stage.seconds(1.3);
    CHECK(spinner.object().isActive());
    stage.seconds(0.3);
    CHECK_FALSE(spinner.object().isActive());
}

TEST_CASE("a character shrinks on narrow screens, towards the middle where that is wanted") {
    // Widths with the scale expected at a height of 1000. What matters is the shape of the screen:
    // 0.55 and 0.65 are narrow, while 0.7 and 1.5 leave the full size.
    const std::pair<int, float> cases[] = {{550, 0.85f}, {650, 0.9f}, {700, 1}, {1500, 1}};
    for (auto [width, shrink] : cases) {
        INFO(width);
        Stage stage(R"([{"name": "camera", "Camera": {}},
                        {"name": "scene", "position": [2, 3], "ScalingScript": {"scaleTowardsMiddleX": true}}])",
                    width, 1000);
        stage.frames(3);
        const auto& transform = stage.the<ScalingScript>().transform();
        CHECK(transform.localScale().x == doctest::Approx(shrink));
        // The shrinking acts twice on x: at a width of 550 the 2 becomes 2 * 0.85 * 0.85 = 1.445.
        // The height stays as the scene has it.
        CHECK(transform.localPosition().x == doctest::Approx(2 * shrink * shrink));
        CHECK(transform.localPosition().y == 3);
    }
}

TEST_CASE("loading pictures suit the screen, also when it turns, and follow one another") {
    Stage stage(R"([{"name": "loader", "LoadSceneManagerScript": {"landscape": "wide", "portrait": "tall"}},
                    {"name": "wide", "active": false, "Canvas": {}, "LoadingBackground": {"backgrounds": ["./a", "./b"]},
                     "children": [{"name": "a", "active": false, "Image": {}}, {"name": "b", "active": false, "Image": {}}]},
                    {"name": "tall", "active": false}])");
    // The stage is 1280 by 720 unless told otherwise, so the landscape object has to be the one
    // that shows.
    const auto shown = [&](const char* name) { return stage.object(name).isActive(); };
    CHECK(shown("wide"));
    CHECK_FALSE(shown("tall"));

    auto& pictures = stage.the<LoadingBackground>();
    const auto current = [&] { return pictures.backgrounds[std::size_t(pictures.showingBackgroundNr)]; };
    // Keeps hold of the picture that shows first, whichever of the two it is, while `current`
    // moves on to its successor.
    const engine::Ref<engine::Graphic> first = current();
    CHECK(shown("a") != shown("b"));
    CHECK(first->color.a > 0.9f);
    stage.seconds(3);
    CHECK(first->color.a > 0.9f);
    // After 6.1 seconds the pictures have changed places: the first is hidden and the next is
    // still almost transparent. Three seconds later that one has faded in.
    stage.seconds(3.1);
    CHECK(shown("a") != shown("b"));
    CHECK_FALSE(first->object().isActive());
    CHECK(current()->color.a < 0.1f);
    stage.seconds(3);
    CHECK(current()->color.a > 0.9f);

    // Turns the running stage upright; one frame must be enough for the two objects to swap.
    stage.engine.graphics.resize(720, 1280);
    stage.frames(1);
    CHECK(shown("tall"));
    CHECK_FALSE(shown("wide"));
}

TEST_CASE("what must stay visible fits into the panel, on its middle") {
    // The camera's size is half the height it sees, so 1080 canvas units cover 10.8 units of the
    // world, and the panel of 400 is 4 wide and high.
    Stage stage(R"([{"name": "camera", "Camera": {"size": 5.4}},
                    {"name": "canvas", "Canvas": {"referenceSize": [1920, 1080]}, "children": [
                        {"name": "panel", "Box": {"position": [200, 100], "size": [400, 400]}}]},
                    {"name": "scene", "position": [3, 3], "scale": 5,
                     "ScalingScript": {"useLandscape": true, "visibleArea": "./area", "characterCanvasPanel": "panel"},
                     "children": [{"name": "area", "position": [1, 1],
                                   "SpriteRenderer": {"picture": "pictures/loading/sea.svg", "pixelsPerUnit": 320}}]}])",
                1920, 1080);
    stage.frames(3);
    const engine::Bounds area = stage.object("area").get<engine::Drawable>()->worldBounds();
    CHECK(area.size().x == doctest::Approx(4));  // the picture is 8 by 5 units and the panel 4 by 4
    const engine::Vec3 middle = stage.object("panel").get<engine::Box>()->worldBounds().center;
    // The area lies off its parent's origin, at 1, 1, so scaling alone wouldn't bring it here: the
    // scene has to be moved as well.
    CHECK(area.center.x == doctest::Approx(middle.x));
    CHECK(area.center.y == doctest::Approx(middle.y));
    // Of 4 / 8 and 4 / 5 the smaller is taken, so that the whole area fits. The 0.5 takes the
    // place of the scene's own 5 and isn't multiplied with it.
    CHECK(stage.object("scene").transform.localScale() == Vec3(0.5f, 0.5f, 1));
}

TEST_CASE("what is fitted to the view fits the taller view of a narrow screen too") {
    Stage stage(
        R"([{"name": "camera", "Camera": {"size": 5, "leastWidth": 12}}, {"name": "scene", "ScalingScript": {}}])",
        600, 1200);
    // A size of 5 gives a height of 10 and, at 600 by 1200, a width of only 5. The least width of
    // 12 raises that, and the height follows to 24.
    CHECK(ScalingScript::OrthographicBounds().size() == engine::Vec3(12, 24, 0));
    const ScalingScript::ScreenData wide{.width = 2000, .height = 1000};
    // At two to one the width is 20 already, more than the least width, so the height remains 10.
    CHECK(wide.GetScreenDataWorldBounds().size() == engine::Vec3(20, 10, 0));
}

TEST_CASE("device and user decide what is shown") {
    const char* scene =
        R"([{"name": "camera", "Camera": {}}, {"name": "onboarding", "OnboardingQuorvanManager": {}},
        {"name": "label", "Label": {}}, {"name": "pad"}, {"name": "phone"}, {"name": "both"}, {"name": "teacher"},
        {"name": "chooser", "ShowOnPhoneOrPad": {"showOnPad": "pad", "showOnPhone": "phone", "goToPosition": "both",
            "padPosition": [1, 2], "showForFamily": ["both"], "showForStudent": ["both"], "showForTeacher": ["teacher"],
            "textToChange": "label", "familyText": "Parents", "teacherText": "Teachers", "teacherTextKey": "teachers"}}])";
    Stage stage(scene, 1500, 1000);
    const auto shown = [&](const char* name) { return stage.object(name).isActive(); };
    // 1500 by 1000 has the shape of a pad; the 1600 by 1000 further down counts as a phone.
    CHECK(shown("pad"));
    CHECK_FALSE(shown("phone"));
    // Nobody has set a user type yet, and what is meant for families and students shows.
    CHECK(shown("both"));
    CHECK_FALSE(shown("teacher"));
    CHECK(stage.object("both").transform.localPosition() == Vec3(1, 2, 0));

    auto& manager = stage.the<OnboardingQuorvanManager>();
    // Set behind the chooser's back, which gets 0.3 seconds to notice it and to change both the
    // objects and the label.
    manager.kelvaroUserType = OnboardingQuorvanManager::KelvaroUserType::teacher;
    stage.seconds(0.3);
    CHECK(shown("teacher"));
    CHECK_FALSE(shown("both"));
    CHECK(stage.object("label").get<engine::TextElement>()->text == "Teachers");
    manager.kelvaroUserType = OnboardingQuorvanManager::KelvaroUserType::student;
    stage.engine.graphics.resize(1600, 1000);
    stage.seconds(0.3);
    CHECK(shown("both"));
    CHECK(shown("phone"));
}

TEST_CASE("objects that belong to one shape of screen go, at once or when they start") {
    const char* scene = R"([{"name": "camera", "Camera": {}},
        {"name": "a", "DisableObjectCheck": {"disableAtState": "awake", "disableOnDevice": "iPhone"}},
        {"name": "b", "DisableObjectCheck": {"disableAtState": "start", "disableOnDevice": "iPad"}},
        {"name": "c", "DisableObjectCheck": {"disableAtState": "none", "disableOnDevice": "iPad"}}])";
    for (const bool isWide : {false, true}) {
        // A ratio of 1.78 passes for an iPhone and 1.33 for an iPad, so "a" goes on the wide
        // screen and "b" on the other.
        Stage stage(scene, isWide ? 1780 : 1330, 1000);
        CHECK(stage.object("a").isActive() == isWide);
        CHECK(stage.object("b").isActive() == !isWide);
        // Its device matches on the narrow screen, but with the state "none" it must stay even
        // there.
        CHECK(stage.object("c").isActive());
    }
}

TEST_CASE("a sound comes and goes without its silent ends, again and again") {
    Stage stage(R"([{"name": "tune", "active": false, "AudioSource": {}, "AudioFadeScript": {}}])");
    auto& source = stage.the<engine::AudioSource>();
    std::vector<float> samples(44100 * 5, -0.5f);  // only what swings upwards counts
    // Leaves a tenth of a second, 4410 samples, at either end at -0.5. Trimming has to take these
    // for silence although they are as far from zero as the rest.
    std::fill(samples.begin() + 4410, samples.end() - 4410, 0.5f);
    source.clip = std::make_shared<engine::AudioClip>("tone", 1, 44100, samples);
    source.object().show();
    stage.frames(2);
    // That is the distance from the first loud sample, 4410, to the last, 216089: 211679 samples
    // or 4.8 seconds.
    CHECK(source.clip->sampleCount() == 44100 * 5 - 2 * 4410 - 1);
    stage.seconds(1.2);
    CHECK(source.volume == doctest::Approx(0.5).epsilon(0.05));
    stage.seconds(1.4);
    CHECK(source.volume == 1);
    // About 4.5 of the 4.8 seconds have been played, so the sound is fading out by now.
    stage.seconds(1.9);
    CHECK(source.volume < 0.5f);
    // This passes the end at 4.8 seconds. The clip must have begun anew and be some 1.7 seconds
    // into its second round, with the volume rising again.
    stage.seconds(2);
    CHECK(source.isPlaying());
    CHECK(source.time() < 2);
    CHECK(source.volume > 0.5f);

    auto& fade = stage.the<AudioFadeScript>();
    fade.FadeOut(1);
    stage.seconds(0.5);
    // Comes in the middle of a fade-out of one second and has to call it off, or the volume would
    // go on falling to nothing.
    fade.playAgain();
    CHECK_FALSE(fade.fadingOut);
    stage.seconds(0.5);
    CHECK(source.volume == doctest::Approx(0.4).epsilon(0.1));

    const auto quiet = std::make_shared<engine::AudioClip>("quiet", 1, 44100, std::vector<float>(100, 0.01f));
    // No sample reaches the threshold of 0.05, so nothing would be left after trimming. The very
    // same clip has to come back, not an empty one.
    CHECK(AudioFadeScript::trimSilence(quiet, 0.05f) == quiet);
}

TEST_CASE("small behaviours: rocking, pulsing, one after the other, leaving") {
    Stage stage(R"([{"name": "rocker", "RotateScript2": {"rotateZ": true}},
                    {"name": "ring", "scale": 3, "ScaleScript": {"endScale": 2, "scaleX": true, "delayTime": 0.5}},
                    {"name": "steps", "HideAndUnhideNextGO": {"gos": ["./a", "./b"]},
                     "children": [{"name": "a"}, {"name": "b", "active": false}]},
                    {"name": "window", "children": [{"name": "close", "HideSelf": {}, "DestroyOnAnimationEnd": {}}]},
                    {"name": "others", "AndroidShowUI": {"objectToShowInsteadOnAndroid": "android"}},
                    {"name": "android", "active": false}, {"name": "version", "Label": {}, "GetVersionNr": {}}])");
    // The swap has to be done within the one frame that opening the stage runs.
    CHECK(stage.object("android").isActive());
    CHECK_FALSE(stage.object("others").isActive());
    const std::string version = stage.object("version").get<engine::TextElement>()->text;
    // The version differs from build to build, so only its form is checked.
    CHECK_MESSAGE(engine::Pattern(R"(^v\. [\d.]+ \(\d\d\.\d\d\.\d{4}\)$)").isFoundIn(version), version);

    float least = 0, most = 0;
    for (int i = 0; i < 120; ++i) {
        stage.frames(1);
        least = std::min(least, stage.object("rocker").transform.localAngle());
        most = std::max(most, stage.object("rocker").transform.localAngle());
        // Opening the stage ran a frame and `i` starts at 0, so this is the 30th frame, 0.5
        // seconds in, when the delay is just ending. Three frames later the ring must be almost at
        // its end scale of 2.
        if (i == 28) CHECK(stage.object("ring").transform.localScale() == Vec3(3, 3, 1));
        if (i == 31) CHECK(stage.object("ring").transform.localScale().x < 2.1f);
    }
    // Two seconds are enough for the rocker to reach both of its extremes, 9.2 degrees to either
    // side.
    CHECK(most == doctest::Approx(9.2).epsilon(0.05));
    CHECK(least == doctest::Approx(-9.2).epsilon(0.05));

    const auto next = [&] { stage.object("steps").send("showNextGO"); };
    next();
    CHECK_FALSE(stage.object("a").isActive());
    CHECK(stage.object("b").isActive());
    // "b" was the last in the list, so this goes round to "a" again.
    next();
    CHECK(stage.object("a").isActive());

    stage.object("close").send("hideUnhidParent");
    CHECK_FALSE(stage.object("window").isActive());
    stage.object("close").send("DestroySelf");
    stage.frames(1);
    // The search includes inactive objects, so finding nothing means that the object is gone and
    // not merely hidden with its window.
    CHECK(stage.engine.world.findByName("close", true) == nullptr);
}

TEST_CASE(
    "small behaviours: what a camera brings along, tutorials, colours that run into each other, a sound") {
    Stage stage(R"([{"name": "camera", "KelvaroCamera": {"cameraRenderObjects": "sky"}, "KelvaroSafeArea": {},
                     "KelvaroDeviceHelperInfo": {}},
                    {"name": "sky", "active": false},
                    {"name": "help", "ActivateTutorial": {"tutorials": ["./first", "./second"]},
                     "children": [{"name": "first", "active": false}, {"name": "second", "active": false}]},
                    {"name": "dawn", "SpriteRenderer": {}, "GradientGenerator": {"gradient":
                     {"stops": [{"place": 0, "color": "#ff0000"}, {"place": 1, "color": "#0000ff"}]}}},
                    {"name": "horn", "AudioSource": {"clip": "sounds/pop.ogg"}, "playAudio": {}}])");
    stage.frames(2);
    CHECK(stage.object("sky").isActive());
    // The sky isn't a child of the camera, so it goes only because the camera's component takes it
    // along.
    stage.object("camera").hide();
    CHECK_FALSE(stage.object("sky").isActive());
    // The scene gives this renderer no picture; the one found here was made from the gradient.
    CHECK(stage.object("dawn").get<engine::SpriteRenderer>()->picture);

    // The number is a place in the list that counts from 0, so 1 shows the second tutorial.
    stage.object("help").send("activateTutorial", 1.0);
    CHECK(stage.object("second").isActive());
    CHECK_FALSE(stage.object("first").isActive());
    stage.object("horn").send("playAudioFile");
    CHECK(stage.object("horn").get<engine::AudioSource>()->isPlaying());
}

TEST_CASE("rings are made of parts that close them, and a pressed button goes down to its shadow") {
    Stage stage(R"([{"name": "camera", "Camera": {}}, {"name": "canvas", "Canvas": {}, "children": [
        {"name": "rings", "CircleBeatManager": {"circle": "part"}}, {"name": "part", "active": false, "CircleBeat": {}},
        {"name": "button", "Box": {"position": [100, 50]}, "Image": {}, "Shadow": {"offset": [4, -8]},
         "shadowButtonPressEffect": {}}]}])");
    stage.frames(2);
    CHECK(stage.engine.world.findAll<CircleBeat>().size() == 31);
    const SceneObject& last = stage.object("CircleBeat_7_3");
    // An eighth of a circle spans 45 degrees. The angle expected below, -45, is the same direction
    // as 7 * 45 = 315, where the eighth part closes the ring.
    CHECK(last.get<engine::Image>()->fillAmount == 0.125f);
    CHECK(last.get<engine::Box>()->size == engine::Vec2(350));
    CHECK(last.transform.localAngle() == doctest::Approx(-45));

    SceneObject& button = stage.object("button");
    button.send("press");
    stage.frames(2);
    // The button moves by half of its shadow's offset: 100 + 4 / 2 and 50 - 8 / 2. The shadow is
    // switched off meanwhile.
    CHECK(button.transform.localPosition() == Vec3(102, 46, 0));
    CHECK_FALSE(button.get<engine::Shadow>()->isEnabled());
    button.send("release");
    stage.frames(2);
    // Letting go must restore the exact place, or the button would wander a little with each
    // press.
    CHECK(button.transform.localPosition() == Vec3(100, 50, 0));
    CHECK(button.get<engine::Shadow>()->isEnabled());
}
