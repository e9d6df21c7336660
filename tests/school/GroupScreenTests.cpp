/*
 * Plays whole journeys of teachers, parents and children through the pages for groups and players,
 * then compares what is seen with what the service has stored. Every test starts with a fresh desk
 * and sets up a school or a family on it. Calls that go straight to the services save detours or
 * stand for another device. play->cloud makes the service slow, failing or away, and stays so
 * until it is set again, which is why "fine" comes before the steps that need an answer.
 */
#include "accounts/groups/MultiGroupManagerScript.h"
#include "app/outside/KelvaroLinksSO.h"
#include "engine/ui/forms/Toggle.h"
#include "service/LocalCloud.h"
#include "service/functions/KelvaroProject.h"
#include "shared/CloudNodes.h"
#include "tests/Voice.h"
#include "tests/school/AtTheDesk.h"

using namespace Kelvaro;

TEST_CASE_FIXTURE(AtTheDesk, "the player editor refuses with a sentence, and does nothing twice") {
    openSchool({"Ida"});
    enterTeacherMode();
    tap({"1a", "addStudent"});
    // Blanks alone count as no name.
    typeName("  ");
    expectMessage("User name cannot be empty");
    fill("playerName", "Ida");
    submit();
    expectMessage("User with same name already exists");

    // Right-to-left letters, tags, a placeholder and quotes: a name that would change if any step
    // took it for markup, for a format or for bare JSON.
    const std::string odd = "<b>נועה</b> {0} & \"Bo\"";
    fill("playerName", odd);
    // The two troubles have different messages, but after either one the field still holds the
    // name, so saving can be tried again without typing.
    for (const auto& [cloud, message] : {std::pair{"failing", "Something went wrong"}, {"away", offline}}) {
        play->cloud(cloud);
        tap("savePlayer");
        expectMessage(message);
        CHECK(fieldNamed("playerName").text == odd);
    }
    // The plain tap returns while the saving is under way; the desk's own would wait for its end.
    // Neither escape, a second tap nor return may start another saving or break this one off.
    play->cloud("slow");
    play->tap("savePlayer");
    play->press("escape");
    CHECK_THROWS(play->tap("savePlayer"));
    play->press("return");
    waitUntil([&] { return !sees("playerEditor"); });
    play->cloud("fine");
    tap("backToGroups");
    // Ida and the odd name make two. A saving done twice would give three.
    waitFor("2 students");

    tap({"1a", "editPlayers", odd.c_str(), "deletePlayer"});
    // The name has to appear letter for letter, with its tags and braces.
    play->see("Are you sure you want to delete " + odd + "?\n" + odd +
              "’s stars, tokens, clothes, paintings, pictures and recordings go, too. Adding the name again "
              "doesn’t bring them back.");
    // A deletion that fails leaves the student in the list, so the same button is there for the
    // second try.
    play->cloud("away");
    tap("Delete");
    expectMessage("Unable to delete the user, connect to the internet, and try again!");
    play->cloud("fine");
    tap({"deletePlayer", "Delete", "backToGroups"});
    waitFor("1 student");
}

TEST_CASE_FIXTURE(AtTheDesk, "groups are renamed and deleted, also when there are twenty") {
    openSchool({"Ida"});
    enterTeacherMode();
    // With "1a" these nineteen make twenty, which is the limit, so the next one is refused.
    for (int number = 2; number <= 20; ++number)
        user().groups.SavePlayerGroup(user().groups.CreateAndAddPlayerGroup("z" + std::to_string(number)));
    tap("addGroup");
    typeName("one more");
    expectMessage("Maximum number of groups reached");
    tap({"groupEditor/Panel/close", "editGroups", "pencil"});
    // The name of another group, so the refusal comes from comparing with the others.
    typeName("z2");
    expectMessage("Group with same name already exists");
    fill("groupName", "Blue Whales");
    submit();
    // The group is shown by the initials of its new name.
    play->see("BW");
    tap({"pencil", "deleteGroup", "Delete"});
    // Fetched again, so that the count doesn't rest on what the screen has just removed: 20 less 1
    // is 19.
    await(user().groups.FetchPlayerGroups());
    CHECK(user().groups.playerGroups.size() == 19);
    CHECK_FALSE(sees("Blue Whales"));
}

