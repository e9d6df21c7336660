/*
 * Plays the course maps as a child would, by taps, keys and waits, and checks the avatar, nodes,
 * guide, panels and saved progress. Most cases write earlier progress into the player data and
 * then open the map, which takes its nodes and the avatar's place from there. A level's panel must
 * be open before win can score it and return to the map. Waits are in seconds, and many end just
 * before or after a step of an animation, so their lengths and order belong to the checks. In
 * strings from nodes() a digit is a played node's stars, ">" the next node, "-" a locked one.
 */
#include "courses/dressup/DressUpPopoverManager.h"
#include "courses/learningcards/LearningCard.h"
#include "courses/map/KelvaroMapRewardItem.h"
#include "courses/map/categories/SkillGameMenu.h"
#include "engine/scene/SceneReader.h"
#include "tests/courses/MapVisit.h"

using namespace engine;
using namespace Kelvaro;
using enum SharedUtil::LevelTypeEnum;

namespace {

// Seven levels leave the eighth to be played next. With eight, hasPlayed stores 9 as the top level
// instead of 8, because the gift behind the levels counts as opened.
const std::vector<int> sevenLevels(7, 1), eightLevels(8, 1);

// A level with nothing but a type, whose address a case puts into a course's list; other fields
// are filled in where a case needs them.
struct Level : KelvaroLevelSO {
    explicit Level(SharedUtil::LevelTypeEnum type) { levelType = type; }
};

/// The Animals map as the music app has it, with changes to its scene.
void openPlainMap(MapVisit& child, const Json& mapFields = Json::object(), int moreHolders = 0) {
    // A copy, so the changes below don't reach the scene that the assets hold.
    Json scene = assets().json("scenes/Map_Animals.json");
    Json& map = scene["objects"][0];
    // Switching this component off makes the map plain. The fields handed in then replace single
    // fields of the map manager, such as useCatagories, and the others stay as the scene has them.
    map["UpdateMapsForKelvaroReading"]["enabled"] = false;
    map["MapManagerScript"].update(mapFields);
    for (int i = 0; i < moreHolders; ++i)
        map["set"]["Land/view/content.children"].push_back({{"name", "holder"}, {"tag", "MapLocations"}});
    // The root is filled completely before the world gets it, so the map's scripts start with the
    // changed fields.
    auto root = SceneObject::makeSceneRoot("Map");
    readScene(scene, "Map", *root);
    while (world().scenes().size() > 1) world().closeScene(*world().scenes().front());
    world().openScene(std::move(root));
    child.wait(0.2);
}

}  // namespace

TEST_CASE("a map opens with the avatar at the level to play next, and all before it open") {
    struct Case {
        std::vector<int> stars;
        int storedTop;
        std::string nodes;
        int standsOn;
    };
    // The stored top level may disagree with the stars, and then the stars win: {3, 0, 2} makes
    // the fourth node next whether 3 or 1 is stored, and its second level counts as played without
    // a star. A negative number is outweighed too: {1} with -4 still opens the second node. Behind
    // the eight levels the stored number decides, as 8 leaves the ninth node to be opened and 10
    // counts both last ones as done.
    const Case cases[]{
        {{}, 0, ">---------", 0},           {{3, 0, 2}, 3, "302>------", 3},
        {{3, 0, 2}, 1, "302>------", 3},    {{1}, -4, "1>--------", 1},
        {eightLevels, 8, "11111111>-", 8},  {eightLevels, 10, "1111111100", 8},
        {eightLevels, 40, "111111110>", 8},  // all is done, so it stays where it was
    };
    MapVisit child;
    for (const Case& each : cases) {
        INFO(each.nodes, " from top level ", each.storedTop);
        // The rows share one child, so the progress of the row before has to go. The top level is
        // set after hasPlayed, which stores one of its own. Where the avatar stood isn't reset,
        // and the last rows build on that.
        child.player().jLevelProgresses = {};
        child.hasPlayed("Animals", each.stars);
        child.player().SetTopLevelNr("Animals", each.storedTop);
        child.visit("Animals");
        CHECK(child.nodes() == each.nodes);
        CHECK(child.avatar().currentLevel == each.standsOn);
        child.see("avatar");
    }
    // Seven visits to the same course report its start a single time.
    CHECK(child.reported("Course Start") == 1);
}

