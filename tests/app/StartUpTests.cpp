/*
 * Runs the app without a window against a temporary folder and checks which scene it ends up in,
 * how long that takes and what it logs. A test builds an App, plants a fault or a setting where it
 * needs one, starts the app and then steps frames by hand, so time passes only as far as the test
 * asks. Changes of scene mostly go through the loading scene, which takes up a target, opens it or
 * leads back. What a test sees comes from the engine's active scene, the device, the analytics
 * entries and the gathered log lines.
 */
#include <fstream>

#include <doctest/doctest.h>

#include "app/road/LoadSceneManagerScript.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
#include "app/startup/Start.h"
#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "playerdata/UserManagerScript.h"
#include "shared/AdultNotices.h"
#include "tests/TemporaryFolder.h"

using namespace engine;
using namespace Kelvaro;
using SharedUtil::LevelTypeEnum;
using enum SharedUtil::LevelTypeEnum;

namespace {

/// The app with a few plain scenes of the test's own in place of those that ship.
class App {
public:
    // The folder must be ready before surroundings() fills it, and the engine is built from the
    // result. The log lines up to here are thrown away, so that line() finds only what this app
    // logs from now on.
    App() : engine(surroundings()) { takeLogLines(); }

    // The flag can be set only once the user manager exists, and it is set before the first frame,
    // so that the first-run screens don't come between the start and the start screen. Six frames
    // then pass, which leaves the app still in the loading scene.
    void start() {
        Kelvaro::start();
        userManager().lpdata.isOpeningScreenShown = true;
        userManager().SaveLPData();
        seconds(0.1);
    }
    // The half rounds to the nearest whole frame: 0.1 gives 6.5 and so six steps, and 1 / 60.
    // gives one even if the product falls a hair short of 1. Less than half a frame steps nothing.
    void seconds(double duration) {
        for (int i = 0; i < int(duration * 60 + 0.5); ++i) engine.step(1 / 60.);
    }
    /// Steps until that scene is open and gives the seconds that took; -1 after a minute and a half.
    double secondsUntil(const std::string& scene) {
        // A scene that is already open gives 0, so a check for more than 0 also proves that the
        // scene wasn't there yet. Real time is measured, as that goes on when the game's own time
        // is stopped.
        const double start = Time::realNow;
        while (engine.scenes.activeName() != scene) {
            if (Time::realNow > start + 90) return -1;
            seconds(1 / 60.);
        }
        return Time::realNow - start;
    }
    /// Where in the log a line that begins so stands, or -1.
    int line(const std::string& start) {
        // New lines are added behind those of earlier calls, so positions from separate calls can
        // be compared to tell what came first. The first match counts.
        for (LogLine& taken : takeLogLines()) lines.push_back(std::move(taken.text));
        for (std::size_t i = 0; i < lines.size(); ++i)
            if (lines[i].starts_with(start)) return int(i);
        return -1;
    }
    // Call this before start(), so that the start meets the changed text.
    void changeSettings(const std::string& text) {
        const auto settings = folder.path / "assets/Settings";
        // The settings folder is a link to the one that ships. Removing takes away only the link,
        // and a real copy takes its place; without that the write below would go through the link
        // and change the shipped file.
        std::filesystem::remove(settings);
        std::filesystem::copy(KELVARO_ASSETS "/Settings", settings);
        std::ofstream(settings / "KelvaroCloud.json") << text;
    }
    // Needs start() first, as the instance is dereferenced without a check.
    GameManagerScript& game() { return *GameManagerScript::instance; }

