/*
 * Checks the start screen: which pages and highlights each button brings up, what is remembered
 * when it is opened again, and how sound, scenery, taps and notices for adults behave on it. The
 * page cases build the screen from a test file with all its sections and compare the names of the
 * visible pages as one text. The remaining cases open real scenes and let time pass between taps,
 * since what they test depends on delays. Restarts separate what is kept for one run from what is
 * stored with the player.
 */
#include "app/road/Ask.h"
#include "app/startscreen/ScreenManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Graphic.h"
#include "shared/AdultNotices.h"
#include "tests/DiskTrouble.h"
#include "tests/Stage.h"
#include "tests/app/Shell.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// A start screen with all five sections.
class FullScreen : public Shell {
public:
    FullScreen() { reopen(); }

    // Replaces the screen within the same run, as when the player comes back to it. The old one is
    // destroyed first, or lookups by name could find its objects instead of the new ones.
    void reopen() {
        if (screen) world().destroy(screen->object());
        screen = add(testFile("app/AllSections.json")).get<ScreenManager>();
    }
    /// The names of the pages that are shown.
    std::string pages() {
        std::string names;
        // Returning false for an inactive page keeps the walk out of it, so a page that is
        // switched on inside a hidden one isn't listed. Names come in tree order, parted by
        // spaces, which gives texts like "games regularProfile".
        object("pages").walk([&](SceneObject& page) {
            if (page.isActive() && page.name != "pages") names += (names.empty() ? "" : " ") + page.name;
            return page.isActive();
        });
        return names;
    }
    Color colorOf(const std::string& name) { return object(name).get<Graphic>()->color; }

    // Empty until the first reopen, which therefore has nothing to destroy.
    Ref<ScreenManager> screen;
};

}  // namespace

TEST_CASE_FIXTURE(FullScreen, "the start screen shows one section, and opens on it again") {
    CHECK(pages() == "courses");
    // The courses are shown at first, so their button comes last, when another section is open and
    // it has something to change.
    const std::pair<const char*, std::string> cases[]{{"showGames", "games"},
                                                      {"showTheory", "theory"},
                                                      {"showPractice", "practice"},
                                                      {"showCourses", "courses"}};
    for (const auto& [button, section] : cases) {
        screen->object().send(button);
        CHECK(pages() == section);
        reopen();
        CHECK(pages() == section);
    }

    screen->showGames();
    CHECK(reported("App Screen Open").back() == Json{{"Screen Type", "MainMenu"}, {"Screen Name", "Games"}});
    CHECK(shows("createHighlight"));
    CHECK_FALSE(shows("learnHighlight"));
    CHECK(colorOf("gamesBacking") == screen->menuSelectedColor);
    CHECK(colorOf("coursesBacking") == screen->menuNotSelectedColor);
    CHECK(object("marker").transform.position() == Vec3(7, -2, 0));
}

TEST_CASE_FIXTURE(FullScreen, "the profile is that of the kind of account, and isn't opened on again") {
    screen->showGames();
    screen->showProfile();
    // The profile lies over the section that was open, so both are listed. After reopening, just
    // the section is back.
    CHECK(pages() == "games regularProfile");
    CHECK(shows("regularButton"));
    reopen();
    CHECK(pages() == "games");

    enterFamily();
    reopen();
    // Without the overlay the profile takes the section's place, so it is listed alone. For a
    // family, the shop's button leads to this page too.
    screen->profileAsOverlay = false;
    screen->showShop();
    CHECK(pages() == "multiProfile");
    CHECK(shows("teacherButton"));
    CHECK_FALSE(shows("regularButton"));
}