TEST_CASE("every kind of map is entered at what is next, and says so, wherever the child was last") {
    MapVisit child;
    for (const auto& [id, scene] : {std::pair("Animals", "Map_Animals"),
                                    {"Piano", "MusicMap_Piano"},
                                    {"Calendar", "Calendar_Fablink"},
                                    {"IntroMap", "Intro"}}) {
        CAPTURE(scene);
        child.hasPlayed(id, {1, 1, 1});
        // The saved place is put back to the first node, so that only the progress can bring the
        // avatar to node 3.
        child.player().SetCurrentLevelNr(id, 0);
        child.open(scene);
        // The guide has to be in the middle of its phrase at this moment, since said() gives an
        // empty string as soon as the voice stops.
        child.wait(6.8);
        CHECK(child.avatar().currentLevel == 3);
        CHECK(child.said() == child.avatar().guide->start);
    }
}

TEST_CASE("the avatar stands where a piece of a finished course was played once more") {
    MapVisit child;
    const int levels = int(child.course("Piano").levels.size());
    child.player().SetupLevelGroupSavedStars("Piano");
    // Stars go in through the level group's own setter here, not by hasPlayed. The top level is
    // then set to the number of levels, which leaves none to be played next.
    for (int nr = 0; nr < levels; ++nr) child.player().SetLevelGroupSavedStars("Piano", nr, 3);
    child.player().SetTopLevelNr("Piano", levels);
    child.open("MusicMap_Piano");
    child.wait(0.2);
    child.avatar().MoveToLocation(child.node(1));
    child.wait(4);
    child.see("playButton");
    SelectedLevel::Play play;
    // Scores the chosen level without finish or win, so no reward or walk is asked for. The map is
    // opened again by hand and must find the avatar at node 1, although the progress alone would
    // point behind the last level.
    SelectedLevel::find()->keepStars(3, play);
    child.open("MusicMap_Piano");
    child.wait(0.2);
    CHECK(child.avatar().currentLevel == 1);
    child.see("level2");
}

TEST_CASE("an open map and its menu show the stars that another device has earned") {
    MapVisit child;
    child.visit("Animals");
    child.hasPlayed("Animals", {3, 1});
    // The stars were written while the map was open, and this call makes what is on the screen
    // read them again. The nodes change to "31>", but the avatar stays at node 0 and doesn't jump
    // to the new next level.
    userManager().RefreshUser();
    child.wait(0.2);
    CHECK(child.nodes() == "31>-------");
    CHECK(child.avatar().currentLevel == 0);
    child.see("avatar");

    child.visit("Listening");
    child.player().SetLevelGroupSavedStars("Listening", 1, 2);  // the first is a card
    userManager().RefreshUser();
    child.wait(0.2);
    // The card at number 0 gets no item in this menu, so the first item belongs to level number 1
    // and shows its two stars.
    CHECK(world().find<SkillGameMenu>()->skillGameItems.front().starsCollected == 2);
}

TEST_CASE("the avatar walks to a tapped node briskly, and the panel hands that level to the game") {
    MapVisit child;
    child.hasPlayed("Animals", {2, 1, 1, 1, 1, 1, 1});
    child.visit("Animals");
    // With seven levels done the avatar starts at node 7 and the first node can't be seen, so the
    // walk is ordered from the avatar directly and not by a tap.
    child.missing("level1");
    child.avatar().MoveToLocation(child.node(0));
    child.wait(1);
    child.see("avatar");
    child.missing("playButton");
    // The current level counts along with the walk: after one second on the way from 7 to 0 it is
    // 4, and the panel is still closed. Another 1.2 seconds bring the avatar to its goal.
    CHECK(child.avatar().currentLevel == 4);
    child.wait(1.2);
    child.see("star2/won");
    child.missing("star3/won");
    child.see("SpellingGame");
    child.tap("close");

    // What was opened on the way comes first.
    child.tap("level2");
    child.wait(0.1);
    // Opens the title's menu during the walk. The panel waits for as long as that menu is there
    // and comes after Escape has closed it, so the "close" tapped next is the panel's.
    child.tap("title");
    child.wait(3);
    child.missing("playButton");
    child.press("escape");
    child.wait(1);
    child.tap("close");

    // A change of mind on the way.
    child.tap("level4");
    child.wait(0.2);
    // The second tap comes while the avatar is on its way to level4 and must replace that goal,
    // not queue behind it.
    child.tap("level2");
    child.wait(2);
    // Names on the map count from 1 and level numbers from 0, so level2 is number 1 for the player
    // data, the game and the course's list alike.
    CHECK(child.player().GetCurrentLevelNr("Animals") == 1);
    CHECK(child.placeOf("avatar/touch").center().x == doctest::Approx(child.placeOf("level2").center().x));
    CHECK(child.game().selectedLevelNr == 1);
    CHECK(child.game().kelvaroLevel == child.course("Animals").levels[1]);
    CHECK(child.game().sceneOfSelectedLevel() == "SpellingGame_Animals");
    child.tap("playButton");
    child.waitForScene("SpellingGame_Animals");
}

