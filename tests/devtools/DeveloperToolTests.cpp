/*
 * Plays a developer at work in the running app: it taps, presses and waits through a Visit, then
 * reads the engine's state to see what the tools did. Each test builds its own Visit first, since
 * the lookups need a world with the app in it. Waits stand between an action and its check because
 * effects show as the app runs on. In the first test the steps build on one another, so a changed
 * page or sign-in alters what later taps can find.
 */
#include <doctest/doctest.h>

#include <cstdlib>

#include "app/GameManagerScript.h"
#include "courses/map/LevelLocationScript.h"
#include "devtools/DebugOptions.h"
#include "devtools/FPSDisplay.h"
#include "engine/ui/Image.h"
#include "spare/ScreenShooter.h"
#include "tests/parents/Visit.h"

using namespace Kelvaro;

namespace {
DebugUtils::DebugOptions& debugOptions() { return *engine::world().find<DebugUtils::DebugOptions>(); }
using Names = std::vector<std::string>;
}  // namespace

TEST_CASE("a developer reaches the options through the gate, and they act on the app") {
    Visit visit;
    Visit::user().SaveUserData([](UData& account) { account.userIsDebugger = true; }, {"userIsDebugger"},
                               false);
    const auto tap = [&](const std::string& name) {
        visit.tap(name);
        visit.wait(0.2);
    };
    const engine::DebugConsole& console = debugOptions().console();
    tap("profileButton");
    visit.wait(1);
    tap("debugTab");
    visit.wait(1);
    CHECK(console.pinned().empty());
    visit.passGate();
    visit.wait(1.5);
    CHECK(console.pinned().size() == 8);
    visit.missing("RemoveFiles");

    // Two taps end at full volume, not at the 0 set here: the way back from mute does not bring
    // back an earlier volume.
    engine::audio().setVolume(0);
    tap("Mute");
    tap("Mute");
    CHECK(engine::audio().volume() == 1);

    // Custom goes on from the rate chosen before it, so 30 and one +5 make 35. Unlimited then
    // takes the +5 button away again.
    tap("FPS_30");
    tap("Custom");
    tap("+5");
    CHECK(engine::device().targetFrameRate == 35);
    tap("Unlimited");
    CHECK(engine::device().targetFrameRate == 1000);
    visit.missing("+5");
    tap("ShowFPS");
    CHECK(engine::world().findByName("fps"));
    tap("ShowFPS");
    CHECK_FALSE(engine::world().findByName("fps"));

    tap("DebugConsole/Open");
    CHECK(GameManagerScript::_openMode);
    tap("DebugConsole/Open");
    tap("Profiler");
    tap("DebugConsole/Log");
    CHECK(Visit::shows("DockedLog"));

    // Changing to the User page also takes down the log docked a moment ago, and puts RemoveFiles
    // within reach.
    tap("DebugConsole/User");
    CHECK(console.pinned() == Names{"Default", "User"});
    CHECK_FALSE(engine::world().findByName("DockedLog"));
    visit.see("playerId [none]");
    tap("Login Orvel24");
    CHECK_FALSE(Visit::user().IsUserSignedIn());
    // Someone must be signed in here, or the signed-out check after RemoveFiles would hold without
    // its doing anything.
    visit.signUp();
    tap("RemoveFiles");
    CHECK_FALSE(Visit::user().IsUserSignedIn());
    visit.wait(3);
    tap("DebugConsole/X");
    CHECK_FALSE(engine::world().findByName("DebugConsole"));
}

TEST_CASE("the frame rate shows in debug mode, cut to what the labels hold") {
    // Fractions are cut off, not rounded (59.7 gives 59), and what lies outside the range is held
    // at 199 or 00.
    CHECK(Util::FPSDisplay::labelFor(250) == "199");
    CHECK(Util::FPSDisplay::labelFor(59.7f) == "59");
    CHECK(Util::FPSDisplay::labelFor(-1) == "00");

    Visit visit;
    GameManagerScript::instance->enableKelvaroDebugMode();
    visit.wait(1.2);
    CHECK(std::abs(std::stoi(Visit::object("fps").get<engine::Label>()->text) - 20) <= 1);
    GameManagerScript::instance->disableKelvaroDebugMode();
    visit.wait(0.2);
    CHECK_FALSE(engine::world().findByName("fps"));
}

TEST_CASE("each screen of a device is shot in each language") {
    Visit visit;
    engine::graphics().resize(64, 48);
    visit.add(R"({ "name": "stage", "position": [500, 0],
      "ScreenShooter": { "cam": "shotCamera", "currentDeviceGO": "tablet", "devices": ["tablet"] }, "children": [
        { "name": "shotCamera", "Camera": { "textureSize": [8, 8] } },
        { "name": "tablet", "children": [
          { "name": "first", "SpriteRenderer": { "picture": "pictures/ui/star.svg" } },
          { "name": "iPad", "SpriteRenderer": { "picture": "pictures/ui/star.svg" } } ] } ] })");
    visit.press("space");
    visit.wait(4);
    CHECK_FALSE(engine::world().find<ScreenShooter>()->isTakingScreenshot);
    // The list is compared whole, so one picture too many fails as well. The child named iPad
    // gives two files, the other one.
    CHECK(engine::files().list("../Screenshots/shots1/uk", ".png") ==
          Names{"first.png", "iPad.png", "iPad_ipadPro129.png"});
    CHECK(engine::files().exists("../ScreenshotsTmp/shots1/first_Brazil.png"));
}

TEST_CASE("a tilted object stops at its limit, inverted levels turn back, a drawing gets other colours") {
    Visit visit;
    visit.add(R"({ "name": "trial", "position": [0, 0, 4], "DualDisplay": {},
      "TiltObject": { "xAccelerationInputOverride": 0.25, "yAccelerationInputOverride": -0.5 },
      "ToggleInvertLevels": { "levelLocations": "nodes" },
      "children": [ { "name": "nodes", "children": [ { "name": "trialNode", "LevelLocationScript": {} } ] } ] })");
    visit.wait(0.5);
    engine::SceneObject& trial = Visit::object("trial");
    // The way moved is not in proportion to the input: 0.25 gives 2 while -0.5 gives only -1. The
    // depth of 4 stays.
    CHECK(trial.transform.localPosition() == engine::Vec3(2, -1, 4));

    KelvaroLevelSO level;
    Visit::object("trialNode").get<LevelLocationScript>()->kelvaroLevel = &level;
    trial.send("invert", true);
    CHECK(level.levelType == SharedUtil::LevelTypeEnum::typeInstrumentFind);
    trial.send("invert", false);
    CHECK(level.levelType == SharedUtil::LevelTypeEnum::typeInstrument);

    visit.add(R"({ "name": "painted", "Box": {}, "Image": { "picture": "pictures/ui/star.svg" },
      "SVGColorModifier1": {} })");
    const auto middleOf = [](const engine::Picture& picture) { return picture.pixels(16, 16).colorAt(8, 8); };
    const engine::Color painted = middleOf(*Visit::object("painted").get<engine::Image>()->picture);
    // The middle must be painted at all; a see-through pixel would differ from the file's colour
    // too and prove nothing.
    CHECK(painted.a == 1);
    CHECK(painted != middleOf(*engine::Picture::load("pictures/ui/star.svg")));
}
