/*
 * Drives a school's player groups through fetching, editing and deleting, with the connection
 * there, failing or gone. Both cases begin with foundSchool and addChild, so a class with one
 * stored child exists before the first check. After that, cloud() changes the connection, while
 * pickUp() restarts a tablet or moves to another one, which shows what was kept locally and what
 * has reached the service.
 */
#include "tests/sync/Home.h"

using namespace Kelvaro;

TEST_CASE_FIXTURE(Home, "groups keep their members through a fetch, a failed fetch and a restart") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    user().groups.GetMemberInAnyPlayerGroups(ida)->remoteAccessPassword = "s3cret";
    CHECK(errorOf(user().groups.FetchPlayerGroups()) == "");
    cloud("failing");
    CHECK(errorOf(user().groups.FetchPlayerGroupMembers(group)) != "");
    pickUp("first", "away");
    // This start had no connection, so Ida must come from what the tablet itself has kept.
    REQUIRE(user().groups.GetMemberInAnyPlayerGroups(ida));
    CHECK(user().groups.GetMemberInAnyPlayerGroups(ida)->name == "Ida");
    // The groups are kept in a file of the tablet, and a member's password must not get into it.
    CHECK(tablet->read(user().CurrentLocalUserPlayerGroupsFilePath()).find("s3cret") == std::string::npos);
    CHECK(tablet->logged("Ida") == 0);
    user().logout();
    CHECK(user().groups.playerGroups.empty());
}

TEST_CASE_FIXTURE(Home, "changes to groups reach the other device, also those made offline") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    CHECK(errorOf(user().groups.UpdateFirebaseUserPlayerGroup(group, {{"name", "2a"}})) == "");
    CHECK(errorOf(user().groups.UpdateFirebaseUserPlayerGroupMember(group, "nobody", {{"name", "X"}})) != "");
    CHECK(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(group, ida)) == "");
    CHECK(errorOf(user().groups.FetchPlayerGroupMembers(group)) == "");
    CHECK(user().groups.TryGetPlayerGroup(group)->members.empty());

    cloud("away");
    const PlayerGroupMember bo = user().groups.CreatePlayerGroupMember("Bo");
    user().groups.TryGetPlayerGroup(group)->AddMember(bo);
    // The save reports an error, yet Bo and the colour set next must still arrive: picking the
    // first tablet up online gives it time to send them.
    CHECK(errorOf(user().groups.SavePlayerGroupMember(group, bo)) == "No connection");
    user().groups.UpdatePlayerGroupMember(group, bo.playerId, {{"iconColor", "#FF0000"}});
    pickUp("first");

    pickUp("second");
    CHECK(errorOf(user().groups.FetchPlayerGroups()) == "Not signed in");
    signIn("teacher@example.org");
    CHECK(user().IsGuestPlayer());
    await(user().groups.FetchPlayerGroups());
    await(user().groups.FetchPlayerGroupMembers(group));
    REQUIRE(user().groups.TryGetPlayerGroupByName("2a"));
    REQUIRE(user().groups.GetMemberInAnyPlayerGroups(bo.playerId));
    // #FF0000 is full red without green or blue, hence 1, 0, 0.
    CHECK(user().groups.GetMemberInAnyPlayerGroups(bo.playerId)->GetIconColor() == engine::Color{1, 0, 0});

    CHECK(errorOf(user().groups.DeleteFirebaseUserPlayerGroup(group)) == "");
    await(user().groups.FetchPlayerGroups());
    CHECK(user().groups.playerGroups.empty());
}