TEST_CASE("the guide helps a newcomer at once, others late, and only who waits twice") {
    MapVisit child;
    child.visit("Animals");
    // A newcomer hears the phrase within the first second, and it is over by the fourth. Without a
    // tap it comes again after some 22 seconds in all.
    child.wait(1);
    CHECK(child.said() == "start");
    child.wait(3);
    CHECK(child.said() == "");
    child.wait(18.2);
    CHECK(child.said() == "start");
    // The answer to a locked node is checked with no wait in between: phrase and wiggle start with
    // the tap, and no node changes its state.
    child.tap("level2");
    CHECK(child.said() == "locked");
    CHECK(child.node(1).animator->current(1) == "wiggle");
    CHECK(child.nodes() == ">---------");
    child.tap("avatar/touch");
    child.wait(1);
    CHECK(child.said() == "play");
    child.tap("close");
    // The panel's hint was heard at its first opening just before, so this second opening stays
    // silent for now.
    child.tap("level1");
    child.wait(1);
    CHECK(child.said() == "");

    child.win(1);
    // After a finished level the child is no newcomer any more. The next level's panel opens after
    // reward and walk, and its hint is still held back at 9 seconds but spoken at 11.
    child.wait(9);
    CHECK(child.said() == "");
    child.wait(2);
    CHECK(child.said() == "play");
}

TEST_CASE("back from a level: the reward, then the walk to the next one, and all of it stands tomorrow") {
    MapVisit child;
    child.visit("Animals");
    child.tap("level1");
    child.win(2);
    child.see("RewardPopup/card");
    child.wait(2);
    // The reward is still being shown after two seconds, and the walk must not begin under it.
    CHECK(child.avatar().currentLevel == 0);
    child.wait(3);
    CHECK(child.avatar().currentLevel == 1);
    child.see("playButton");
    // Ten tokens for the level and ten for each of its two stars.
    child.see("30");
    CHECK(child.player().totalStars == 2);
    CHECK(analytics().userProperties["Diamonds Total Earned"] == 20);

    child.comeBackTomorrow("Animals");
    child.missing("RewardPopup/card");
    child.see("30");
    CHECK(child.nodes() == "2>--------");
    CHECK(child.avatar().currentLevel == 1);
}

TEST_CASE("a way that the child chooses during the reward is kept") {
    MapVisit child;
    child.hasPlayed("Animals", {1});
    child.visit("Animals");
    child.tap("level2");
    child.win(3);
    child.tap("tapCatcher");
    // Chosen after the tap that closes the reward card, but before the avatar would go on to
    // level3. The walk that follows a reward must give way to it.
    child.tap("level1");
    child.wait(6);
    CHECK(child.game().selectedLevelNr == 0);
    // Closing the card early costs nothing: 10 for the level and 30 for three stars.
    CHECK(child.player().kelvaroTokens == 40);
}