TEST_CASE_FIXTURE(FullScreen, "tabs and practice pages belong to the open section") {
    // Each section remembers its own tab: number 1 chosen here is back after number 0 was chosen
    // under theory.
    screen->selectTab(1);
    CHECK(pages() == "courses learn1");
    CHECK(colorOf("tab1") == screen->tabSelectedColor);
    CHECK(colorOf("tab0") == screen->tabNotSelectedColor);
    screen->showTheory();
    screen->selectTab(0);
    CHECK(pages() == "theory play0");
    screen->showCourses();
    CHECK(pages() == "courses learn1");

    screen->showPractice();
    // Every step must also close what the one before it opened. The last has no page of its own in
    // this screen, so only the section itself remains.
    const std::pair<const char*, const char*> cases[]{{"showPracticeMenu", "practice sideBar practiceMenu"},
                                                      {"showPracticeCourses", "practice practiceCourses"},
                                                      {"showSongCoursesLearn", "practice songCourses"},
                                                      {"showPianoPracticeCourses", "practice"}};
    for (const auto& [button, shown] : cases) {
        screen->object().send(button);
        CHECK(pages() == shown);
    }
}

TEST_CASE_FIXTURE(FullScreen, "an extra game counts as played once, and is reported each time") {
    screen->startPlanets();
    CHECK(game().goToSpecificLevel == "StartMenuV2");
    CHECK(game().screenOrientation == ScreenOrientation::Portrait);
    CHECK(analytics().userProperties.at("Games Played") == Json::array({"Planets"}));
    // erase returns how many entries it removed, so this proves that the total was there and takes
    // it away. Had the second start counted as well, the total would be back below.
    CHECK(analytics().userProperties.erase("Games Total Played") == 1);

    screen->startPlanets();
    CHECK_FALSE(analytics().userProperties.contains("Games Total Played"));
    CHECK(reported("Game Start").size() == 2);
    // That the game was played has to be stored with the player, not just reported, so it is asked
    // again in a new run.
    restart();
    CHECK(player().HasPlayedKelvaroGame("Planets"));
}

// Opening the scene twice without a restart must greet only the first time; a new run greets
// again.
TEST_CASE_FIXTURE(Shell, "the start screen greets once in a run") {
    auto greets = [&] {
        play.open(startScreen);
        seconds(1);
        return object("Voice").get<AudioSource>()->isPlaying();
    };
    CHECK(greets());
    CHECK_FALSE(greets());
    restart();
    CHECK(greets());
}

TEST_CASE("the start screen's music is heard unless the player in use has muted it") {
    Tablet tablet;
    auto isHeard = [&] {
        // Speech is silenced so that the spoken greeting can't be mistaken for the music in the
        // samples below.
        audio().mixer.setVolume(AudioGroup::Speech, 0);
        tablet.play.wait(3);
        const auto samples = audio().heard(0.5).samples();
        return std::any_of(samples.begin(), samples.end(),
                           [](float sample) { return std::abs(sample) > 0.01f; });
    };
    tablet.enterFamily();
    tablet.user().SetCurrentPlayerId("ida");
    tablet.user().goToMainMenu();
    CHECK(isHeard());
    CHECK(tablet.user().InMainScreenOrMap());
    // The button mutes the music for "ida" alone. The choice must outlast the restart, and "bo"
    // must still hear it.
    tablet.play.tap("music");
    CHECK_FALSE(isHeard());

    tablet.restart();
    CHECK_FALSE(tablet.user().InMainScreenOrMap());
    tablet.user().goToMainMenu();
    CHECK_FALSE(isHeard());
    tablet.user().SetCurrentPlayerId("bo");
    CHECK(isHeard());
}

TEST_CASE("a start screen that nobody touches moves only now and then, and wakes at a touch") {
    Play play({.drawsEveryFrame = false});
    play.open("StartSelectionScreen_Current");
    const auto& scenery = *world().findByName("Scenery")->get<Animator>();
    // After 59 seconds without a touch the scenery has to be running still; the rest is expected
    // within the following 44.
    play.wait(59);
    CHECK(scenery.isEnabled());
    int moving = 0;  // seconds
    for (int second = 0; second < 44; ++second) {
        play.wait(1);
        // Adds one for each second that ends with the scenery enabled. Between 4 and 10 of the 44
        // are accepted, so it must stir now and then but mostly stand still.
        moving += scenery.isEnabled();
    }
    CHECK(moving > 3);
    CHECK(moving < 11);
    // The touch proves something only if the scenery is standing still at this moment, so the test
    // stops here otherwise.
    REQUIRE_FALSE(scenery.isEnabled());
    play.tap("sun");
    CHECK(scenery.isEnabled());
}