// The new name is written to the service alone and nothing is tapped afterwards, so the title can
// change only if the page listens to the service.
TEST_CASE_FIXTURE(AtTheDesk, "an open page follows a group that is renamed on another device") {
    openSchool({"Ida"});
    tap("1a");
    waitFor("Profiles - 1a");
    const std::string group = user().groups.TryGetPlayerGroupByName("1a")->groupId;
    // Which leaves what this device holds as it is.
    REQUIRE(await(user().groups.UpdateFirebaseUserPlayerGroup(group, {{"name", "Owls"}})).Success());
    waitFor("Profiles - Owls");
}

TEST_CASE_FIXTURE(AtTheDesk, "a group of fifty is full, and scrolls to its last student") {
    std::vector<std::string> students;
    // From 10 to 59 are fifty names. Having two digits each, they stand in the same order by
    // number as by letter.
    for (int number = 10; number < 60; ++number) students.push_back("Child " + std::to_string(number));
    openSchool(students);
    enterTeacherMode();
    tap({"1a", "addStudent"});
    expectMessage("Maximum number of users in group reached");
    // The last one exists but lies outside the view, so the scrolling below has something to
    // prove.
    CHECK_FALSE(sees("Child 59"));
    // Drags from the tiles up to the title, and stops early once the name shows. After twelve
    // drags without it, the next line fails.
    for (int turn = 0; turn < 12 && !sees("Child 59"); ++turn) play->drag("playerTiles", "profilesTitle");
    play->see("Child 59");
}

TEST_CASE_FIXTURE(AtTheDesk, "a login stays as the service has it") {
    // Reads the switch itself, since the checks below are about what it shows after an answer, not
    // about what was tapped.
    const auto isShownOn = [] {
        return engine::world().findByName("loginSwitch")->get<engine::Toggle>()->isOn;
    };
    openSchool({"Ida Lund"});
    enterTeacherMode();
    tap({"1a", "editPlayers", "pencil"});
    // The login's name is the student's without the space.
    CHECK(textOf("remoteUserName") == "IdaLund");
    // Kept because it must stop working once the login is off.
    const std::string first = textOf("remotePassword");

    // The switch has to go back when the service refuses, or it would show a login as off that
    // still works.
    play->cloud("failing");
    tap("loginSwitch");
    expectMessage("The login could not be turned off. It is still on.");
    CHECK(isShownOn());
    play->cloud("fine");
    // Saving and opening the editor again shows whether the new state was kept or merely
    // displayed.
    tap({"loginSwitch", "savePlayer", "pencil"});
    // The inner brackets are needed: doctest can't take an expression with && apart.
    CHECK((sees("loginOff") && !isShownOn()));
    CHECK_FALSE(
        await(user().services.FIBValidateRemoteLoginAndGetUserInformation("IdaLund", first)).Success());

    tap("loginSwitch");
    // Turning the login on again doesn't bring a readable password. Only a new one can be read,
    // and it is tried at the service below.
    CHECK(textOf("remotePassword") == "••••••••");
    tap({"newPassword", "Confirm"});
    CHECK(await(user().services.FIBValidateRemoteLoginAndGetUserInformation("IdaLund",
                                                                            textOf("remotePassword")))
              .Success());
}