TEST_CASE("the review prompt comes between reward and walk, from seven stars on, once, and never at school") {
    MapVisit child;
    // Plays the level at which the avatar stands and tells whether the prompt has come. It must
    // not be there after 2.5 seconds, while the reward has its turn, and gets 4 more seconds to
    // appear.
    const auto isAskedAfter = [&](int stars) {
        child.visit("Animals");
        child.tap("avatar/touch");
        child.win(stars);
        child.wait(2.5);
        child.missing("KelvaroReview");
        child.wait(4);
        return world().findByName("KelvaroReview") != nullptr;
    };
    // The stars add up over the calls: 3 and 3 make 6, one too few. One more makes 7, but at
    // school nobody is asked. The play with 0 stars leaves it at 7, and now the prompt comes.
    child.hasPlayed("Animals", {3});
    CHECK_FALSE(isAskedAfter(3));
    UserManagerScript::instance->lpdata.isSchoolAccount = true;
    CHECK_FALSE(isAskedAfter(1));
    UserManagerScript::instance->lpdata.isSchoolAccount = false;
    REQUIRE(isAskedAfter(0));
    // The walk to the next level waits behind the prompt, so no panel may have opened yet.
    child.missing("playButton");
    while (child.said() == "for-grown-ups") child.wait(0.2);
    child.wait(20.5);
    CHECK(child.said() == "for-grown-ups");  // how to play on
    // Keyboard focus has to land inside the prompt and not on the map that lies beneath it.
    child.press("tab");
    CHECK(focus().holder()->object().isBelow(*world().findByName("KelvaroReview")));
    child.tap("closeReview");
    child.wait(2);
    child.see("playButton");

    child.comeBackTomorrow("Animals");
    CHECK_FALSE(isAskedAfter(3));
}

TEST_CASE("Escape closes what lies on the map, one after the other, before it leaves the map") {
    MapVisit child;
    // Nine stars are more than the review prompt asks for, so reward card, prompt and the next
    // level's panel follow one another. The number beside each name is the wait in seconds before
    // it is looked for.
    child.hasPlayed("Animals", {3, 3, 3});
    child.visit("Animals");
    child.tap("avatar/touch");
    child.win(3);
    for (const auto& [onTop, coming] :
         {std::pair("RewardPopup/card", 1), {"closeReview", 4}, {"playButton", 3}}) {
        child.wait(coming);
        child.see(onTop);
        child.press("escape");
        child.wait(1);
        child.missing(onTop);
        CHECK(child.scene() == "Map_Animals");
    }

    // A hand that falls on the keyboard.
    for (const char* first : {"a", "escape"}) {
        const char* second = first == std::string("a") ? "escape" : "a";
        for (const char* key : {first, second}) {
            input().feed(KeyPressed{{.key = key}});
            child.wait(0.05);
        }
        for (const char* key : {second, first}) input().feed(KeyReleased{key});
        child.wait(1);
        CHECK(child.scene() == "Map_Animals");
    }
    // Held down it is one.
    input().feed(KeyPressed{{.key = "escape"}});
    // One second of repeats, 20 of them 0.05 seconds apart, leaves the map open. The start screen
    // is awaited after the key has come up.
    for (int i = 0; i < 20; ++i) {
        child.wait(0.05);
        input().feed(KeyPressed{{.key = "escape", .isRepeat = true}});
    }
    CHECK(child.scene() == "Map_Animals");
    input().feed(KeyReleased{"escape"});
    child.waitForScene(child.game().startSceneName);
}

TEST_CASE("the key is collected once and leads to the start screen, but not after a replay") {
    MapVisit child;
    child.hasPlayed("Food", sevenLevels);
    // Seven stars would bring the review prompt between the reward and the walk to the gift, so it
    // is marked as answered beforehand.
    child.player().SetHasGivenReviewOrFeedback(true);
    child.visit("Food");
    child.tap("level8");
    child.win(1);
    child.wait(8);
    child.tap("dressUp/card/close");  // the gift before it
    child.wait(1.2);
    child.see("keyFlight");
    CHECK(child.game().loadingKey);
    // Taps during the flight must neither stop it nor lead anywhere else than to the start screen.
    child.tapEverything();
    child.waitForScene(child.game().startSceneName);
    CHECK(child.reported("Course Finish") == 1);

    child.comeBackTomorrow("Food");
    CHECK(child.player().HasCollectedKey("FoodKey"));
    CHECK(child.nodes() == "1111111100");
    // A replay in a finished course ends where it was played: the avatar stays at number 6 and
    // walks on neither to the gift nor to the key.
    child.tap("level7");
    child.wait(2);
    child.win(2);
    child.wait(10);
    REQUIRE(child.scene() == "Map_Food");
    CHECK(child.avatar().currentLevel == 6);
    child.tap("giftNode");
    child.wait(3);
    child.tap("dressUp/card/close");
    child.wait(22.5);
    REQUIRE(child.scene() == "Map_Food");  // nor after another look at the gift
    CHECK(child.said() == child.avatar().guide->finished);
    child.tap("keyNode");
    child.waitForScene(child.game().startSceneName);
    // The finish was reported on the first day. Fetching the key again after the restart adds no
    // second report.
    CHECK(child.reported("Course Finish") == 0);
}