    // Declared before the engine, because members are built in this order and surroundings()
    // writes into the folder. It also goes last, after the engine that works in it.
    TemporaryFolder folder;
    Engine engine;
    std::vector<std::string> lines;

private:
    Surroundings surroundings() {
        const auto assets = folder.path / "assets";
        std::filesystem::create_directories(assets / "scenes");
        // Links spare a copy of the assets. The scenes are left out and get a real folder instead,
        // so that tests can write scenes without touching those that ship.
        for (auto& entry : std::filesystem::directory_iterator(KELVARO_ASSETS))
            if (entry.path().filename() != "scenes")
                std::filesystem::create_symlink(entry.path(), assets / entry.path().filename());
        // MemorySkillGame and Map serve as targets that open. Broken names a class that doesn't
        // exist, and the second screen of Onboarding starts inactive, so that a test can tell when
        // it is shown.
        const std::pair<const char*, const char*> scenes[] = {
            {"LoadingScene", R"({"objects": [{"name": "loader", "LoadSceneManagerScript": {}}]})"},
            {"StartSelectionScreen_Current", R"({"objects": []})"},
            {"Map", R"({"objects": [{"name": "TopGO"}]})"},
            {"MemorySkillGame", R"({"objects": []})"},
            {"Onboarding", R"({"objects": [{"name": "steps", "OnboardingQuorvanManager":
                {"screens": ["first", "LastScreen"]}, "children": [
                {"name": "first", "Box": {}}, {"name": "LastScreen", "Box": {}, "active": false}]}]})"},
            {"Broken", R"({"objects": [{"name": "a", "NoSuchClass": {}}]})"},
        };
        for (auto& [name, text] : scenes)
            std::ofstream(assets / "scenes" / (name + std::string(".json"))) << text;
        // Saved data goes to the temporary folder too, so one test's user doesn't turn up in the
        // next.
        return {.title = "Test", .assetsFolder = assets, .dataFolder = folder.path, .hasWindow = false};
    }
};

}  // namespace

TEST_CASE("the app starts in order and opens the start screen through the loading scene") {
    App app;
    // Two modes tell the two rates apart: the frame target comes out at 120 although 144 is on
    // offer, while the fixed step stays at 1/60.
    app.engine.device.displayModes = {{1920, 1080, 60}, {1920, 1080, 144}};
    app.start();
    CHECK(app.engine.device.targetFrameRate == 120);
    CHECK(Time::fixedDelta == doctest::Approx(1 / 60.));  // as the present mode shows no more
    CHECK(app.engine.scenes.activeName() == "LoadingScene");
    CHECK(app.game().userManagerScript == UserManagerScript::instance);

    // The 0.1 seconds inside start() have already passed and don't count here.
    const double time = app.secondsUntil("StartSelectionScreen_Current");
    CHECK(time >= 0.9);
    CHECK(time <= 1.5);
    // The target is used up once it has been opened; one left standing could send a later visit to
    // the wrong place.
    CHECK(app.game().goToSpecificLevel.empty());
    // The game manager wakes inside InstantiateKelvaro, between its first and last line, and the
    // outside services report ready only after that.
    CHECK(app.line("KelvaroManager.InstantiateKelvaro - Begin") < app.line("GM.Awake - called"));
    CHECK(app.line("GM.Awake - called") < app.line("KelvaroManager.InstantiateKelvaro - End"));
    CHECK(app.line("KelvaroManager.InstantiateKelvaro - End") <
          app.line("GM.AwakeFirebase - firebaseReady = True"));
    CHECK(app.engine.analytics.entries().front().name == "App Open");
    CHECK(app.engine.world.findByTag("GameManager"));
}

TEST_CASE("the loading scene frees the MIDI channels, and starting loads no synthesizer") {
    App app;
    const Object sender;
    // Takes channel 1 before the start. That a later request, with 5 in place of 0, gets 1 again
    // shows that the loading scene let go of it.
    REQUIRE(midi().router.channelOf(sender, 0) == 1);
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    CHECK(midi().router.channelOf(sender, 5) == 1);
    CHECK_FALSE(midi().out.isInitialized());
    CHECK(app.line("GM.WaitForMidiInit") < 0);
}

