/*
 * Checks what becomes of a school's tablet, its lock and its students when accounts, sessions or
 * students disappear at the service. The cases set up a class with Ida and then change the service
 * from another tablet, through endSessions, or by putting back a backup from before the school
 * existed. Picking a tablet up again lets it find out, and the checks tell a loss that opens the
 * lock from one that must leave it closed.
 */
#include "tests/sync/Home.h"

using namespace Kelvaro;

TEST_CASE_FIXTURE(Home,
                  "a lock ends with its student and with the teacher's account, not with a new password") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    pick(ida);
    user().SetLockedPlayer(true);
    earn(0, 2);
    pickUp("teacher's");
    signIn("teacher@example.org");

    SUBCASE("the student was deleted") {
        REQUIRE(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(group, ida)) == "");
        pickUp("first");
        user().AddSceneType(UserManagerScript::MAINSCREEN);
        settle();
        CHECK((!user().IsLockedPlayer() && user().asksWhoIsPlaying && user().playerGone == "Ida"));
    }
    SUBCASE("the teacher's account was deleted, without the network at first") {
        REQUIRE(errorOf(user().services.FIBDeleteUserAndData()) == "");
        pickUp("first", "away");
        settle(70);
        // Offline, the tablet can't know that the account is gone, so the lock holds. With the
        // connection back it opens, and Ida stays the current player with her 2 stars.
        CHECK(user().IsLockedPlayer());
        cloud("fine");
        settle(70);
        CHECK((!user().IsLockedPlayer() && user().IsCurrentPlayerId(ida) && stars() == 2));
    }
    SUBCASE("the teacher has a new password") {
        endSessions("teacher@example.org");
        pickUp("first");
        settle(70);
        // Ended sessions sign the teacher out, but the account still exists, so the tablet stays
        // locked.
        CHECK((!user().IsUserSignedIn() && user().IsLockedPlayer()));
        signIn("teacher@example.org");
        CHECK((user().IsLockedPlayer() && user().IsCurrentPlayerId(ida)));
    }
}

TEST_CASE_FIXTURE(Home, "a teacher whose account the service has lost opens a locked tablet with a new one") {
    // Taken before the school is founded, so that restoring it later loses the teacher's account
    // and class.
    backUpService();
    pickUp("first");
    const std::string ida = addChild("Ida", foundSchool());
    pick(ida);
    user().SetLockedPlayer(true);
    restoreService();
    pickUp("first");
    CHECK((user().session.hasLapsed() && user().IsLockedPlayer()));
    // While locked, a new account is refused unless it has the teacher's address. The capital T in
    // the next sign-up shows that case doesn't matter there.
    CHECK(errorOf(user().signIn.handleSignUpButtonEmail("ida@example.org", "secret1")) ==
          CloudErrors::deviceLocked);
    signUp("Teacher@example.org");
    CHECK((user().IsUserSignedIn() && !user().IsLockedPlayer()));
    signUp("ida@example.org");  // the refusal has made no account
}

TEST_CASE_FIXTURE(Home, "a school that the service has lost takes its classes along into a new account") {
    backUpService();
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    pick(ida);
    earn(0, 2);
    restoreService();
    pickUp("first");
    foundSchool();
    tablet->play.open("StartSelectionScreen_Current");
    tablet->play.wait(1);
    tablet->play.tap("Yes");
    tablet->play.passGate();
    settle(4);
    // One class comes from the new founding and one was brought along from the lost account.
    CHECK(user().groups.playerGroups.size() == 2);
    pickUp("second");
    signIn("teacher@example.org");
    settle();
    // The old group is found under its old id on another tablet, and so are Ida and her stars.
    REQUIRE(user().groups.TryGetPlayerGroup(group));
    pick(ida);
    CHECK(stars() == 2);
}

TEST_CASE_FIXTURE(Home, "a student whom a backup has brought back can be deleted once more") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    user().AddSceneType(UserManagerScript::MAINSCREEN);
    // The deletion is only announced on the tablet, while the service still has Ida. Fetching
    // therefore brings her back, and the second pass must be able to remove her under the same id.
    for (int time = 0; time < 2; ++time) {
        pick(ida);
        user().groups.onDeleted(ida);
        settle();
        CHECK_FALSE(user().HasCurrentPlayerId());
        REQUIRE(errorOf(user().groups.FetchPlayerGroupMembers(group)) == "");
    }
}

TEST_CASE_FIXTURE(Home, "each start of a school's tablet asks who is playing, unless it is locked") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    pick(ida);
    earn(0, 2);
    pickUp("first", "never");
    // The tablet remembers the class but not who was playing, so a guest without stars is there
    // until Ida is picked again.
    CHECK((user().IsGuestPlayer() && user().GetCurrentPlayerGroupId() == group && stars() == 0));
    pick(ida);
    CHECK(stars() == 2);
    user().SetLockedPlayer(true);
    pickUp("first");
    // A locked tablet starts with its student at once, and nobody has to pick her.
    CHECK((user().IsCurrentPlayerId(ida) && stars() == 2));
}