TEST_CASE("a tile that was tapped gives way to what the child does next") {
    Play play({.drawsEveryFrame = false});
    play.open("StartSelectionScreen_Current");
    // The tile opens its scene only after a delay, and during that delay the later taps of this
    // test arrive.
    const auto tapBooks = [&] {
        play.tap("practiceButton");
        play.wait(0.5);
        play.tap("Books");
    };
    tapBooks();
    // Going to another section gives up the waiting tile, so the screen is still open after 5
    // seconds. A second tap on the same tile, tried below, must not give it up.
    play.tap("coursesButton");
    play.wait(5);
    CHECK(scenes().activeName() == "StartSelectionScreen_Current");
    tapBooks();
    play.tap("Books");
    play.wait(5);
    CHECK(scenes().activeName() == "Library");
}

TEST_CASE(
    "a thumb that rests on the screen doesn't hold a tile back, but a finger that comes down later does") {
    Play play({.drawsEveryFrame = false});
    play.use(Play::Hand::Touch);
    for (const bool touchesAgain : {false, true}) {
        play.open("StartSelectionScreen_Current");
        play.tap("practiceButton");
        play.wait(0.5);
        // The first finger is down before the tile is tapped and stays there, which must not count
        // as something new. Only the second finger, put down after the tap, keeps the scene from
        // changing.
        play.hold(1, "@20,300");
        play.tap("Books");
        if (touchesAgain) play.hold(2, "@20,400");
        play.wait(3);
        CHECK((scenes().activeName() == "StartSelectionScreen_Current") == touchesAgain);
        // The flag counts as 0 or 1, so one finger or two are lifted. None may stay down for the
        // next round.
        for (int finger = 1; finger <= 1 + touchesAgain; ++finger) play.release(finger);
        play.wait(2);
    }
}

TEST_CASE_FIXTURE(Shell, "adults are told for as long as nothing can be saved") {
    const auto isTold = [] {
        return AdultNotices::find()->text().find("Nothing can be saved just now") != std::string::npos;
    };
    {
        // The trouble lasts as long as this block. Afterwards the notice has to go away without
        // anyone touching it, once saving works again.
        const FullDisk full(100);
        earnAndSave(0, 3);
        seconds(4);
        CHECK(isTold());
    }
    seconds(10);
    CHECK_FALSE(isTold());
}

TEST_CASE_FIXTURE(Shell, "what is told twice is read once, also on the next screen") {
    play.open(startScreen);
    // Told twice before the change of scene, yet a single key press must clear it; a second copy
    // would still be there for the last check.
    tell("The device is locked.");
    tell("The device is locked.");
    play.open("Library");
    play.wait(1);
    play.see("The device is locked.");
    play.press("return");
    play.missing("The device is locked.");
}

TEST_CASE_FIXTURE(Shell, "a notice that was put away stays away until there is something else to say") {
    AdultNotices::find()->tell("sound", "No loudspeaker.");
    play.open(startScreen);
    play.wait(1);
    play.tap("putAway");
    // Putting a notice away has to hold across scenes while its text stays the same. A notice
    // under another key brings up only itself.
    play.missing("No loudspeaker.");
    play.open(startScreen);
    play.wait(1);
    play.missing("No loudspeaker.");
    AdultNotices::find()->tell("disk", "The disk is full.");
    play.see("The disk is full.");
    // An empty text ends the notice, so the same words count as new when they are told again. They
    // now come after the disk's line, which was there first.
    AdultNotices::find()->tell("sound", "");
    AdultNotices::find()->tell("sound", "No loudspeaker.");
    play.see("The disk is full.\nNo loudspeaker.");
}
