/*
 * Tests the start screen's list of course cards: their stars, locks, gate, filters and what a tap
 * on them does. The tests prepare the player, the account or the course contents first, then call
 * open(), which builds the screen from that state, and read the cards by course id. Changes made
 * while the screen is open need some time or a call to refreshUserProgress() before the cards are
 * read again. Tests of what is remembered call restart() and, where the cards matter, open the
 * screen anew.
 */
#include "courses/list/KelvaroCourse.h"
#include "courses/list/KelvaroCourses.h"
#include "courses/list/KelvaroSongTagFilter.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Box.h"
#include "engine/ui/forms/ProgressBar.h"
#include "tests/app/Shell.h"
#include "tests/courses/FirstLevels.h"

using namespace engine;
using namespace Kelvaro;

namespace {

using SkillLevel = KelvaroCourseSO::KelvaroSkillLevel;

// A shell with short ways to the cards of the list. card() and list() look things up anew at every
// call, so they can be used again after the screen was reopened.
class CourseList : public Shell {
public:
    // The levels are cut to the first ones before the screen opens, so that totals such as 24
    // stars stay the same when a course grows. It may be called several times in a test; cutting
    // again changes nothing.
    void open() {
        game().hasGreeted = true;
        keepFirstLevels();
        play.open(startScreen);
    }
    KelvaroCourses& list() { return *world().find<KelvaroCourses>(); }
    KelvaroCourse& card(const std::string& id) { return *object(id).get<KelvaroCourse>(); }
    /// From left to right, without the gate.
    std::vector<std::string> courseIds() {
        std::vector<std::string> ids;
        for (const auto& course : list().kelvaroCourses)
            if (course->iD() != "Gate") ids.push_back(course->iD());
        return ids;
    }
    bool looksGrey(const std::string& id) { return card(id).icon->tint != Color::white(); }
    bool beckons(const std::string& id) { return object(id).child("face/halo")->isActive(); }
    bool isSaying(const std::shared_ptr<AudioClip>& clip) { return list().voice->isSaying(clip); }
    void winKey(const std::string& id = "FoodKey") { player().AddCollectedKey(id); }
    // Gives three stars to all levels but the last, which in these courses is the key or the
    // diploma. A finished Food therefore still has its key to win, and winKey() does that
    // separately. The signed size keeps an empty course from running the loop.
    void finish(const std::string& id) {
        for (int level = 0; level + 1 < std::ssize(course(id).levels); ++level)
            player().SetJLevelProgress(id, level, {1, 1, 1});
    }
};

}  // namespace

TEST_CASE_FIXTURE(CourseList, "a card shows the stars of the player in use, also when they change") {
    enterFamily();
    user().SetCurrentPlayerId("ida");
    earn(0, 3);
    earn(1, 3);
    player().kelvaroTokens = 60;
    open();
    play.see("60");
    play.see("6/24");
    play.see("Food/face/progress");
    // Two levels with 3 stars make 6 of 24, a quarter of the bar.
    CHECK(object("Animals").getBelow<ProgressBar>()->value == 0.25f);

    card("Animals").debugFinishAllLevels();
    seconds(0.2);
    play.see("24/24");
    // Nothing of the first player may stay behind on the screen, neither the stars nor the 60
    // tokens.
    user().SetCurrentPlayerId("bo");
    seconds(0.2);
    CHECK(card("Animals").starProgressText->text == "0/24");
    play.missing("60");
}

TEST_CASE_FIXTURE(CourseList,
                  "the first card that is tapped is said aloud, kept as the current one, and opened") {
    player().muteBackgroundSound = true;
    open();
    // With effects and background sound silenced, what is heard further down can only come from
    // the voice.
    audio().mixer.setVolume(AudioGroup::Effects, 0);
    card("Food").selectKelvaroCourse();
    // The second card is chosen before any time has passed. It must change nothing: the target,
    // the reports and the started courses all still name Food alone.
    card("Animals").selectKelvaroCourse();
    CHECK(game().goToSpecificLevel == "Map_Food");
    CHECK(reported("Course Start") == std::vector<Json>{{{"Screen Type", "Course"}, {"Screen Name", "Food"}},
                                                        {{"Name", "Food"}, {"Level", 0}}});
    CHECK(analytics().userProperties.at("Courses Started") == Json::array({"Food"}));
    seconds(0.5);
    CHECK(scenes().activeName() == "LoadingScene");
    // The loading scene is already active here, so the title has to go on sounding while the list
    // is being left.
    const auto samples = audio().heard(0.3).samples();
    CHECK(std::ranges::max(samples) > 0.05f);

    restart();
    // Food is the second card, and places count from 0.
    CHECK(player().currentCourse == 1);
    CHECK(player().GetCurrentLevelNr("Food") == 0);
}

