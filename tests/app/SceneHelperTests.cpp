/*
 * Tries the scene helper that buttons call to leave a scene, sign out, reset or delete a user, and
 * open links. Operations are called directly or sent by name, and the outcome is read from the
 * game manager's next level, the active scene, the reported events, and the addresses the device
 * was asked to open. Where an operation asks first, the test answers the dialog and checks both
 * refusal and consent. Restarts in between show what was really saved rather than just held in
 * memory.
 */
#include "app/gate/ParentalWindow.h"
#include "app/outside/Contact.h"
#include "app/road/KelvaroNotificationManagerScript.h"
#include "app/road/SceneHelper.h"
#include "engine/core/Time.h"
#include "engine/input/Clipboard.h"
#include "tests/Stage.h"
#include "tests/app/Shell.h"

using namespace engine;
using namespace Kelvaro;

namespace {

class HelperShell : public Shell {
public:
    /// That of the open scene; one is added where there is none.
    SceneHelper& helper() {
        // Looked up anew at each call, as opening a scene or restarting may remove the one found
        // before; don't keep the reference across those.
        if (!world().find<SceneHelper>()) add(R"({"name": "Helper", "SceneHelper": {}})");
        return *world().find<SceneHelper>();
    }
    void openStartScreen() {
        play.open(startScreen);
        // Leaves no target behind, so that one found later was set by the operation under test.
        game().goToSpecificLevel.clear();
    }
    void answer(const std::string& button) {
        // The dialog gets a moment to appear before its button is tapped, and must be gone right
        // after the tap.
        seconds(0.1);
        play.tap(button);
        CHECK_FALSE(world().findByName("ConfirmationDialog"));
    }
};

}  // namespace

TEST_CASE_FIXTURE(HelperShell, "each way out of a scene leads where it should") {
    // A null course stands for a game that no map has opened. After Calendar there is no next
    // course, so the start screen takes its place. Replaying sets no target, hence the empty text.
    const struct {
        const char* course;
        const char* operation;
        std::string target;
    } cases[]{
        {"Food", "goBackToCorrectMap", "Map_Food"},
        {nullptr, "goBackToCorrectMap", startScreen},  // no map has opened the game
        {"Food", "goToNextCourse", "Map_AtHome"},
        {"Calendar", "goToNextCourse", startScreen},
        {nullptr, "goToNextCourse", startScreen},
        {"Food", "replayLevel", ""},
        {"Food", "ChangeSceneToMapScene", startScreen},
        {"Food", "goFromLoginScreenBackToMainMenu", startScreen},
    };
    for (const auto& [id, operation, target] : cases) {
        INFO(std::string(operation), " to ", target);
        // A scene that is already being left ignores further requests, so each case begins with a
        // new run.
        restart();
        game().goToSpecificLevel.clear();
        game().visit(id ? LevelVisit::onMapOf(course(id)) : LevelVisit());
        helper().object().send(operation);
        CHECK(game().goToSpecificLevel == target);
        seconds(0.02);
        // None of these exits goes straight to its target: the loading scene comes first, while
        // the target waits in goToSpecificLevel.
        CHECK(scenes().activeName() == "LoadingScene");
    }
}

TEST_CASE_FIXTURE(HelperShell, "two buttons in one frame leave the scene once, and the player is saved") {
    // Set in memory only. That the tokens are there after the restart shows that leaving the scene
    // has saved the player.
    player().kelvaroTokens = 30;
    helper().ChangeSceneTo(startScreen);
    helper().ChangeSceneTo("Elsewhere");
    CHECK(game().goToSpecificLevel == startScreen);
    restart();
    CHECK(player().kelvaroTokens == 30);
}

TEST_CASE_FIXTURE(HelperShell, "a music game that is left before its end is reported, once") {
    // Reports pile up over both rounds, so the finished game has to come first: it must add none,
    // and the abandoned one then makes exactly one.
    for (const bool isFinished : {true, false}) {
        openStartScreen();
        // Renaming the open scene is enough to have it taken for a music game, without loading a
        // real one.
        world().activeScene->name = "MemorySkillGame";
        player().justFinishedASkillGame = isFinished;
        helper().goBackToCorrectMap();
        helper().goBackToCorrectMap();
        CHECK(reported("Abandoned Skill Level").size() == (isFinished ? 0 : 1));
        // Lets the change of scene go through before the next round opens the start screen again.
        seconds(0.02);
    }
}