TEST_CASE_FIXTURE(AtTheDesk, "students' logins get new passwords after their teacher's first one by mail") {
    // Counts on the order of the labels in the window, where the third is the first student's
    // password.
    const auto listedPassword = [] {
        return engine::world().findByName("logins")->getAll<engine::Label>().at(2)->text;
    };
    openSchool({"Ida"});
    enterTeacherMode();
    tap({"1a", "allLogins"});
    const std::string first = listedPassword();
    REQUIRE(await(user().services.forgotPassword("teacher@example.org")).Success());
    const std::string page = setPasswordByLetter("teacher's", "Another123");
    CHECK(page.find("each gets a new password") != page.npos);
    // The new password ends the session on this device too, so the teacher has to sign in again
    // before the restart.
    waitUntil([&] { return user().session.hasLapsed(); });
    REQUIRE(await(user().signIn.handleSignInButtonAlt("teacher@example.org", "Another123")).DidSignInWork());

    // Starts the app anew, so the list can't come from a page that was still open.
    pickUp("teacher's", startScreen);
    enterTeacherMode();
    tap({"1a", "allLogins"});
    const std::string second = listedPassword();
    // A new password in the list isn't enough: the service must refuse the old one and accept the
    // new one.
    for (const auto& [password, isGood] : {std::pair(first, false), {second, true}})
        CHECK(await(user().services.FIBValidateRemoteLoginAndGetUserInformation("Ida", password)).Success() ==
              isGood);
}

TEST_CASE_FIXTURE(AtTheDesk, "a student whose first password was lost on its way gets another") {
    // A service that does its work but loses the first answer with a password in it. The device
    // hears of a failure although the password has been changed.
    struct Forgetful : Backend::LocalCloud {
        using LocalCloud::LocalCloud;
        engine::Json call(const engine::CloudCaller& caller, const std::string& function,
                          const engine::Json& data) override {
            // The real call comes first. Throwing before it would test a request that never
            // arrived, which is another case.
            engine::Json answer = LocalCloud::call(caller, function, data);
            // exchange tells the old value and sets the new one in one step, so exactly one answer
            // is lost. Answers without a password don't use it up.
            if (answer.contains("password") && !hasLost.exchange(true))
                throw engine::CloudError(engine::CloudError::Code::Offline, "lost");
            return answer;
        }
        std::atomic<bool> hasLost = false;
    };
    openSchool({"Ida"});
    // Works on the same file, so the school made above is still there.
    engine::cloud().connect(
        std::make_shared<Forgetful>(engine::cloud().localFile, Backend::kelvaroProject()));
    enterTeacherMode();
    // The first try loses its answer and ends in a message; the second has to ask for another
    // password instead of listing none.
    tap({"1a", "allLogins", "Panel/Confirm", "allLogins"});
    const std::string listed = engine::world().findByName("logins")->getAll<engine::Label>().at(2)->text;
    CHECK(await(user().services.FIBValidateRemoteLoginAndGetUserInformation("Ida", listed)).Success());
    tap({"loginList/Panel/close", "Panel/Confirm", "allLogins"});
    // Once shown, a password isn't shown again: the list only says that it hasn't changed.
    CHECK(engine::world().findByName("logins")->getAll<engine::Label>().at(2)->text == "As before");

    // Another device has helped by now.
    engine::cloud().connect(
        std::make_shared<Forgetful>(engine::cloud().localFile, Backend::kelvaroProject()));
    // A copy, so it doesn't depend on what happens to the groups held by the user.
    const PlayerGroup group = *user().groups.TryGetPlayerGroupByName("1a");
    const auto ask = [&] {
        return await(user().services.FIBResetRemotePassword(group.memberIds().at(0), group.groupId));
    };
    // The new service loses this answer, so this device now has a password to ask for again.
    CHECK_FALSE(ask().Success());
    // Asks past this device's own bookkeeping, as another device would. The one loss is used up,
    // so this answer arrives.
    const auto wish =
        engine::cloud().call("resetRemotePassword",
                             {{"uid", user().session.fib_currentUserId()}, {"pid", group.memberIds().at(0)}});
    const std::string another = await(wish).at("password");
    tap({"loginList/Panel/close", "allLogins"});
    // Had the list asked for yet another password, the one given to the other device would no
    // longer work.
    CHECK(await(user().services.FIBValidateRemoteLoginAndGetUserInformation("Ida", another)).Success());
}