TEST_CASE("who leaves a big band in the middle doesn't take its instruments along") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    MidiOut& band = midi().out;
    // Twelve programs take a while to load, so the loop below steps on until the output is both
    // initialized and done loading. Only then does leaving have something to put away.
    for (int program = 0; program < 12; ++program) band.prepare(program);
    while (!band.isInitialized() || band.isLoading()) app.seconds(0.1);
    band.noteOn(60, 100, 0);
    app.seconds(0.5);
    band.allSoundOff();
    app.game().loadSpecificLevelThroughLoadingScene("Map", ScreenOrientation::LandscapeLeft);
    app.secondsUntil("Map");
    CHECK_FALSE(band.isInitialized());
}

TEST_CASE("without run settings the app doesn't start") {
    App app;
    // Called directly, as start() brings settings of its own. The missing object below shows that
    // the refusal comes before a game manager is made.
    CHECK_THROWS_WITH(KelvaroManager::InstantiateKelvaro(nullptr),
                      "KelvaroManager.InstantiateKelvaro - Missing RunSettings");
    CHECK_FALSE(app.engine.world.findByTag("GameManager"));
}

TEST_CASE("a slip in the settings is told to adults with its place, and keeps nobody from playing") {
    for (const std::string settings : {"{\n  \"address\": \"https://school.example\"\n  \"mail\": {}\n}",
                                       "{\n  \"mail\": {},\n  \"adress\": \"https://school.example\"\n}",
                                       "{\n  \"address\": \"http://school.example\"\n}"}) {
        App app;
        app.changeSettings(settings);
        app.start();
        CHECK(app.secondsUntil("StartSelectionScreen_Current") < 10);
        const std::string notice = AdultNotices::find()->text();
        CAPTURE(notice);
        CHECK(notice.find("KelvaroCloud.json") != notice.npos);
        CHECK(notice.find(settings.find("http:") == settings.npos ? "line 3" : "https://") != notice.npos);
    }
}

TEST_CASE("where no way leads on or back, the loading screen says why") {
    App app;
    std::ofstream(app.folder.path / "assets/scenes/StartSelectionScreen_Current.json")
        << "{\n  \"objects\" []\n}";
    app.start();
    app.seconds(10);
    CHECK(app.engine.scenes.activeName() == "LoadingScene");
    const SceneObject* const refusal = app.engine.world.activeScene->child("Refusal");
    REQUIRE(refusal);
    CHECK(refusal->child("Dialog/Panel/Text")->get<Label>()->text.find("line 2") != std::string::npos);
}

TEST_CASE("outside services that never answer keep nobody from playing") {
    App app;
    // With -1 no answer comes. The app waits five seconds, gives up and then needs its usual
    // second or so in the loading scene, hence between 5 and 7.
    app.engine.cloud.conditions.answersAfter = -1;
    app.start();
    const double time = app.secondsUntil("StartSelectionScreen_Current");
    CHECK(time > 5);
    CHECK(time < 7);
    CHECK(app.line("GM.WaitForFirebaseReady 5") >= 0);
    CHECK(app.line("GM.StartFirebase - Firebase not ready") >= 0);
}

TEST_CASE("without the outside services the app reports nothing to them, and starts as fast") {
    App app;
    // Unreadable data makes the services fail at once instead of staying silent, so the five
    // seconds of waiting fall away and the limit is that of an ordinary start.
    std::ofstream(app.engine.cloud.localFile) << "These are no data of theirs.";
    app.start();
    CHECK(app.secondsUntil("StartSelectionScreen_Current") < 1.5);
    CHECK(app.line("GM.AwakeFirebase - Could not resolve all Firebase dependencies: Unavailable") >= 0);
    CHECK_FALSE(KelvaroManager::EnableFirebaseAnalyticsModule);
    CHECK_FALSE(KelvaroManager::EnableFirebaseMessagingModule);
}