TEST_CASE_FIXTURE(HelperShell, "a course that is given up is reported with its stars") {
    // No course is being visited yet, so there is nothing to report.
    helper().logCourseAbandon();
    CHECK(reported("Course Abandon").empty());
    earn(0, 2);
    game().visit(LevelVisit::onMapOf(course("Animals")).to(*course("Animals").levels.at(1), 1));
    helper().logCourseAbandon();
    CHECK(reported("Course Abandon").at(0) ==
          Json{{"Name", "Animals"}, {"Level", 0}, {"Last Step", 1}, {"Stars Won", 2}});
    CHECK(game().lastSafeAreaEvent == GameManagerScript::SafeAreaEvents::CourseAbandonSafeMessage);
}

TEST_CASE("without the managers a scene helper does nothing, and throws nothing") {
    // The stage has no game or user manager. With hideGOForSchools set, the object must still stay
    // active, as nothing says that this is a school.
    Stage stage(R"([{"name": "Helper", "SceneHelper": {"hideGOForSchools": true}}])");
    stage.frames(1);
    for (const char* operation :
         {"goBackToCorrectMap", "replayLevel", "goToNextCourse", "logout", "logoutUser", "resetUser",
          "deleteUser", "goToLoginScreen", "openContactUs"})
        stage.the<SceneHelper>().classInfo().operation(operation)->call(stage.the<SceneHelper>(), {});
    stage.frames(2);
    CHECK(stage.object("Helper").isActive());
}

TEST_CASE_FIXTURE(HelperShell,
                  "a reset is asked about, takes the player in use, and stands after a restart") {
    std::string whose = "all stars";
    SUBCASE("without an account") {}
    // "bo" gets a star first, so that the end of the test can tell whether resetting "ida" has
    // touched a sibling.
    SUBCASE("one child of a family") {
        enterFamily();
        user().SetCurrentPlayerId("bo");
        earnAndSave(0, 1);
        user().SetCurrentPlayerId("ida");
        player().studentsName = "Ida";
        whose = "Ida’s stars";
    }
    SUBCASE("a family's guest") {
        enterFamily();
        whose = "Guest’s stars";
    }
    // The stars are saved before the reset, so erasing them in memory alone would bring them back
    // at the restart below.
    earnAndSave(0, 3);
    openStartScreen();
    helper().resetUser();
    CHECK(object("ConfirmationDialog")
              .get<KelvaroNotificationManagerScript>()
              ->questionText->text.starts_with("This erases " + whose));
    answer("Cancel");
    CHECK(stars() == 3);

    helper().resetUser();
    answer("Reset user");
    CHECK(stars() == 0);
    restart();
    CHECK(stars() == 0);
    // Without an account and for the guest there is no sibling to compare, so only the case with
    // "ida" goes on. Her name must outlast the reset, and "bo" must still have the one star.
    if (!user().HasCurrentPlayerId()) return;
    CHECK(player().studentsName == "Ida");
    user().SetCurrentPlayerId("bo");
    CHECK(stars() == 1);
}

TEST_CASE_FIXTURE(HelperShell, "a family that signs out finds its stars again when it signs in") {
    enterFamily();
    user().SetCurrentPlayerId("ida");
    // Earned but not saved by the test, so signing out has to store the stars itself for them to
    // be found again at the end.
    earn(0, 3);
    openStartScreen();
    helper().logout();
    answer("Cancel");
    CHECK(cloud().auth.currentUser());

    helper().logout();
    seconds(0.1);
    play.see("Are you sure you want to sign out?");
    answer("Confirm");
    restart();
    CHECK_FALSE(cloud().auth.currentUser());
    CHECK_FALSE(user().UseMultiuser());
    CHECK(stars() == 0);

    enterFamily();
    user().SetCurrentPlayerId("ida");
    CHECK(stars() == 3);
}