TEST_CASE_FIXTURE(AtTheDesk, "groups that were opened once on a tablet play there without the network") {
    openSchool({"Ida"});
    const PlayerGroup other = user().groups.CreateAndAddPlayerGroup("1b");
    await(user().groups.SavePlayerGroup(other));
    await(user().groups.CreateFirebaseUserPlayerGroupMember(other.groupId,
                                                            PlayerGroupStore::CreatePlayerGroupMember("Bo")));
    // Brings both groups with their members, of whom the loop below takes the first of each.
    await(user().groups.fetchAll());
    std::vector<std::string> playerIds;
    for (auto& [id, group] : user().groups.playerGroups) playerIds.push_back(group.memberIds().at(0));
    for (const std::string& id : playerIds) {
        user().SetCurrentPlayerId(id);
        user().SavePlayerProgress(
            [](PData& player) {
                // Two parts won make two stars, the number that the tablet must know at the end.
                player.SetJLevelProgress("Animals", 0, {1, 1});
            },
            {"jLevelProgresses"}, false);
        play->wait(2);
    }

    // The stars were won on the teacher's device, so the tablet can have them only from the
    // service.
    pickUp("tablet", "LoginScreen");
    signIn("teacher@example.org");
    // One visit to each group has to be enough to store its students and their progress.
    for (const char* group : {"1a", "1b"}) {
        tap({group, "backToGroups"});
        play->wait(2);
    }
    // The restart leaves the tablet with nothing but its stored data, and the service is away
    // before the first tap.
    pickUp("tablet", startScreen);
    play->cloud("away");
    tap({"1a", "Ida", "Panel/play"});
    waitFor("badge");
    // Both are checked though only Ida was opened, since Bo's group must have been stored as well.
    for (const std::string& id : playerIds) {
        user().SetCurrentPlayerId(id);
        CHECK(user().pdata().CalculateTotalStars() == 2);
    }
}

TEST_CASE_FIXTURE(AtTheDesk, "only the passcode opens teacher mode and a locked device") {
    openSchool({"Ida", "Bo"});
    tap("switchToTeacherMode");
    typePasscode("1111");
    expectMessage("Wrong passcode");
    CHECK_FALSE(sees("editGroups"));
    enterTeacherMode();
    // Going back to learning ends teacher mode, so the next entry needs the passcode again.
    tap("switchToLearning");
    CHECK_FALSE(sees("editGroups"));
    enterTeacherMode();
    // Changing tabs keeps the mode, whereas leaving the page ends it.
    tap({"accountTab", "groupsTab"});
    CHECK(sees("editGroups"));
    tap({"leaveProfile", "profileButton"});
    CHECK_FALSE(sees("editGroups"));

    tap({"1a", "Ida", "playLocked"});
    typePasscode("2468");
    waitFor("profileButton");
    // The lock has to outlast a restart, or closing the app would be a way out of it.
    pickUp("teacher's", startScreen);
    tap("Ida");
    CHECK_FALSE(sees("signOut"));
    play->cloud("away");
    tap("unlock");
    expectMessage(offline);
    play->cloud("fine");
    tap("unlockAndChange");
    // One digit off. The player stays locked, and no button is lost for the next try.
    typePasscode("2469");
    expectMessage("Wrong passcode");
    CHECK(user().IsLockedPlayer());
    tap("unlockAndChange");
    typePasscode("2468");
    // Unlocking to change also clears who is playing, so that the next child is chosen anew.
    CHECK_FALSE((user().IsLockedPlayer() || user().HasCurrentPlayerId()));
    pickUp("teacher's", startScreen);
    CHECK_FALSE(user().IsLockedPlayer());

    tap("leaveProfile");
    passGate();
    tap({"profileButton", "switchToTeacherMode", "forgotPasscode"});
    // Wrong in its last character only. The passcode can't be replaced without the account's
    // password.
    play->type("Secret124");
    submit();
    waitFor("The password you entered is incorrect.");
    fill("ownerPassword", password);
    submit();
    play->cloud("away");
    typePasscode("1357");
    submit();
    expectMessage(offline);
    play->cloud("fine");
    // Sends the same new passcode again: the failure left it on the page, so nothing is typed a
    // second time.
    submit();
    waitFor("editGroups");
    CHECK(await(user().services.ValidateUserPinCode("1357")).Value());

    // Static, so it would stay set for later tests if it weren't put back below.
    MultiGroupManagerScript::canShowRecent = true;
    tap({"groupsTab", "leaveProfile", "profileButton", "Recent"});
    MultiGroupManagerScript::canShowRecent = false;
    // Ida was opened in this test and Bo never was.
    CHECK((sees("Ida") && !sees("Bo")));
}