TEST_CASE_FIXTURE(CourseList, "a closed gate and the cards behind it tell where the key is") {
    open();
    CHECK(card("Food").keySVGImage->object().isActiveInTree());
    CHECK_FALSE(card("Animals").keySVGImage->object().isActiveInTree());
    for (const char* locked : {"Gate", "AtHome"}) {
        play.tap(locked);
        CHECK(isSaying(list().keyHint));
        CHECK(card("Food").keySVGImage->object().parent()->transform.localScale().x > 1);
        // The hint is followed by the title of the course that holds the key, so the wait is
        // exactly as long as the hint. The two seconds after it let the title end before the next
        // locked card is tapped.
        seconds(list().keyHint->length());
        CHECK(isSaying(course("Food").spokenTitle));
        seconds(2);
    }
    CHECK(looksGrey("OnTheRoad"));
    CHECK(scenes().activeName() == startScreen);
}

TEST_CASE_FIXTURE(CourseList, "the gate is seen to open once, whatever happens meanwhile") {
    finish("Animals");
    winKey();
    open();
    seconds(1);
    game().refreshUserProgress();
    object("menu").hide();  // it would take the list away
    // Tapping every card in the middle of the opening must neither stop it nor choose another one:
    // place 2 is the gate, after Animals and Food.
    play.tapEverything(courseIds());
    CHECK(shows("Gate"));
    CHECK(list().selectedCourse == 2);
    CHECK(card("AtHome").courseIsSelectable());
    // The card can be chosen as soon as the key is won, but keeps its grey look until the opening
    // reaches it. The loops below wait up to 3 seconds each for the colour and the speech, as
    // their exact moments aren't fixed.
    CHECK(looksGrey("AtHome"));
    for (int i = 0; i < 30 && looksGrey("AtHome"); ++i) seconds(0.1);
    for (int i = 0; i < 30 && !isSaying(list().gateOpenedSpeech); ++i) seconds(0.1);  // after the greeting
    CHECK(isSaying(list().gateOpenedSpeech));
    seconds(4);
    CHECK_FALSE(shows("Gate"));

    restart();
    open();
    // The opening has been seen, so after a restart the gate is gone from the start and the cards
    // behind it have their colours.
    CHECK_FALSE(shows("Gate"));
    CHECK_FALSE(looksGrey("AtHome"));
    CHECK_FALSE(card("Food").keySVGImage->object().isActiveInTree());
}

TEST_CASE_FIXTURE(CourseList, "for a player without the key the gate is back, at any moment of its opening") {
    // The moments fall at different stages of the opening. Resetting the player takes the key
    // away, so each round wins it again before it opens the list.
    for (const double moment : {1., 4., 5.7, 7.}) {
        CAPTURE(moment);
        winKey();
        open();
        const Vec2 whole = play.placeOf("arch").size;
        seconds(moment);
        user().resetPlayerInUse();
        seconds(3);
        CHECK_FALSE(card("AtHome").courseIsSelectable());
        // Size, place and opacity are checked because the opening may have been interrupted while
        // changing any of them; the arch has to be back at full width, right of Food, with locks
        // that aren't faded.
        CHECK(play.placeOf("arch").size.x == doctest::Approx(whole.x).epsilon(0.01));
        CHECK(play.placeOf("Food").max().x < play.placeOf("arch").min.x);
        CHECK(object("locks").getBelow<Image>()->color.a == 1);
    }
}

TEST_CASE_FIXTURE(CourseList, "a gate with two locks needs both keys") {
    KelvaroLevelSO second;
    second.keyID = "second";
    // Each level of the gate stands for one lock, and its keyID names the key that fits.
    course("Gate").levels.emplace_back(&second);
    winKey();
    open();
    seconds(7);
    // The seven seconds let the first lock's opening run; reopening then shows the settled state,
    // with the first lock gone and the second one still holding the gate.
    open();
    CHECK_FALSE(object("locks").child(0)->isActiveInTree());
    CHECK(object("locks").child(1)->isActiveInTree());
    CHECK_FALSE(card("AtHome").courseIsSelectable());

    winKey("second");
    open();
    CHECK(card("AtHome").courseIsSelectable());
}

TEST_CASE_FIXTURE(CourseList, "a school's guest meets no gate, its pupils do") {
    enterSchool();
    user().SetCurrentPlayerId("ida");
    open();
    CHECK(shows("Gate"));
    // Without a chosen player the school account is used by a guest, and the list has to drop the
    // gate while it is open.
    user().ResetCurrentPlayerId();
    seconds(0.2);
    CHECK_FALSE(shows("Gate"));
    CHECK(card("OnTheRoad").courseIsSelectable());
}

TEST_CASE_FIXTURE(CourseList,
                  "a star lock greys a card below its limit, and only a later course can't be chosen") {
    course("Food").skillLevel = SkillLevel::Level2;
    course("Animals").skillLevel = SkillLevel(11);
    // The first level gets 2 stars and the other four get 3, which makes 14, one below the limit
    // of 15. The third star for level 0 further down reaches it exactly, and that is enough.
    for (int level = 0; level < 5; ++level) earn(level, level ? 3 : 2);
    open();
    CHECK(card("Food").starLock->isActive());
    CHECK(card("Food").starLockText->text == "15");
    CHECK(looksGrey("Food"));
    // The star lock is only advice: the grey card can still be chosen. Animals, with level 11,
    // shows SOON instead of its progress and answers a tap with a hint.
    CHECK(card("Food").courseIsSelectable());
    earn(0, 3);
    game().refreshUserProgress();
    CHECK_FALSE(card("Food").starLock->isActive());
    CHECK_FALSE(looksGrey("Food"));

    play.missing("Animals/face/progress");
    play.tap("Animals");
    play.see("SOON");
    CHECK(isSaying(list().soonHint));
}