TEST_CASE_FIXTURE(HelperShell,
                  "at a school only the pupil signs out, unasked when the cloud has everything") {
    enterSchool();
    CHECK_FALSE(add(R"({"name": "Advert", "SceneHelper": {"hideGOForSchools": true}})").isActive());
    user().SetCurrentPlayerId("ida");
    earnAndSave(0, 3);
    // Equal times mean that the cloud has the latest state. Signing out then loses nothing and
    // happens at once, which is why no dialog is answered here.
    player().lastRemoteSaveTime = player().lastSaveTime;
    helper().logout();
    CHECK_FALSE(user().HasCurrentPlayerId());
    CHECK(cloud().auth.currentUser());
}

TEST_CASE_FIXTURE(HelperShell, "asking for deletion drafts a mail that no address can add to") {
    openStartScreen();
    Contact::families = "support@example.org";
    // In a mail link, & and = separate the fields. Put in unescaped, this address would end the
    // subject early and add a cc field of its own.
    user().udata().userEmail = "a+b&cc=x@example.org";
    helper().deleteUser();
    CHECK(device().openedUrls.empty());
    seconds(0.1);
    play.tap("Delete account");
    // Where no mail program has opened, all of it can be copied.
    play.see("Write to support@example.org. If no mail program has opened, copy the address with the text.");
    answer("Copy");
    CHECK(
        clipboardText().starts_with("support@example.org\n\nPlease delete my account: a+b&cc=x@example.org\n"
                                    "\nI want"));
    const std::string address = "a%2Bb%26cc%3Dx%40example.org";
    const std::string& draft = device().openedUrls.at(0);
    CHECK(draft.starts_with("mailto:support@example.org?subject=Please%20delete%20my%20account%3A%20" +
                            address + "&body=I%20want"));
    // The mail breaks its lines with an escaped carriage return and line feed, while the copied
    // text above uses a plain line feed.
    CHECK(draft.find(address + "%29%20and%20all%20its%20data.%0D%0A%20I") != draft.npos);
}

TEST_CASE_FIXTURE(HelperShell, "links open only when the parent's gate has been answered") {
    Contact::families = "support@example.org";
    add(R"({"name": "Screen", "tag": "ParentalScreen", "AudioSource": {}, "ScreenManager": {},
            "children": [{"name": "gate", "active": false, "ParentalWindow": {}}]})");
    const std::pair<const char*, const char*> cases[]{
        {"openContactUs", "mailto:support@example.org?subject=Contact%20Kelvaro&body="},
        {"checkOutKelvaroMusicTapped", "https://example.org/music"},
        {"CheckOutFablinkTapped", "https://example.org/reading"}};
    for (const auto& [button, url] : cases) {
        helper().object().send(button);
        CHECK(shows("gate"));
        CHECK(device().openedUrls.empty());
        // The gate remembers what it was opened for. Handing that back is what a right answer
        // does, and only then may the address be opened.
        helper().parentalGateWasAnsweredCorrectly(object("gate").get<ParentalWindow>()->screenToOpen);
        CHECK_FALSE(shows("gate"));
        // Takes the list and leaves it empty, so the next round can again check that nothing opens
        // before the answer.
        CHECK(std::exchange(device().openedUrls, {}) == std::vector<std::string>{url});
    }
    helper().parentalGateWasAnsweredCorrectly("Nothing");
    CHECK(device().openedUrls.empty());
}

TEST_CASE_FIXTURE(HelperShell, "the time since the last save to the cloud is told in words") {
    // Nothing has been saved to the cloud yet, so there is no text at all, which differs from "0
    // seconds".
    CHECK_FALSE(helper().timeSinceLastRemoteSave());
    // Parts that are zero are left out: 86701 seconds are one day, five minutes and one second,
    // with no hours named. A negative number puts the save in the future, as after a change of the
    // clock, and is told without its sign.
    const std::pair<int, const char*> cases[]{
        {0, "0 seconds"}, {86400 + 5 * 60 + 1, "1 day, 5 minutes, 1 second"}, {-7200, "2 hours"}};
    for (const auto& [ago, text] : cases) {
        player().lastRemoteSaveTime = Time::date.plus(-ago);
        CHECK(helper().timeSinceLastRemoteSave() == text);
    }
}