TEST_CASE_FIXTURE(AtTheDesk,
                  "a first passcode takes the place of none that another device has set meanwhile") {
    openSchool({"Ida"});
    // Writes to the service without this device's screens, as another device would.
    const auto set = [&](const char* code) {
        await(engine::cloud().call("updateUserData", {{"accountData", {{"pinCode", code}}}}));
    };
    set("");
    tap("switchToTeacherMode");
    passGate();
    set("2468");
    // Typed as a first passcode, on a page opened before the other device set one. It is therefore
    // compared with that one and refused, and the check at the end shows that it has overwritten
    // nothing.
    typePasscode("1111");
    submit();
    expectMessage("Wrong passcode");
    CHECK(await(user().services.ValidateUserPinCode("2468")).Value());
}

TEST_CASE_FIXTURE(AtTheDesk, "no child gets by the question who is playing without an answer") {
    // Tries every way out that a child has here: the button leads to the gate, escape leaves it, a
    // second escape brings it back, and closing it ends at the same question.
    const auto expectQuestion = [&] {
        waitFor("playerTiles");
        CHECK(saidToWhoWaits(*play) == "who-is-playing");
        tap("leaveProfile");
        play->press("escape");  // leaves the gate
        play->press("escape");
        waitFor("parentalGate");
        tap("parentalGate/Panel/close");
        CHECK(sees("playerTiles"));
    };
    // Without the service, the device must know by itself that the question is still open.
    const auto expectQuestionAlsoAfterRestart = [&] {
        expectQuestion();
        play->restart();
        play->cloud("away");
        play->open("LoadingScene");
        expectQuestion();
    };
    // doctest runs the whole test once for each subcase, with a new desk each time. Each must end
    // with Ida playing, because the checks at the end are shared.
    SUBCASE("at school, where each start asks") {
        openSchool({"Ida", "Bo"});
        tap({"1a", "Ida", "Panel/play"});
        waitFor("badge");
        pickUp("teacher's", "LoadingScene");
        expectQuestion();
        tap("Bo");
        // Bo is removed after being chosen but before playing. The tap on play must then lead back
        // to the question, with nobody as the current player.
        await(user().groups.fetchAll());
        const PlayerGroup* group = user().groups.TryGetPlayerGroupByName("1a");
        for (const std::string& id : group->memberIds())
            if (group->GetMember(id)->name == "Bo")
                await(user().groups.DeleteFirebaseUserPlayerGroupMember(group->groupId, std::string(id)));
        tap("Panel/play");
        play->wait(2);
        CHECK((sees("playerTiles") && !user().HasCurrentPlayerId()));
        tap({"Ida", "Panel/play"});
    }
    SUBCASE("at school, where a student's own login is an answer") {
        openSchool({"Ida"});
        await(user().groups.fetchAll());
        const PlayerGroup group = *user().groups.TryGetPlayerGroupByName("1a");
        const auto login =
            await(user().services.FIBCreateRemoteAccess(group.memberIds().at(0), group.groupId, "ida"))
                .Value();
        // The question stands open on the school's device when the student signs in, and the
        // sign-in alone has to close it.
        pickUp("teacher's", "LoadingScene");
        waitFor("leaveProfile");
        await(user().completion.SignInRemoteStudent(login.userName, login.password));
    }
    SUBCASE("in a family that has lost a player, also after a restart") {
        foundFamily("first", "mum@example.org");
        tap({"profileButton", "addPlayer"});
        passGate();
        typeName("Ida");
        tap("leaveProfile");
        // Done by hand, as if the player had been removed elsewhere. The message repeats the name
        // it is given, so "Leo" needn't have been a player.
        user().forgetPlayer(user().GetCurrentPlayerId());
        user().askWhoIsPlaying("Leo");
        expectMessage("Leo is no longer among the players. Who is playing?");
        expectQuestionAlsoAfterRestart();
        tap("Ida");
    }
    SUBCASE("in a family that signs in on another device, also after a restart") {
        foundFamily("first", "mum@example.org");
        tap({"profileButton", "addPlayer"});
        passGate();
        typeName("Ida");
        // A device that is new to the family can't know which of its children holds it.
        pickUp("second", "LoginScreen");
        signIn("mum@example.org");
        expectQuestionAlsoAfterRestart();
        tap("Ida");
    }
    waitFor("badge");
    CHECK(said(*play, 3) == "greeting");
    CHECK(user().GetCurrentPlayerName() == "Ida");
    // Once the question is answered, leaving needs no gate, unlike in the checks above.
    tap({"profileButton", "leaveProfile"});
    CHECK_FALSE(sees("parentalGate"));
}

