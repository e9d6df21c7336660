/*
 * Plays through maps as a child would and checks what each map shows after a level. MapVisit opens
 * or visits a map by name, taps nodes, ends levels with a chosen number of stars and lets time
 * pass. The checks then read the node string, the colours of the gifts, the presented instrument
 * and the avatar's place. Much of it concerns timing: a result is kept first, and its surprise,
 * present or walk comes some seconds after the map is open again, so the lengths of the waits are
 * part of what is tested.
 */
#include "app/road/SceneHelper.h"
#include "courses/calendar/Calendar_Gift.h"
#include "tests/courses/MapVisit.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Days count from 1 and nodes from 0, so giftOf(2) looks below node(1). The node must have a gift,
// as the pointer is followed unchecked.
Calendar_Gift& giftOf(int day) { return *MapVisit::node(day - 1).object().getBelow<Calendar_Gift>(); }

// Walks the avatar to a node, counted from zero, and stops at its play button. The level is then
// chosen but not started, so callers can end it through SelectedLevel::find().
void enter(MapVisit& child, int levelNr) {
    child.wait(0.2);
    child.avatar().MoveToLocation(child.node(levelNr));
    child.wait(3);
    child.see("playButton");
}

/// The chosen level ends so, and its game goes back as its button does.
void winAndReturn(MapVisit& child, int stars, const std::string& map) {
    SelectedLevel::find()->finish(child.result(stars), stars);
    world().add("game").add<SceneHelper>().goBackToCorrectMap();
    // The map may be the scene that was open before the level, so the loading scene is awaited
    // first; otherwise the old map could pass for the reloaded one.
    child.waitForScene("LoadingScene");
    child.waitForScene(map);
}

}  // namespace

TEST_CASE("a day opens when the one before has a star, and its surprise fades in once") {
    MapVisit child;
    child.visit("Calendar");
    // One character stands for each node: the open day and 23 closed ones make the 24 days.
    CHECK(child.nodes() == ">" + std::string(23, '-'));
    child.tap("day1/disc/gift");
    child.wait(0.5);
    child.win(0);
    child.wait(6);
    CHECK(child.nodes().starts_with(">-"));

    child.tap("day1/disc/gift");
    child.wait(0.5);
    child.win(1);
    CHECK(child.nodes().starts_with("0>-"));
    child.wait(8);  // and the avatar walks on to the next day
    child.win(2);
    // Right after the second win the first gift is fully seen while the second is still clear.
    // Only the wait of 4 seconds below brings the second to full alpha.
    CHECK(giftOf(1).contentImage->color.a == 1);
    CHECK(giftOf(2).contentImage->color.a == 0);
    child.wait(4);
    CHECK(giftOf(2).contentImage->color.a == 1);
    child.visit("Calendar");
    // contentRevealed is read straight after a new visit, without a wait, so it must come from
    // what was kept and not from another fade.
    CHECK(giftOf(2).contentRevealed);
    CHECK_FALSE(giftOf(3).contentRevealed);
}

TEST_CASE("a day that is won at the second try has its surprise, too") {
    MapVisit child;
    child.visit("Calendar");
    // The stars serve as the expected alpha as well: no star leaves the gift at 0, one star brings
    // it to 1. Other counts would break the last check of the loop.
    for (const int stars : {0, 1}) {
        child.tap("day1/disc/gift");
        child.wait(0.5);
        child.win(stars);
        CHECK_FALSE(giftOf(1).contentRevealed);
        CHECK(giftOf(1).contentImage->color.a == 0);
        child.wait(6);
        CHECK(giftOf(1).contentImage->color.a == stars);
    }
}

TEST_CASE("what a level has brought waits for its map, though the child plays on or closes the app first") {
    MapVisit child;
    // doctest runs the case from its top for each subcase, so the flag starts as false each time.
    bool closesApp = false;
    SUBCASE("plays on") {}
    SUBCASE("closes the app") { closesApp = true; }
    // Ends the chosen level without going back to its map. Then the child either restarts the app,
    // or ends the same level once more before the map is visited.
    const auto winOn = [&](const std::string& map, int levelNr) {
        child.visit(map);
        enter(child, levelNr);
        SelectedLevel::find()->finish(child.result(2), 2);
        if (closesApp) return child.comeBackTomorrow(map);
        SelectedLevel::find()->finish(child.result(3), 1);
        child.visit(map);
    };
    winOn("Calendar", 0);
    CHECK(giftOf(1).contentImage->color.a == 0);
    child.wait(6);
    CHECK(giftOf(1).contentImage->color.a == 1);

    child.hasPlayed("Animals", {1, 1});
    winOn("Animals", 2);
    child.wait(9);
    child.see("place5/instrument");
    child.wait(10);
    // The same level is won again, and now nothing may be presented, as its instrument was shown
    // after the first win.
    winOn("Animals", 2);
    child.wait(9);
    child.missing("unlock");
}