TEST_CASE("a key is the child's as soon as it flies, even if the app is closed then") {
    MapVisit child;
    child.hasPlayed("Food", {3, 3, 3, 3, 3, 3, 3, 3});
    child.visit("Food");
    child.wait(0.5);
    child.tap("keyNode");
    // Looks every 0.1 seconds, for ten seconds at most, and stops as soon as the key is saved. The
    // flight must be on the screen at that point, which shows that saving doesn't wait for its
    // end.
    for (int i = 0; i < 100 && !child.player().HasCollectedKey("FoodKey"); ++i) child.wait(0.1);
    child.see("keyFlight");
    child.comeBackTomorrow("Food");
    CHECK(child.player().HasCollectedKey("FoodKey"));
}

TEST_CASE("the diploma tells the course's stars, and of the next course where there is one") {
    MapVisit child;
    child.course("OnTheRoad").nextCourse = nullptr;
    for (const std::string id : {"Animals", "OnTheRoad"}) {
        INFO(id);
        // 3 + 3 + 0 + 5 × 1 makes 11 stars, out of 8 × 3 = 24. Eight entries also count the gift
        // as opened, so the diploma is next.
        child.hasPlayed(id, {3, 3, 0, 1, 1, 1, 1, 1});
        child.visit(id);
        // The diploma can be opened again, but two looks at each of two courses still make two
        // reports and leave the top level at 10.
        for (int time = 0; time < 2; ++time) {
            child.tap("diplomaNode");
            child.wait(1.5);
            child.see("11/24");
            child.see("confetti");
            id == "Animals" ? child.see("From the garden to the table") : child.missing("Next adventure");
            child.tap("done");
        }
        CHECK(child.player().GetTopLevelNr(id) == 10);
    }
    CHECK(child.reported("Course Finish") == 2);
    child.comeBackTomorrow("OnTheRoad");
    CHECK(child.player().HasCollectedKey("On the road"));
    CHECK(child.nodes() == "3301111100");
}

TEST_CASE("a game with a scene of its own has the picture of that name on its panel, or else a neutral one") {
    // Quiz has a picture of its own name, while Balloons has none and gets the neutral one.
    for (const auto& [scene, picture] : {std::pair{"Balloons", "game/any"}, {"Quiz", "game/Quiz"}}) {
        MapVisit child;
        Level game(wendrel_SpellingGame);
        game.scene = scene;
        child.course("Animals").levels[0] = &game;
        child.visit("Animals");
        child.tap("level1");
        child.wait(0.5);
        child.see(picture);
    }
}