TEST_CASE_FIXTURE(AtTheDesk, "a family's guest stays one until the app is closed") {
    foundFamily("first", "mum@example.org");
    tap({"profileButton", "addPlayer"});
    passGate();
    typeName("Ida");
    // Opens the start screen anew, since a guest must not turn into one of the children by a
    // change of scene.
    const auto expectGuest = [&] {
        play->open(startScreen);
        play->wait(3);
        CHECK((sees("Guest") && !sees("playerTiles") && user().IsGuestPlayer()));
    };
    const auto playAsGuest = [&] {
        tap({"logOut", "leaveProfile"});
        CHECK((sees("parentalGate") && sees("playerTiles")));  // no child becomes one by two taps
        passGate();
    };
    playAsGuest();
    expectGuest();
    tap({"profileButton", "accountTab"});
    // A guest has no name to edit, so the button for it is missing.
    CHECK((textOf("childName") == "Guest" && !sees("name/button")));
    tap("leaveProfile");

    SUBCASE("where the first child is taken to play") {
        // A restart ends the guest's stay, which is why all the steps to become one are taken
        // again.
        pickUp("first", "LoadingScene");
        playAsGuest();
    }
    SUBCASE("without the network") {
        play->restart();
        play->cloud("away");
        play->open("LoadingScene");
        // Here the question is open after the start, so there is nobody to log out first.
        tap("leaveProfile");
        passGate();
        play->cloud("fine");
    }
    expectGuest();
}