TEST_CASE("a level type leads to its scene") {
    App app;
    app.start();
    GameManagerScript& game = app.game();
    KelvaroLevelSO level;
    // The left side is the scene expected for a level that names "OwnScene". The first rows have a
    // fixed scene that wins over the level's own; the last row takes the level's, and so does 99,
    // which stands for a type the app doesn't know.
    const std::pair<const char*, std::vector<LevelTypeEnum>> scenes[] = {
        {"SkillGameFlexLS",
         {typeInstrument, typeRhythm, typeMelody, typeRhythmTap, typeInstrumentFind, typeMelodyFind,
          typeRhythmFind, typeInstrumentQuick}},
        {"SkillGamePianoLSPlayAlong", {typePiano}},
        {"SkillGamePianoLS", {typePianoLS}},
        {"MemorySkillGame",
         {typeMatchTwo, typeInstrumentQuickFind, typeMatchTwoRhythm, typeMatchTwoMelody,
          typeEduCardGuessSkillGame, typeMatchTwoSound}},
        {"SkillGameClapLSPlayAlong", {typeClapLS}},
        {"SkillGameKaraokeLSPlayAlong", {typeKaraokeLS}},
        {"OwnScene",
         {typeJam, typeReward, typeLearningCard, typeKeyReward, typeDiplomaCourseFinished,
          wendrel_Instructions, wendrel_SpellingGame, LevelTypeEnum(99)}},
    };
    for (auto& [scene, types] : scenes)
        for (LevelTypeEnum type : types) {
            level.levelType = type;
            level.scene = "OwnScene";
            game.visit(LevelVisit().to(level, 0));
            CHECK(game.sceneOfSelectedLevel() == scene);
            // The same type once more without a scene of its own. typeJam falls back to JamScene1,
            // typeReward gives an empty name, and typePiano keeps its fixed scene.
            level.scene.clear();
            game.visit(LevelVisit().to(level, 0));
            const std::string usual = type == typeJam ? "JamScene1" : scene;
            CHECK(game.sceneOfSelectedLevel() == (usual == "OwnScene" ? "" : usual));
        }
}

TEST_CASE("a target that can't be opened leads back to where the person came from") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    GameManagerScript& game = app.game();
    const auto landscape = ScreenOrientation::LandscapeLeft, portrait = ScreenOrientation::Portrait;
    // The map is opened upright, while the two direct loads below ask for landscape, so the way
    // back has to restore the orientation as well as the scene.
    game.loadSpecificLevelThroughLoadingScene("Map", portrait);
    REQUIRE(app.secondsUntil("Map") > 0);
    app.seconds(1);
    CHECK(app.engine.device.orientation() == portrait);

    // doctest runs the whole test again for each subcase, so each failure meets a fresh app that
    // stands on the map.
    SUBCASE("a level without a scene") {
        game.visit({.selectedSkillGametype = wendrel_SpellingGame});
        game.goToSelectedLevel();
    }
    SUBCASE("a level whose scene is missing") {
        // A jam without a scene of its own means JamScene1, which isn't among the scenes of this
        // App.
        game.visit({.selectedSkillGametype = typeJam});
        game.goToSelectedLevel();
    }
    SUBCASE("a broken scene") { game.loadSpecificLevelThroughLoadingScene("Broken", landscape); }
    SUBCASE("no such scene") { game.loadSpecificLevelThroughLoadingScene("Nowhere", landscape); }
    // A few frames are enough to reach the loading scene, and the failure is dealt with from
    // there. The wait for the map must then give more than 0.
    app.seconds(0.1);
    CHECK(app.engine.scenes.activeName() == "LoadingScene");
    CHECK(app.secondsUntil("Map") > 0);
    app.seconds(1);
    CHECK(app.engine.device.orientation() == portrait);
    CHECK(app.line("GM.goToSelectedLevel - Can't open") >= 0);

    // The road is open as before.
    game.visit({.selectedSkillGametype = typeMatchTwoSound});
    game.goToSelectedLevel();
    CHECK(app.secondsUntil("MemorySkillGame") > 0);
    CHECK(app.engine.analytics.entries().back().name == "Starting Skill Level");
}

