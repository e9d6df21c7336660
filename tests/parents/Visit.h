/*
 * Starts the app for a test and offers the steps that several tests share: finding objects, moving
 * by keyboard, waiting for tasks and setting up accounts. Time passes only through wait(), so
 * whatever starts something here also lets frames go by before it returns. The account helpers
 * build on one another: a school must be founded before a student can play, and a student must
 * play before being locked.
 */
#pragma once

#include <doctest/doctest.h>

#include "engine/scene/SceneReader.h"
#include "engine/ui/Focus.h"
#include "playerdata/UserManagerScript.h"
#include "tests/play.h"

/// The app just after its start, on a small screen, with the service's part of signing in at hand.
class Visit : public Play {
public:
    static constexpr const char* startScreen = "StartSelectionScreen_Current";
    static constexpr const char* onboarding = "Onboarding_Quorvan_Current";

    explicit Visit(bool isFirstStart = false)
        : Play({.width = 480,
                .height = 360,
                .drawsEveryFrame = false,
                .framesPerSecond = 20,
                .isFirstStart = isFirstStart}) {
        start();
    }
    void start() {
        open("LoadingScene");
        // At 20 frames per second this is 50 frames. A test that calls restart() has to call
        // start() as well to get here again.
        wait(2.5);
    }

    static std::string scene() { return engine::scenes().activeName(); }
    static Kelvaro::UserManagerScript& user() { return Kelvaro::userManager(); }
    static engine::SceneObject& object(const std::string& name) {
        // Hidden objects are found too, so a test can ask about one that isn't on show. A name
        // that doesn't exist ends the test instead of giving a null to the caller.
        auto* found = engine::world().findByName(name, /*inactiveToo=*/true);
        REQUIRE_MESSAGE(found, name);
        return *found;
    }
    /// Also where it has to be scrolled to.
    static bool shows(const std::string& name) { return object(name).isActiveInTree(); }
    static int timesReported(const std::string& event) {
        return int(std::ranges::count(engine::analytics().entries(), event, &engine::Reports::Entry::name));
    }

    /// With the tab key, which scrolls to it; then presses it.
    void reach(const std::string& name) {
        const engine::SceneObject& wanted = object(name);
        auto isThere = [&] {
            // The focus may lie on a part of the wanted object, so the name of a whole row will
            // do.
            return engine::focus().holder() && engine::focus().holder()->object().isBelow(wanted);
        };
        // One step is made before looking, so a focus that is already there moves on and has to
        // come round again. With the loop that makes 41 steps at most, after which the test fails.
        press("tab");
        for (int stop = 0; stop < 40 && !isThere(); ++stop) press("tab");
        REQUIRE_MESSAGE(isThere(), name);
        press("return");
    }
    /// Puts an object, written as a template is, into the open scene.
    void add(const std::string& text) {
        engine::world().adopt(engine::readTemplate(engine::parseJson(text, "test"), "test"));
        wait(0.1);
    }

    template <class T>
    T await(const engine::Task<T>& task) {
        // Gives the task up to 200 × 0.1 = 20 seconds of the app's time, and stops as soon as it
        // is finished.
        for (int turn = 0; turn < 200 && !task.isFinished(); ++turn) wait(0.1);
        return task.await_resume();
    }
    void signUp() {
        REQUIRE(
            await(user().signIn.handleSignUpButtonEmail("adult@example.org", "Secret123")).DidSignInWork());
        // What follows a sign-in is a step of its own, which the sign-up call leaves to its
        // caller.
        await(user().completion.handleSignInWorked(Kelvaro::SignInType::Kelvaro));
        wait(2.5);
    }
    void foundSchool() {
        // The user is made at the service itself, past the sign-up used for a family, and then
        // given a school's account.
        await(engine::cloud().auth.createUser("adult@example.org", "Secret123"));
        REQUIRE(await(user().services.FIBCreateAccount("school", "Teacher")).Success());
        wait(6);
    }
    void letStudentPlay(const std::string& name) {
        auto& groups = user().groups;
        // The order matters: the member is stored under the group's id, both are saved before they
        // are fetched back, and the group is made current before the player in it.
        const Kelvaro::PlayerGroup group = groups.CreateAndAddPlayerGroup("1a");
        const auto member = groups.CreatePlayerGroupMember(name);
        await(groups.SavePlayerGroup(group));
        await(groups.CreateFirebaseUserPlayerGroupMember(group.groupId, member));
        await(groups.FetchPlayerGroups());
        await(groups.FetchPlayerGroupMembers(group.groupId));
        user().SetCurrentPlayerGroupId(group.groupId);
        await(user().SetCurrentPlayerId(member.playerId, false));
        wait(1);
    }
    void lockStudent() {
        user().SetLockedPlayer(true);
        // Has the open screens follow the lock; tests read them straight after this call.
        user().RefreshUser();
        wait(0.2);
    }
};