TEST_CASE_FIXTURE(AtTheDesk, "a family without players gives what it has won to the next one") {
    foundFamily("first", "mum@example.org");
    const auto earn = [&](int level) {
        user().SavePlayerProgress(
            [&](PData& player) {
                // Two of three parts are won, which gives two stars for a level.
                player.SetJLevelProgress("Animals", level, {true, true, false});
            },
            {"jLevelProgresses"}, false);
        play->wait(3);
    };
    const auto stars = [&] { return user().pdata().CalculateTotalStars(); };
    earn(0);
    for (const std::string name : {"Ida", "Bo"}) {
        CAPTURE(name);
        // Each round starts with one player, so the only pencil belongs to the one to be deleted:
        // first the child from the founding, then Ida.
        tap({"profileButton", "logOut", "leaveProfile"});
        passGate();
        play->open(startScreen);
        tap({"profileButton", "editPlayers"});
        passGate();
        tap({"pencil", "deletePlayer", "Delete", "ManageProfilesBack"});
        // The deleted player's stars don't pass to the guest.
        CHECK((user().IsGuestPlayer() && stars() == 0));
        earn(1);
        tap("addPlayer");
        // The gate doesn't have to come here, so it is passed only if it shows.
        if (sees("parentalGate")) passGate();
        typeName(name);
        play->wait(3);
        // Two stars, not four: the new player gets what was won since the deletion. In the second
        // round this also shows that Ida took hers along and left none behind for Bo.
        CHECK((user().GetCurrentPlayerName() == name && stars() == 2));
        play->open(startScreen);
    }
}

TEST_CASE_FIXTURE(AtTheDesk, "a parent who adds the child that has played all along gives it the name") {
    foundFamily("first", "mum@example.org");
    const std::string played = user().GetCurrentPlayerId();
    tap({"profileButton", "addPlayer"});
    passGate();
    // Not by typeName, which would answer the question with Cancel.
    play->type("Mia");
    submit();
    waitFor(whoHasPlayed("Mia"));
    play->press("escape");  // is no answer
    settle();
    CHECK((!sees("Panel/Confirm") && fieldNamed("playerEditor").text == "Mia"));
    submit();
    waitFor(whoHasPlayed("Mia"));
    tap("Panel/Confirm");
    waitUntil([&] { return user().GetCurrentPlayerName() == "Mia"; });
    // The same id means that the child was renamed and keeps its progress; a new player would have
    // another one.
    CHECK(user().IsCurrentPlayerId(played));
    tap("addPlayer");
    typeName("Tom");
    waitFor("Tom");
    // The old name is gone, so there are two children and not three.
    CHECK((sees("Mia") && !sees("Player")));
}

TEST_CASE_FIXTURE(AtTheDesk, "a school with a dashboard edits there") {
    openSchool({});
    // Must be set before the tap, which decides by it whether to edit here or there.
    const_cast<KelvaroLinksSO&>(KelvaroLinksSO::get()).dashboardPage = "https://example.org/dashboard";
    tap({"1a", "editPlayers"});
    // The address may be opened only after the gate, so a child's tap alone doesn't leave the app.
    CHECK(engine::device().openedUrls.empty());
    passGate();
    CHECK(engine::device().openedUrls == std::vector<std::string>{"https://example.org/dashboard"});
    CHECK_FALSE(sees("ManageProfilesBack"));
}

TEST_CASE_FIXTURE(AtTheDesk, "a child who taps everything on the players' page changes no account") {
    SUBCASE("of a school") {
        openSchool({"Ida"});
        tap("1a");
    }
    SUBCASE("of a family") {
        foundFamily("first", "mum@example.org");
        tap("profileButton");
    }
    // Joins what the service holds of groups and members into one text, so that any change shows
    // without the test knowing what it might be.
    const auto groupsNow = [&] {
        return await(user().session.GetOwnerReference(CloudNodes::groups).get()).value.dump() +
               await(user().session.GetOwnerReference(CloudNodes::groupMembers).get()).value.dump();
    };
    const std::string before = groupsNow();
    // Several rounds, because a tap may bring up things that weren't there to be tapped before.
    for (int round = 0; round < 4; ++round) {
        play->tapEverything({"leaveProfile", "accountTab", "toolsTab", "player"});
        for (const char* window : {"playerEditor", "groupEditor", "loginList", "pencil"})
            CHECK_FALSE(sees(window));
    }
    CHECK(groupsNow() == before);
    CHECK(user().IsUserSignedIn());
}