TEST_CASE_FIXTURE(CourseList, "the card to go on with beckons, and the current one is wholly in view") {
    // Opens the list anew and joins the ids of all beckoning cards, so comparing with a single id
    // also proves that the other three keep still.
    auto beckoning = [&] {
        open();
        std::string ids;
        for (const char* id : {"Animals", "Food", "AtHome", "OnTheRoad"}) ids += beckons(id) ? id : "";
        return ids;
    };
    CHECK(beckoning() == "Animals");
    player().currentCourse = 1;
    CHECK(beckoning() == "Food");
    finish("Food");
    CHECK(beckoning() == "Food");  // its key is still there
    winKey();
    // The key is also marked as already shown, so that the list opens with the gate gone and
    // AtHome is next after Food.
    player().AddAnimatedKey("FoodKey");
    CHECK(beckoning() == "AtHome");
    const std::string last = courseIds().back();
    finish(last);
    player().currentCourse = int(list().kelvaroCourses.size()) - 1;
    // After the last card the search starts again from the left and finds Animals, which isn't
    // finished.
    CHECK(beckoning() == "Animals");

    player().ResetCollectedKeys();
    open();
    // The last course is still the current one, so the list must have scrolled until the card's
    // right edge is inside the screen.
    CHECK(play.placeOf(last).max().x < graphics().screenSize().x);
}

TEST_CASE_FIXTURE(CourseList, "progress before the first closed gate is reported once on a device") {
    open();
    CHECK(logged("Report User Progress In course:") == 2);
    winKey();
    restart();
    open();
    // Two courses stand before the gate, which makes two reports. Winning the key and restarting
    // must not add to them.
    CHECK(logged("Report User Progress In course:") == 2);
}

TEST_CASE_FIXTURE(CourseList, "tag buttons choose the cards") {
    course("Food").newSong = true;
    open();
    // The gate is in every row, for no filter may hide it. Each id is followed by a space, also
    // the last one, because the loop below builds its text that way.
    const std::pair<const char*, const char*> cases[]{
        {"Play", "Gate AtHome OnTheRoad Pictures Seaside Space "},
        {"New", "Food Gate "},
        {"Nothing", "Gate "},
        {"All", "Animals Food Gate AtHome OnTheRoad Pictures Seaside Space "}};
    SceneObject& buttons = object("top").addChild("buttons");
    KelvaroSongTag made;
    Ref<KelvaroSongTagFilter> before;
    for (const auto& [name, expected] : cases) {
        auto& button =
            *Template::load("templates/start/Tag.json")->make(&buttons).get<KelvaroSongTagFilter>();
        made.tagName = name;
        // "Play" uses the tag that AtHome itself carries; the other tags are made from their name
        // alone.
        button.setAsTag(made.tagName == "Play" ? *course("AtHome").kelvaroSongTags.at(0) : made);
        button.GOWithSongs = list().coursesParentGO;
        button.filterNow();
        std::string shown;
        for (const std::string id :
             {"Animals", "Food", "Gate", "AtHome", "OnTheRoad", "Pictures", "Seaside", "Space"})
            shown += list().coursesParentGO->child(id)->isActive() ? id + " " : "";
        CHECK(shown == expected);
        CHECK(button.image->color == Color::white());
        // Choosing a tag must take the highlight from the button chosen before it; the first round
        // has none to check.
        if (before) CHECK(before->image->color != Color::white());
        before = &button;
    }
    CHECK(before->get<Box>()->size.x == 150);
}

TEST_CASE_FIXTURE(CourseList, "a course that was filtered out comes back where the missing key is") {
    open();
    play.tap("filters/play");
    CHECK_FALSE(shows("Food"));
    // AtHome is behind the gate and its key is in Food, which the filter has hidden. The tap has
    // to bring Food back so that the hint has something to point at.
    play.tap("AtHome");
    CHECK((shows("Food") && shows("Animals")));
}

TEST_CASE_FIXTURE(CourseList, "a card's camera films only while the card is in view") {
    // The camera is kept in the world before the list opens, and starts inactive, so only the card
    // can have switched it on.
    world().keep(add(R"({"name": "Farm Camera", "active": false, "position": [100, 0], "Camera": {}})"));
    course("Animals").cameraName = "Farm Camera";
    open();
    CHECK(shows("Farm Camera"));
    CHECK(object("Farm Camera").get<Camera>()->textureSize == Vec2(512));
    // Moving the list 900 to the left takes the Animals card out of view, and its camera must go
    // off.
    list().transform().setLocalPosition({-900, 0, 0});
    seconds(0.1);
    CHECK_FALSE(shows("Farm Camera"));
}