TEST_CASE("who takes another road on the way to a scene never sees that one") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    GameManagerScript& game = app.game();
    game.loadSpecificLevelThroughLoadingScene("Map", ScreenOrientation::LandscapeLeft);
    while (!game.goToSpecificLevel.empty()) app.seconds(1 / 60.);  // the map is on its way now
    // Half a second is less than the loading scene takes, so the second request comes while the
    // map is still being opened.
    app.seconds(0.5);
    game.loadSpecificLevelThroughLoadingScene("MemorySkillGame", ScreenOrientation::LandscapeLeft);
    CHECK(app.secondsUntil("MemorySkillGame") > 0);
    // Gives a late map the time to push itself in, which the scene name and the log would both
    // show.
    app.seconds(2);
    CHECK(app.engine.scenes.activeName() == "MemorySkillGame");
    CHECK(app.line("GM.ChangedActiveScene: LoadingScene -> Map") < 0);
}

TEST_CASE("a level that is chosen is what opens, whatever was to come before") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    GameManagerScript& game = app.game();
    // A target left over from a trip that never began. goToSelectedLevel() has to replace it with
    // the scene of the chosen level.
    game.goToSpecificLevel = "Map";  // and then nobody went
    game.visit({.selectedSkillGametype = typeMatchTwoSound});
    game.goToSelectedLevel();
    CHECK(app.secondsUntil("MemorySkillGame") > 0);

    game.loadSpecificLevelThroughLoadingScene("Map", ScreenOrientation::LandscapeLeft);
    // The reverse case: visit() alone only notes the choice and must not turn aside a trip that
    // has begun.
    game.visit({.selectedSkillGametype = typeMatchTwoSound});  // by the hand that was still on the map
    CHECK(app.secondsUntil("Map") > 0);
}

TEST_CASE("a login link keeps the loading scene until the sign-in moves on") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    LoadSceneManagerScript::processingBranchLoginLink = true;
    // Without the flag the loading scene would move on within seconds; ten seconds show that it
    // holds. A direct request for a scene still gets through.
    app.game().goToSelectedLevel();
    app.seconds(10);
    CHECK(app.engine.scenes.activeName() == "LoadingScene");
    app.game().loadSpecificLevelThroughLoadingScene("Map", ScreenOrientation::LandscapeLeft);
    CHECK(app.secondsUntil("Map") > 0);

    // Pausing hides the map's only object from the search by name, and resuming brings it back.
    app.game().pauseMainScene();
    CHECK_FALSE(app.engine.world.findByName("TopGO"));
    app.game().resumeMainScrene();
    CHECK(app.engine.world.findByName("TopGO"));
}

TEST_CASE("this device remembers that the first-run screens were seen") {
    App app;
    // App::start() would set the very flag that is tested, so the app is started directly here.
    Kelvaro::start();
    app.seconds(0.1);
    CHECK_FALSE(UserManagerScript::instance->OpeningScreenShown());
    app.game().MarkOpeningScreenShown();
    CHECK(UserManagerScript::instance->udata().openingScreenShown);
    // A fresh object that loads from the device proves that the flag was saved and doesn't just
    // live in the running user manager.
    LPData remembered;
    remembered.LoadLocalData();
    CHECK(remembered.isOpeningScreenShown);
}

TEST_CASE("the first-run screens come before the start screen, unless that is forced") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    UserManagerScript& user = *UserManagerScript::instance;
    // Loads straight through the engine, past the loading scene, so that the first-run screens are
    // there to be handed to the user manager.
    app.engine.scenes.load("Onboarding");
    app.secondsUntil("Onboarding");
    user.SetOnboardingManager(app.engine.world.findByName("steps"));
    user.goToMainMenu();
    app.seconds(3);
    // LastScreen starts inactive, so finding it means that goToMainMenu() led on to it instead of
    // to the start screen.
    CHECK(app.engine.world.findByName("LastScreen"));

    user.force_showStartScene = true;
    user.call_ShowStartScene();
    // One frame, so the forced way goes straight there and skips the second in the loading scene.
    CHECK(app.secondsUntil("StartSelectionScreen_Current") == doctest::Approx(1 / 60.));
}