TEST_CASE("a gift and a card open the way on, and aren't waited at again") {
    MapVisit child;
    Level gift(typeReward), card(typeLearningCard);
    gift.rewardItem = assets().content<KelvaroStoreItemSO>("store/FoodTrophy.json");
    card.learningCards = {assets().content<LearningCardSO>("cards/Beat.json")};
    auto& levels = child.course("Animals").levels;
    // The right side is put together before the list is overwritten, so levels[1] is still the
    // course's second level. All five entries get a node, even the empty one, but gift, card and
    // gap aren't numbered: node 4 displays 2.
    levels = {levels[0], &gift, &card, nullptr, levels[1]};
    child.hasPlayed("Animals", {1});
    child.visit("Animals");
    SceneObject& popover = world().find<DressUpPopoverManager>(/*inactiveToo=*/true)->object();
    CHECK(child.nodes() == "1>---");
    CHECK(child.node(4).displayLevelNr == 2);

    child.tap("giftNode");
    // The node counts as done and opens the card at once, while the popover follows some time
    // later.
    CHECK(child.nodes() == "10>--");
    CHECK_FALSE(popover.isActive());
    child.wait(2);
    CHECK(popover.isActive());
    CHECK(child.player().HasBoughtKelvaroStoreItem("FoodTrophy"));
    child.missing("avatar");
    CHECK_FALSE(child.avatar().mapLayer->takesHits);

    const AudioSource& music = *child.avatar().mapManagerScript->get<AudioSource>();
    child.tap("dressUp/card/close");
    // A finger that was down already as the card opened opens no second one by lifting.
    child.hold(1, "cardNode");
    child.wait(2.2);
    child.see("learningCard");
    child.release(1);
    child.wait(1);
    CHECK(world().findAll<LearningCard>().size() == 1);
    CHECK_FALSE(music.isPlaying());
    // The card is closed from the keyboard. Then the music returns and the avatar goes on to node
    // 4, past the empty node 3.
    child.press("tab");
    child.press("return");
    child.wait(2.2);
    CHECK(music.isPlaying());
    CHECK(child.game().selectedLevelNr == 4);

    child.visit("Animals");
    CHECK(child.avatar().currentLevel == 4);
    CHECK(child.node(1).object().child("disc/item")->isActive());

    // Music levels without a star are known by the top level alone, so another look at the gift leaves it.
    const int top = child.player().GetTopLevelNr("Animals");
    child.node(1).tap();
    child.wait(4);
    child.missing("avatar");
    CHECK(child.player().GetTopLevelNr("Animals") == top);
}

TEST_CASE("a gift is the child's as it opens, and is shown to one who walks away meanwhile and comes back") {
    MapVisit child;
    Level gift(typeReward);
    gift.rewardItem = assets().content<KelvaroStoreItemSO>("store/FoodTrophy.json");
    child.course("Animals").levels[0] = &gift;
    child.visit("Animals");
    child.tap("giftNode");
    // With the gift in first place, level1 is the node behind it. This tap sends the avatar off
    // before the gift has been shown.
    child.tap("level1");
    child.wait(3);
    CHECK(child.player().HasBoughtKelvaroStoreItem("FoodTrophy"));
    const auto& node = *world().find<KelvaroMapRewardItem>();
    // Owning and having seen are kept apart: the item is already the child's, but the node hasn't
    // shown it and does so on the next visit.
    CHECK_FALSE(node.rewardOpened);
    child.tap("close");
    child.tap("giftNode");
    child.wait(3.5);
    CHECK(node.rewardOpened);
}

TEST_CASE("in categories each begins open, and a star, a gift or a card opens the node after it") {
    MapVisit child;
    Level quiz(typeRhythm), gift(typeReward), piano(typePiano);
    piano.melodyInstrument = KelvaroCharacterInstruments::Flute;
    piano.usedInstruments = {KelvaroCharacterInstruments::Tuba, KelvaroCharacterInstruments::Oboe};
    KelvaroCourseSO& course = child.course("Animals");
    course.instrumentLevels = {&quiz, &quiz, &quiz};
    course.rhythmLevels = {&gift, &quiz, &quiz};
    course.pianoLevels = {&piano};
    child.player().SetupLevelGroupSavedStars("Animals");
    child.player().SetLevelGroupSavedStars("Animals", 0, 2);
    openPlainMap(child, {{"useCatagories", true}}, /*moreHolders=*/3);
    // Nodes 0 to 2 are the instrument levels, 3 to 5 the rhythm levels and 6 the piano level. Two
    // stars on node 0 open node 1, the gift on node 3 opens node 4 even before it is fetched, and
    // node 6 is open as the first of its category. It displays 6, not 7, because the gift has no
    // number.
    CHECK(child.nodes() == "2>->>->");
    CHECK(child.node(6).displayLevelNr == 6);

    SceneObject& category = *child.node(1).object().parent();
    // Hiding and showing a category must not cost the node to play next its pulse.
    category.hide();
    child.wait(0.1);
    category.show();
    CHECK(child.node(1).animator->current() == "pulse");

    child.avatar().MoveToLocation(child.node(6));
    child.wait(2.2);
    CHECK(child.game().mainInstrument == KelvaroCharacterInstruments::Flute);
    CHECK(child.game().instrumentNrInList == std::vector{12, 19});
    CHECK(child.game().sceneOfSelectedLevel() == "SkillGamePianoLSPlayAlong");

    // A gift that was fetched isn't waited at again.
    gift.rewardItem = assets().content<KelvaroStoreItemSO>("store/FoodTrophy.json");
    child.player().AddBoughtKelvaroStoreItem("FoodTrophy");
    openPlainMap(child, {{"useCatagories", true}}, /*moreHolders=*/3);
    CHECK(child.nodes() == "2>-0>->");
}