TEST_CASE("an instrument that a music level without a star has freed is presented once, after a star") {
    MapVisit child;
    child.open("MusicMap_Piano");
    // Levels count from zero. The first two plays bring stars, the next two none, and the fifth
    // gives level 3 its first star, which is where the present is due. The last two plays bring
    // stars as well but must stay without one, hence "....!..".
    const std::vector<std::pair<int, int>> plays{{0, 1}, {1, 1}, {2, 0}, {3, 0}, {3, 1}, {2, 1}, {1, 2}};
    std::string presented;
    for (const auto [levelNr, stars] : plays) {
        enter(child, levelNr);
        SelectedLevel::Play play;
        // Keeps the stars directly, with an empty Play, so no game has to run; the map is opened
        // anew to show what came of it.
        SelectedLevel::find()->keepStars(stars, play);
        child.open("MusicMap_Piano");
        child.wait(9);
        const bool isPresented = world().findByName("unlock") != nullptr;
        presented += isPresented ? '!' : '.';
        if (isPresented) child.see("place5/instrument");
        child.wait(10);
    }
    CHECK(presented == "....!..");
}

TEST_CASE("the upright map shows the avatar wherever it stands") {
    MapVisit child;
    child.visit("Calendar");
    // Parentheses matter here: they make 23 entries of 1, where braces would make the two entries
    // 23 and 1.
    child.hasPlayed("Calendar", std::vector(23, 1));
    child.player().SetCurrentLevelNr("Calendar", 22);
    child.visit("Calendar");
    child.see("day24");
    child.missing("day1");
    child.avatar().scrollView->scrollToXValue(0);
    child.wait(1.5);
    child.see("day1");
}

TEST_CASE("a map without a course keeps stars, pays, presents a freed instrument, and walks on") {
    MapVisit child;
    // The stars are kept under "IntroMap", while the scene is called "Intro".
    child.hasPlayed("IntroMap", {3, 3});
    child.open("Intro");
    child.wait(0.2);
    child.tap("level3");
    child.wait(2.5);
    winAndReturn(child, 2, "Intro");
    CHECK(child.nodes() == "332>-----");
    SUBCASE("to a child who waits") {
        child.wait(9);
        CHECK(child.player().kelvaroTokens == 30);
        child.see("place5/instrument");
        child.missing("place6/instrument");
        // The present comes before the walk: after 9 seconds the avatar is still on the level just
        // won, index 2, and only when the present is gone does it stand on index 3.
        CHECK(child.avatar().currentLevel == 2);
        child.wait(10);
        child.missing("unlock");
        CHECK(child.avatar().currentLevel == 3);
    }
    SUBCASE("but not to one who has gone on") {
        child.wait(3);
        // The child moves 3 seconds after the return, before the present is due. That drops both
        // the present and the walk to the next level, so the avatar stays where it was sent.
        child.avatar().MoveToLocation(child.node(0));
        child.wait(9);
        child.missing("unlock");
        child.see("playButton");
        CHECK(child.avatar().currentLevel == 0);
    }
}

TEST_CASE("the open world's button works the side bar, another's opens that world") {
    MapVisit child;
    child.open("Intro");
    child.wait(0.2);
    child.missing("area3");
    child.tap("toIntro");
    child.wait(0.7);
    child.tap("area3");
    child.wait(1.5);
    child.missing("area3");
    child.see("level9");
    child.tap("toIntro");
    // Two taps on the open world's own button have passed by now, and the count is still one, so
    // they don't report another start.
    CHECK(child.reported("World Start") == 1);
    child.tap("toPianoMap");
    child.waitForScene("PianoMap");
    child.wait(0.5);
    child.tap("stall");
    child.waitForScene("StartSelectionScreen_v2");
    child.wait(1.5);
    child.see("offer1");
}

TEST_CASE("on the overview map the music box travels to a tapped node, whose level then opens") {
    MapVisit child;
    child.open("JamMap");
    child.wait(0.2);
    child.tap("level2");
    child.wait(3.1);
    CHECK(child.placeOf("musicBox").center().x ==
          doctest::Approx(child.placeOf("level2").center().x).epsilon(0.05));
    // The level is already chosen on arrival while the map is still open. The dressing window is
    // opened in this gap and has to hold the change of scene back until it is closed.
    CHECK(child.game().kelvaroLevel == child.node(1).kelvaroLevel);
    CHECK(child.scene() == "JamMap");
    child.tap("KelvaroTokensButton");  // the game waits until the mascot is dressed
    child.wait(4);
    CHECK(child.scene() == "JamMap");
    child.tap("dressUp/card/close");
    child.waitForScene("JamScene2");
}