TEST_CASE("a key that was just won is seen for two and a half seconds") {
    App app;
    app.start();
    app.secondsUntil("StartSelectionScreen_Current");
    app.game().loadingKey = Picture::load("pictures/ui/key.svg");
    app.game().loadSpecificLevelThroughLoadingScene("Map", ScreenOrientation::LandscapeLeft);
    const double time = app.secondsUntil("Map");
    // The usual second of loading plus two and a half for the key makes about 3.5. The key is
    // cleared afterwards, so the next trip is short again.
    CHECK(time > 3.3);
    CHECK(time < 3.8);
    CHECK_FALSE(app.game().loadingKey);
}

TEST_CASE("the picture turns to an allowed way up") {
    using Held = PhysicalOrientation;
    using enum ScreenOrientation;
    struct Case {
        const char* name;
        Held held;
        bool isForced;
        std::array<bool, 4> allowed;  // portrait, upside down, left and right landscape
        ScreenOrientation before, after;
    };
    // When forced while lying flat, left landscape comes first and right landscape next, even
    // where portrait is allowed and already in use: {1, 1, 0, 1} turns from Portrait to
    // LandscapeRight. Unforced, a flat device keeps what it has, and with nothing allowed the
    // picture stays as it is.
    const Case cases[] = {
        {"as it is held", Held::LandscapeRight, false, {0, 0, 1, 1}, LandscapeLeft, LandscapeRight},
        {"held in a way that isn't allowed",
         Held::Portrait,
         false,
         {0, 0, 1, 1},
         LandscapeRight,
         LandscapeLeft},
        {"flat", Held::FaceUp, false, {0, 0, 1, 1}, LandscapeRight, LandscapeRight},
        {"flat, but it must turn", Held::FaceUp, true, {0, 0, 1, 1}, Portrait, LandscapeLeft},
        {"the next best", Held::FaceDown, true, {1, 1, 0, 1}, Portrait, LandscapeRight},
        {"no way up is allowed", Held::Portrait, true, {0, 0, 0, 0}, LandscapeLeft, LandscapeLeft},
    };
    for (const Case& c : cases) {
        INFO(c.name);
        App app;
        // Only this part is set up, as the app itself isn't started here.
        Util::DeviceOrientationManager::Init();
        app.engine.device.setOrientation(c.before);
        app.engine.device.physicalOrientation = c.held;
        app.engine.device.allowRotations(c.allowed[0], c.allowed[1], c.allowed[2], c.allowed[3]);
        Util::DeviceOrientationManager::ForceOrientation(AutoRotation, c.isForced);
        app.seconds(0.1);
        CHECK(app.engine.device.orientation() == c.after);
        // The picture's size has to turn along with the orientation:
        const Vec2 size = app.engine.graphics.screenSize();
        CHECK((size.y > size.x) == isPortrait(c.after));
    }
}

TEST_CASE("a course counts three stars for each level that has any") {
    App app;
    app.start();
    // The course keeps pointers to these levels, so they are declared first and outlive it.
    KelvaroLevelSO levels[4];
    const LevelTypeEnum types[] = {typeInstrument, typeJam, typeKeyReward, typeKaraokeLS};
    KelvaroCourseSO course;
    for (int i = 0; i < 4; ++i) {
        levels[i].levelType = types[i];
        course.levels.push_back(&levels[i]);
    }
    // Two of the four types have stars, which makes 2 × 3 = 6. With the same levels on all days
    // they count three times over, which makes 18.
    CHECK(app.game().getTotalStarsForCourse(course) == 6);
    course.sameLevelsAllDays = true;
    CHECK(app.game().getTotalStarsForCourse(course) == 18);
    CHECK(app.game().getUserStarsForCourse(course) == 0);
}