TEST_CASE("a map without reading walks one node on by itself, after a new level or a jam") {
    MapVisit child;
    child.hasPlayed("Animals", {2});
    // Sets by hand what a finished level leaves in the player data. It has to be there before the
    // map opens, which turns it into a reward and a walk.
    child.player().justFinishedASkillGame = child.player().justFinishedANewSkillGame = true;
    child.player().starGainedForSkillGame = 2;
    openPlainMap(child);
    child.see("RewardPopup/card");
    child.wait(3);
    // The flag is used up before the walk begins, so the same level can't set off another one.
    CHECK_FALSE(child.player().justFinishedASkillGame);
    CHECK_FALSE(child.avatar().isMoving);
    child.wait(2.3);
    CHECK(child.avatar().currentLevel == 1);
    CHECK(child.reported("Course Step Finish") == 1);

    // Not beyond the top level.
    child.player().justFinishedAJamGame = true;
    // The avatar already stands at 1, the top level that hasPlayed stored, so it stays. The flag
    // of the jam is cleared all the same.
    openPlainMap(child);
    child.wait(3);
    CHECK(child.avatar().currentLevel == 1);
    CHECK_FALSE(child.player().justFinishedAJamGame);
}

TEST_CASE("what is chosen on a level's panel is kept although no level is opened") {
    MapVisit child;
    child.open("MusicMap_Piano");
    child.wait(0.2);
    auto& panel = *world().find<ChangeDifficultyIndicator>(/*inactiveToo=*/true);
    panel.setDifficulty(2);
    panel.setInputMethod(1);
    // No level is opened before the restart, so the panel itself must have saved both values.
    child.wait(0.2);
    child.restart();
    child.wait(0.5);
    CHECK(child.player().difficulty == 2);
    CHECK(child.player().inputMethod == 1);
}

TEST_CASE("the map's music rests as the player wants it, also tomorrow") {
    MapVisit child;
    // Finds the music anew at each call, because the visits below open other maps.
    const auto isPlaying = [&] { return child.avatar().mapManagerScript->get<AudioSource>()->isPlaying(); };
    child.visit("Food");
    CHECK(isPlaying());
    child.tap("music");
    CHECK_FALSE(isPlaying());
    child.comeBackTomorrow("Animals");
    CHECK_FALSE(isPlaying());
    child.tap("silent");
    CHECK(isPlaying());
}

TEST_CASE("taps on everything, at any moment of a reward, leave a map that can be played") {
    MapVisit child;
    child.hasPlayed("Animals", {1, 1});
    child.visit("Animals");
    child.tap("level3");
    child.win(3);
    for (int round = 0; round < 12; ++round) {
        child.tapEverything({"home", "paint", "playButton", "Food"});
        // The pauses grow from 0 to 1.43 seconds, about 8.6 in all, so the taps meet reward, walk
        // and panel at changing moments.
        child.wait(0.13 * round);
    }
    // 10 and 3 × 10 tokens, paid once no matter how often the reward was tapped.
    CHECK(child.player().kelvaroTokens == 40);
    CHECK(child.nodes() == "113>------");
    child.avatar().MoveToLocation(child.node(3));
    child.wait(2.2);
    CHECK(child.game().selectedLevelNr == 3);
    child.tap("playButton");
    child.waitForScene("SpellingGame_Animals");
}
