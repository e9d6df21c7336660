/*
 * Plays whole stories on simulated tablets that share one cloud, and checks that stars, tokens,
 * names and paintings end up with the right child. A case signs up or plays without an account,
 * wins stars with earn, changes tablets with pickUp, signs in there, lets simulated time pass with
 * settle and then counts. The current tablet, the signed-in user and the service's database are
 * shared state of the fixture, so the order of the steps is the story itself. Expected totals add
 * up the best result of each level, which is why the cases choose their level numbers with care.
 * Subcases rerun their case from the top, with a fresh fixture.
 */
#include "challenges/profiles/JUserManager.h"
#include "courses/map/LevelLocationScript.h"
#include "courses/map/MapManagerScript.h"
#include "engine/scene/Template.h"
#include "playerdata/records/RecordMerge.h"
#include "service/store/Sqlite.h"
#include "shared/AdultNotices.h"
#include "shared/CloudNodes.h"
#include "tests/sync/Home.h"

using namespace Kelvaro;

TEST_CASE_FIXTURE(Home, "what was played before signing up goes to the first child, on every device") {
    // Tokens have to travel like stars. The 7 set here, before there is an account, are expected
    // on the second tablet after its sign-in.
    player().SetKelvaroTokens(7);
    earn(0, 3);
    signUp();
    CHECK(user().IsFamilyAccount());
    const std::string child = user().GetCurrentPlayerId();
    REQUIRE(child != "");
    CHECK(stars() == 3);
    earn(1, 2);
    CHECK(user().verifySavedProgress());

    pickUp("second");
    // The visitor's star must stay apart from the family's: after the sign-in the child has 3 + 2
    // = 5, not 6, and after the logout the tablet shows the visitor's 1 again. Signing in to an
    // existing account takes nothing along, unlike signing up.
    earn(9, 1);  // by a visitor
    signIn();
    CHECK(user().GetCurrentPlayerId() == child);
    CHECK(user().GetCurrentPlayerName() == "Player");
    CHECK(stars() == 5);
    CHECK(player().kelvaroTokens == 7);
    user().logout();
    CHECK(stars() == 1);
}

TEST_CASE_FIXTURE(Home, "two devices play offline and come back in either order") {
    signUp();
    pickUp("second");
    signIn();
    pickUp("first", "away");
    earn(0, 3);
    earn(1, 1);
    pickUp("second", "away");
    // Level 1 is won on both tablets, with 1 star on the first and 2 on the second. The better
    // result counts, so the total is 3 + 2 + 1 = 6, where adding up would give 7.
    earn(1, 2);
    earn(2, 1);
    // One tablet comes back twice, because on its first return it can't know what the other still
    // holds. The first of the three visits is therefore not checked. The second visitor finds both
    // results in the cloud, and the third visit shows that they also reach the tablet that came
    // first.
    std::vector<std::string> order{"first", "second", "first"};
    SUBCASE("the first one first") {}
    SUBCASE("the second one first") { order = {"second", "first", "second"}; }
    pickUp(order[0]);
    for (const std::string& name : {order[1], order[2]}) {
        pickUp(name);
        CHECK(stars() == 6);
    }
    // The group's member list carries a star total of its own beside the player's record, and it
    // has to follow the merge too. The family has just the one child from the sign-up, so front()
    // is that child.
    const std::string family = user().groups.TryGetFamilyPlayerGroupId();
    const auto members = await(user().session.GetOwnerReference("users-groupMembers").child(family).get());
    CHECK(members.value.front().at("totalStars_fablink") == 6);
}

TEST_CASE_FIXTURE(Home, "a tablet that was set up from a copy of another one costs no token") {
    // Each win brings 5 tokens and one star on a level of its own, so a lost or doubled win shows
    // in both numbers.
    const auto win = [&](int level) {
        player().SetKelvaroTokens(player().kelvaroTokens + 5);
        earn(level, 1);
    };
    signUp();
    win(0);
    // The app is closed before its folder is copied, so that the copy is taken from files at rest.
    // Symbolic links are copied as links, not followed.
    tablet.reset();
    std::filesystem::copy(
        folder() / "first", folder() / "copy",
        std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
    pickUp("first");
    cloud("away");
    win(1);
    pickUp("copy");
    // Both tablets now stand at 10 tokens, 5 of them common and 5 won separately, and both come
    // from the same files. Taking the larger count would leave 10, and adding the counts would
    // give 20. Only counting the shared 5 once and each later gain once gives the 15 expected
    // below.
    win(2);
    for (const char* name : {"first", "copy"}) {
        pickUp(name);
        CHECK((stars() == 3 && player().kelvaroTokens == 15));
    }
}

TEST_CASE_FIXTURE(Home, "a change of player costs no star, whatever the cloud does") {
    signUp();
    const std::string ida = addChild("Ida"), bo = addChild("Bo");
    pickUp("second");
    signIn();
    pick(ida);
    earn(0, 3);
    pickUp("first");
    SUBCASE("a late answer goes to the child it was asked for") {
        cloud("slow");
        user().SetCurrentPlayerId(ida);
        // One second is too short for the slow answer, so the request for Ida is still under way
        // when Bo is chosen. Were its result applied to whoever is current, Bo would show Ida's 3
        // stars.
        settle(1);
        user().SetCurrentPlayerId(bo);
        settle(8);
        CHECK(stars() == 0);
        // With the cloud away, the 3 stars can come from nowhere but this tablet. The late answer
        // has thus been stored for Ida, although Bo was playing when it arrived.
        cloud("away");
        pick(ida);
        CHECK(stars() == 3);
        CHECK(player().studentsName == "Ida");
    }
    SUBCASE("a read that fails overwrites nothing, and who has left is still sent") {
        cloud("failing");
        pick(ida);
        // The read has failed, so this tablet knows of 1 star for Ida while the cloud has 3.
        // Sending the 1 as her whole record would lose the 3. After the next pickUp the cloud must
        // have 3 + 1 = 4, sent while Bo is the current player, whose own count stays 0.
        earn(1, 1);
        pick(bo);
        pickUp("first");
        CHECK(await(nodeOf(ida).get()).value.at("userTotalStars") == 4);
        CHECK(stars() == 0);
    }
}

TEST_CASE_FIXTURE(
    Home, "with a service that takes eight seconds for each answer a family is founded, and stars come") {
    const auto slowDown = [] { engine::cloud().conditions.answersAfter = 8; };
    slowDown();
    signUp();
    // Founding a family takes several requests that wait for one another, at 8 seconds an answer.
    // 90 seconds leave room for eleven in a row.
    settle(90);
    CHECK(user().IsFamilyAccount());
    CHECK(user().HasCurrentPlayerId());
    earn(0, 3);
    settle(60);
    pickUp("second");
    slowDown();
    signIn();
    settle(60);
    CHECK(stars() == 3);
}

TEST_CASE_FIXTURE(Home, "signing out keeps what hasn't reached the cloud, even while another family plays") {
    signUp();
    cloud("away");
    earn(0, 2);
    // The 2 stars have not been sent when the account is left. They must stay on the tablet under
    // that account, invisible to the guest and to the neighbour's family, until its owner signs in
    // again. The second tablet at the end proves that they were then sent.
    user().logout();
    CHECK(stars() == 0);
    cloud("fine");
    signUp("neighbour@example.org");
    CHECK(stars() == 0);
    signIn();
    CHECK(stars() == 2);
    pickUp("second");
    signIn();
    CHECK(stars() == 2);
}

TEST_CASE_FIXTURE(Home, "a service that goes back to a backup gets from the devices what it lacks") {
    signUp();
    const std::string ida = user().GetCurrentPlayerId(), bo = addChild("Bo");
    earn(0, 1);
    // The backup holds Ida's first star and nothing of Bo's. Whatever the subcases win after this
    // line is missing from the restored service and has to come from a tablet.
    backUpService();
    const auto goBack = [&] {
        restoreService();
        pickUp("first");
    };
    SUBCASE("of all its players") {
        earn(1, 3);
        pick(bo);
        earn(2, 2);
        pick({});  // a guest
        earn(3, 1);
        goBack();
        pick(ida);
        settle(4);
        pickUp("second");
        signIn();
        // Ida has 1 from the backup plus 3 won later. The guest of the account has an empty player
        // id and is still expected on the second tablet, so the restored play isn't limited to
        // named children.
        for (auto& [player, stars] : {std::pair(ida, 4), {bo, 2}, {std::string(), 1}}) {
            pick(player);
            // The loop's own variable hides the fixture's method of the same name, hence this->.
            CHECK(this->stars() == stars);
        }
    }
    SUBCASE("also of who first played after it, but not of who was deleted before") {
        const std::string eve = addChild("Eve");
        pick(eve);
        earn(0, 1);
        pickUp("second");
        signIn();
        CHECK(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(
                  user().groups.TryGetFamilyPlayerGroupId(), eve)) == "");
        // This later backup already knows of Eve's deletion, but the first tablet hasn't been
        // picked up since and still holds her star. When it refills the service with what that
        // lacks, it must give back Bo's 2 stars and not Eve.
        backUpService();
        pick(bo);
        earn(2, 2);
        restoreService();
        for (const char* name : {"first", "second", "third"}) {
            pickUp(name);
            if (!user().IsUserSignedIn()) signIn();
            settle(4);
        }
        pick(bo);
        CHECK(stars() == 2);
        CHECK_FALSE(user().groups.GetMemberInAnyPlayerGroups(eve));
        CHECK(await(nodeOf(eve).get()).value.is_null());
    }
    SUBCASE("also while the app runs") {
        user().AddSceneType(UserManagerScript::MAINSCREEN);
        pick(bo);
        earn(2, 2);
        settle(4);
        // Removing the node stands for a service that loses a record under a running app. Nothing
        // new is won afterwards, so the tablet has to notice the loss by itself and send the 2
        // stars again.
        await(nodeOf(bo).remove());
        settle(4);
        CHECK(await(nodeOf(bo).get()).value.value("userTotalStars", 0) == 2);
    }
    SUBCASE("also when it knows the session no more, and others have played there since") {
        // Signing out and in again makes a session younger than the backup, one that the restored
        // service doesn't know. The tablet is therefore signed out after goBack, but it keeps
        // showing 1 + 3 = 4 stars, and a neighbour's account in between must not take them.
        user().logout();
        signIn();
        earn(1, 3);
        goBack();
        CHECK((!user().IsUserSignedIn() && stars() == 4));
        signUp("neighbour@example.org");
        signIn();
        CHECK(stars() == 4);
    }
}

TEST_CASE_FIXTURE(Home, "another device's change waits until the game is over") {
    signUp();
    earn(0, 1);
    // The save time lies far in the future so that the change counts as newer than this tablet's
    // own save. Without that, a missing key could just mean that the older record lost.
    await(nodeOf(user().GetCurrentPlayerId())
              .update({{"collectedKeys", Json::array({"gold"})}, {"lastSaveTime", "2040-01-01T00:00:00Z"}}));
    settle(3);
    CHECK_FALSE(player().HasCollectedKey("gold"));
    // Entering the map marks the end of a game. Before that, the change may have arrived but must
    // not show in the player's data.
    user().AddSceneType(UserManagerScript::MAP);
    settle(1);
    CHECK(player().HasCollectedKey("gold"));
}

TEST_CASE_FIXTURE(Home, "the start screen and a map show another device's stars within two seconds") {
    signUp();
    earn(0, 1);
    const auto node = nodeOf(user().GetCurrentPlayerId());
    const auto winElsewhere = [&](const char* level, const char* time) {
        // The level is sent before the save time, and only the latter is awaited. A tablet that is
        // alerted by the new time thus finds the stars already there. Setting star1 and star2
        // makes two stars, which takes the start screen from 1/24 to 3/24.
        node.child("jLevelProgresses").child("Animals").child(level).set({{"star1", 1}, {"star2", 1}});
        await(node.child("lastSaveTime").set(time));
        settle(2);
    };
    tablet->play.open("StartSelectionScreen_Current");
    settle(0.5);
    tablet->play.see("1/24");
    winElsewhere("l_1", "2040-01-01T00:00:00Z");
    tablet->play.see("3/24");

    tablet->play.open("Map_Animals");
    settle(0.5);
    winElsewhere("l_2", "2041-01-01T00:00:00Z");
    const auto& map = *engine::world().find<MapManagerScript>();
    CHECK(map.nodes().at(2)->levelStarCount == 2);
}

TEST_CASE_FIXTURE(Home, "a reset isn't undone by a device that still has the stars") {
    signUp();
    const std::string ending = "_pid_" + user().GetCurrentPlayerId() + ".png";
    const std::string painting = "S_Animals" + ending, newPainting = "S_Food" + ending;
    tablet->put(painting, "a painting");
    earn(0, 3);
    pickUp("second");
    signIn();
    user().resetPlayerInUse();
    earn(1, 1);
    CHECK(stars() == 1);
    pickUp("first", "away");
    tablet->put(newPainting, "a painting");
    // This save is made after the reset, by a tablet that hasn't heard of it and still has 3
    // stars. Being the later save must not be enough to bring them back: once the cloud answers,
    // the star won after the reset is all that counts.
    user().SaveMuteBackgroundSound(true);
    cloud("fine");
    CHECK((stars() == 1 && tablet->has(painting)));  // no game is disturbed
    // The stars follow the reset at once, but the old painting is removed only here, outside a
    // game.
    user().AddSceneType(UserManagerScript::MAP);
    settle(1);
    CHECK_FALSE(tablet->has(painting));
    CHECK(tablet->has(newPainting));  // that was made since this tablet last heard of her
}

TEST_CASE_FIXTURE(Home, "whoever starts anew leaves behind what was won before there was an account, too") {
    const std::string painting = "S_Animals_pid_.png";
    tablet->put(painting, "a painting");
    player().SetKelvaroTokens(30);
    earn(0, 3);
    signUp();
    const std::string first = user().GetCurrentPlayerId(), sibling = addChild("Bo");
    pick(sibling);
    earn(0, 1);
    // Bo's new start clears Bo alone. The play from before the account went to the first child, so
    // it must still be noted as hers, or her own reset further down would leave it behind.
    user().resetPlayerInUse();  // has taken nothing along
    CHECK(user().hasTakenPlay(first));
    pick(first);
    settle();
    SUBCASE("here") { user().resetPlayerInUse(); }
    SUBCASE("on another device") {
        pickUp("second");
        signIn();
        pick(first);
        CHECK(stars() == 3);
        user().resetPlayerInUse();
        settle();
        pickUp("first");
        pick(first);
        settle();
    }
    // Signing up leaves the play without an account in place beside the child's. A reset of that
    // child must therefore clear both: her own stars, and after the logout also the 3 stars, the
    // 30 tokens and the painting that were made before. This holds as well if the reset came from
    // another tablet.
    CHECK(stars() == 0);
    user().logout();
    CHECK((stars() == 0 && player().kelvaroTokens == 0 && !tablet->has(painting)));
    CHECK(user().familiesWithPlay({}).empty());
}

TEST_CASE_FIXTURE(Home,
                  "what a child makes after a new start stays, however late other tablets hear of that") {
    signUp();
    const std::string ending = "_pid_" + user().GetCurrentPlayerId() + ".png";
    const std::string painting = "S_Animals" + ending, newPainting = "S_Food" + ending;
    tablet->put(painting, "a painting");
    // The tablet gets in touch with the cloud while it has just the first painting. That is the
    // line between old and new: what is put there later, before it hears of the reset, has to
    // survive.
    user().sync.FIBStartPlayerSync();
    settle();
    pickUp("second");
    signIn();
    cloud("away");
    user().resetPlayerInUse();
    settle();
    pickUp("first");
    tablet->put(newPainting, "a painting");
    earn(0, 1);
    // The second tablet was offline during the reset and delivers it only now, after the first has
    // made a new painting and won a star.
    pickUp("second");
    pickUp("first");
    user().AddSceneType(UserManagerScript::MAP);
    settle();
    CHECK_FALSE(tablet->has(painting));
    // The painting has the same name and content as the one just removed. One reset may remove it
    // once; if it were applied again at the next visit to the map, this new file would vanish.
    tablet->put(painting, "a painting");  // the very same once more
    pickUp("first");
    user().AddSceneType(UserManagerScript::MAP);
    settle();
    CHECK((tablet->has(painting) && tablet->has(newPainting)));
}

TEST_CASE_FIXTURE(
    Home, "what was made without an account goes along to the first family's first child, and stays too") {
    const std::string nobodys = "S_Animals_pid_.png";
    tablet->put(nobodys, "a painting");  // by a child who has won nothing yet
    const auto hasCopy = [&] { return tablet->has("S_Animals_pid_" + user().GetCurrentPlayerId() + ".png"); };
    signUp();
    CHECK(hasCopy());
    user().logout();
    // The file gets another time, so its time can't tell whether it was given away already. The
    // second family must go without a copy all the same, while the original stays for whoever
    // plays without an account.
    last_write_time(tablet->file(nobodys), {});  // as a backup brings it back
    signUp("dad@example.org");
    CHECK_FALSE(hasCopy());
    CHECK(tablet->has(nobodys));
}

TEST_CASE_FIXTURE(Home, "what an earlier version gave to the first family goes to no second one") {
    const std::string nobodys = "S_Animals_pid_.png";
    earn(0, 3);
    tablet->put(nobodys, "a painting");
    // The setting is the mark of an earlier version that the play here has gone to some family. It
    // names no level or file, so all that is there counts as given: the second family starts with
    // 0 stars and without a copy, and the original stays.
    engine::settings().setText("playTakenTo", "somebody");
    pickUp("first");
    signUp("dad@example.org");
    CHECK(stars() == 0);
    CHECK_FALSE(tablet->has("S_Animals_pid_" + user().GetCurrentPlayerId() + ".png"));
    CHECK(tablet->has(nobodys));
}

TEST_CASE_FIXTURE(Home,
                  "who signs up again after a deletion elsewhere gets back what came along the first time") {
    earn(0, 3);
    signUp();
    user().logout();
    // Level 0 went to the first family, so this win on level 1 is all that is left for the next.
    // Dad's child gets 2 stars, not 5.
    earn(1, 2);
    signUp("dad@example.org");
    CHECK(stars() == 2);
    user().logout();
    pickUp("second");
    signIn();
    REQUIRE(errorOf(user().services.FIBDeleteUserAndData()) == "");
    pickUp("first");
    // The address is spelled with a capital here and still has to be recognised as the one from
    // before. The 3 stars of level 0 come back to it and the 2 given to dad's family do not. Her
    // reset then takes those 3 from the play without an account too, where 5 - 3 = 2 remain.
    signUp("Mum@example.org");
    CHECK(stars() == 3);
    user().resetPlayerInUse();
    user().logout();
    CHECK(stars() == 2);
}

TEST_CASE_FIXTURE(Home, "no mascot wears what went with a child who has started anew") {
    player().customizePirla[0] = 2;
    earn(0, 3);
    signUp();
    user().logout();
    earn(1, 1);
    CHECK(player().customizePirla[0] == 2);
    signIn();
    user().resetPlayerInUse();
    // The star from level 1 was won after the sign-up and never belonged to that child, so it
    // survives her reset. The choice in customizePirla dates from before it and falls back to 0.
    user().logout();
    CHECK((stars() == 1 && player().customizePirla[0] == 0));
}

TEST_CASE_FIXTURE(Home,
                  "a login that goes on without an account loses nothing to an earlier new start there") {
    pickUp("second");
    signUp();
    earn(0, 2);
    pickUp("first");
    earn(0, 3);
    // This reset concerns what was played here without an account, 3 stars on level 0. The account
    // has 2 on the same level. When its play is kept without the account, the old reset must not
    // swallow those 2: with the star from level 1 that makes 3, and 4 would mean that the cleared
    // 3 had come back.
    user().resetPlayerInUse();
    earn(1, 1);
    signIn();
    user().keepWithoutAccount();
    user().logout();
    CHECK(stars() == 3);
}

TEST_CASE_FIXTURE(Home, "a whole class plays on a tablet without the network, after it was online once") {
    const std::string group = foundSchool();
    std::vector<std::string> pupils;
    // The pupils win on levels 0 to 11, with 1, 2 and 3 stars in turn, so a record that went to
    // the wrong neighbour shows. Number 5, for example, has 1 + 5 % 3 = 3.
    for (int nr = 0; nr < 12; ++nr) {
        pupils.push_back(addChild("Pupil", group));
        user().SetCurrentPlayerId(pupils.back());
        earn(nr, 1 + nr % 3);
    }
    pickUp("second");
    signIn("teacher@example.org");
    user().SetCurrentPlayerGroupId(group);
    // The members are fetched while the network is there, and the time that follows lets their
    // records arrive. None of the twelve is opened on this tablet before it goes offline.
    await(user().groups.FetchPlayerGroupMembers(group));
    settle(5);
    pickUp("second", "away");
    for (int nr = 0; nr < 12; ++nr) {
        pick(pupils[nr]);
        CHECK(stars() == 1 + nr % 3);
        // Level 12 is one that no pupil has won so far, so everyone has something unsent when the
        // cloud returns. It is won after the check, which would otherwise be one too high.
        earn(12, 1);
    }
    cloud("fine");
    settle(5);
    for (const std::string& pupil : pupils) CHECK(user().isSent(pupil));
}

TEST_CASE_FIXTURE(Home, "a session that the service ends throws no child out") {
    signUp();
    const std::string ida = user().GetCurrentPlayerId();
    earn(0, 1);
    startScreensWanted = 0;
    // The service ends the session, not the player. The child goes on playing unsigned, no start
    // screen may be asked for, and the 1 + 2 stars must survive a restart and be joined by 3 more
    // before an adult signs in again.
    endSessions("mum@example.org");
    earn(1, 2);
    settle(3);
    CHECK((!user().IsUserSignedIn() && user().IsCurrentPlayerId(ida) && startScreensWanted == 0));
    pickUp("first");
    CHECK((user().IsCurrentPlayerId(ida) && user().IsFamilyAccount() && stars() == 3));
    earn(2, 3);
    signIn();
    CHECK((user().IsCurrentPlayerId(ida) && stars() == 6));
    pickUp("second");
    signIn();
    CHECK(stars() == 6);
}

TEST_CASE_FIXTURE(Home,
                  "where another device has deleted the account, it is said, and the children play on") {
    earn(0, 2);
    signUp();
    earn(1, 3);
    pickUp("second");
    signIn();
    REQUIRE(errorOf(user().services.FIBDeleteUserAndData()) == "");
    pickUp("first", "away");
    // Without the cloud the tablet can't know of the deletion and must not claim it. Only an
    // answer from the service may turn a failed connection into a deleted account.
    CHECK_FALSE(user().services.isAccountGone());
    cloud("fine");
    settle(5);
    CHECK((user().session.hasLapsed() && stars() == 5));
    CHECK(AdultNotices::find()->about("session").find("has been deleted") != std::string::npos);
    user().logout();
    settle();
    CHECK(AdultNotices::find()->about("session") == "");
    // After the logout the family's play is gone from the tablet, leaving the 2 stars from before
    // the sign-up. As the account that took them no longer exists, they are free to go to the next
    // family.
    CHECK((user().familiesWithPlay({}).empty() && stars() == 2));
    signUp("dad@example.org");
    CHECK(stars() == 2);
}

TEST_CASE_FIXTURE(Home,
                  "adults hear that the service has no room left for the account, as long as that is so") {
    signUp();
    const auto leaveRoom = [&](const char* isFull) {
        // The statement writes straight into the service's database and touches every row of
        // purses. SQLite turns the bound text into a number for the shift, so "1" becomes
        // 1073741824 bytes and "0" stays 0.
        Kelvaro::Backend::Sqlite(folder() / "cloud.sqlite")
            .run("UPDATE purses SET bytes = ? << 30", {isFull});
    };
    leaveRoom("1");
    earn(2, 3);
    settle(3);
    CHECK(AdultNotices::find()->about("room").find("no room left") != std::string::npos);
    CHECK(stars() == 3);
    leaveRoom("0");
    // Nothing is won after room is made. The 3 stars that reach the cloud are thus the refused
    // save, sent once more by the tablet itself, and the notice goes with it.
    settle(8);
    CHECK(AdultNotices::find()->about("room") == "");
    CHECK(await(nodeOf(user().GetCurrentPlayerId()).child("userTotalStars").get()).value == 3);
}

TEST_CASE_FIXTURE(Home, "a player who is deleted on one device is gone on the others, and stays so") {
    signUp();
    const std::string first = user().GetCurrentPlayerId(), ida = addChild("Ida");
    pickUp("second");
    signIn();
    pick(ida);
    earn(0, 3);
    // The path is that of the current player, so it has to be read while Ida is still playing.
    const std::string file = user().CurrentLocalUserPlayerFilePath();
    const std::string painting = "S_Animals_pid_" + ida + ".png";
    const std::string older = "S_Animals.previous2_pid_" + ida + ".png";  // an earlier version kept such ones
    for (const std::string& kept : {painting, older}) tablet->put(kept, "a painting");
    pickUp("first");
    CHECK(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(user().groups.TryGetFamilyPlayerGroupId(),
                                                                    ida)) == "");
    pickUp("second", "away");
    // Ida is already deleted, but this tablet is offline and wins 3 more stars for her. Sending
    // them must not create her record anew, which the last check makes sure of.
    earn(1, 3);
    cloud("fine");
    CHECK(user().IsCurrentPlayerId(ida));  // no game is broken off
    user().AddSceneType(UserManagerScript::MAP);
    settle(2);
    CHECK((!user().HasCurrentPlayerId() && user().asksWhoIsPlaying && user().playerGone == "Ida"));
    CHECK_FALSE((tablet->has(file) || tablet->has(painting) || tablet->has(older)));
    CHECK(await(nodeOf(ida).get()).value.is_null());
}

TEST_CASE_FIXTURE(Home, "students who were added after the backup come back from the tablets") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    user().SetCurrentPlayerGroupId(group);
    backUpService();
    const std::string bo = addChild("Bo", group);
    pick(bo);
    earn(0, 2);
    // The restored service will be wrong in two ways: it has Ida again and lacks Bo. The list
    // fetched next is the newest one that the tablet knows, and Bo has to be brought back from it.
    CHECK(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(group, ida)) == "");
    await(user().groups.FetchPlayerGroupMembers(group));
    restoreService();
    pickUp("first");
    settle(8);
    pickUp("second");
    signIn("teacher@example.org");
    settle(3);
    REQUIRE(user().groups.GetMemberInAnyPlayerGroups(bo));
    pick(bo);
    CHECK(stars() == 2);
}

TEST_CASE_FIXTURE(Home, "a student's stars outlast a login that a restored service doesn't know") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    // The backup knows Ida but none of her logins. After the restore a new login is made for the
    // same child, and the tablet at home has to find the 3 stars that it stored under the old one.
    backUpService();
    const auto playAtHome = [&] {
        pickUp("first");
        const auto login = await(user().services.FIBCreateRemoteAccess(ida, group, "ida")).Value();
        pickUp("at home");
        REQUIRE(errorOf(user().completion.SignInRemoteStudent(login.userName, login.password)) == "");
    };
    playAtHome();
    earn(0, 3);
    restoreService();
    playAtHome();
    CHECK(stars() == 3);
    pickUp("first");
    pick(ida);
    CHECK(stars() == 3);
}

TEST_CASE_FIXTURE(Home, "a name that a teacher corrects reaches whoever plays under it") {
    const std::string group = foundSchool(), ida = addChild("Iad", group);
    pickUp("second");
    signIn("teacher@example.org");
    user().SetCurrentPlayerGroupId(group);
    await(user().groups.FetchPlayerGroupMembers(group));
    pick(ida);
    CHECK(player().studentsName == "Iad");
    // The name changes in the group's member list alone, not in the player's own record. It still
    // has to reach the child who is playing.
    await(user()
              .session.GetOwnerReference("users-groupMembers")
              .child(group)
              .child(ida)
              .child("name")
              .set("Ida"));
    settle(3);
    CHECK(player().studentsName == "Ida");
}

TEST_CASE_FIXTURE(Home, "a switch of the account that another device turns is turned here too") {
    signUp();
    settle(3);
    const auto later = [](double seconds) { return engine::Time::date.plus(seconds).text(); };
    await(user()
              .session.GetCurrentUserReference()
              .child(CloudNodes::userData)
              .update({{"sendKelvaroNewsAllowed", true}, {"lastSaveTime", later(60)}}));
    user().AddSceneType(UserManagerScript::MAINSCREEN);
    settle(4);
    CHECK(user().udata().sendKelvaroNewsAllowed);
}

TEST_CASE_FIXTURE(Home, "what was played without an account goes into one account, with the paintings") {
    player().SetStudentsName("Mia");
    earn(0, 3);
    tablet->put("S_Animals_pid_.png", "a painting");
    signUp();
    CHECK((stars() == 3 && user().GetCurrentPlayerName() == "Mia"));
    CHECK(tablet->read("S_Animals_pid_" + user().GetCurrentPlayerId() + ".png") == "a painting");
    const std::string sibling = addChild("Bo");
    pick(sibling);
    // Bo took nothing along, so forgetting Bo must leave the earlier play untouched and still
    // noted as given. Otherwise the 3 stars would be missing after the logout, or the neighbour
    // would get them as well.
    user().forgetPlayer(sibling);
    user().logout();
    CHECK((stars() == 3 && tablet->has("S_Animals_pid_.png")));
    signUp("neighbour@example.org");
    CHECK(stars() == 0);
}

TEST_CASE_FIXTURE(Home, "a family that goes again leaves a child without an account the tokens they had") {
    const auto change = [this](const std::function<void(PData&)>& gain) {
        user().SavePlayerProgress(gain, {"kelvaroTokens"}, false);
        settle();
    };
    change([](PData& child) { child.kelvaroTokens = 3; });
    signUp();
    user().logout();
    change([](PData& child) {
        child.AddBoughtKelvaroStoreItem("hat");
        // The hat costs 2 of the 3 tokens, which the first family has already taken along. The
        // neighbour's child therefore has to start with 0 tokens, not with what is left over.
        RecordMerge::buy(child, "hat", 2);
    });
    signUp("neighbour@example.org");
    CHECK(player().kelvaroTokens == 0);
    SUBCASE("where it had what was bought with them") {
        user().resetPlayerInUse();
        user().logout();
        settle();
        CHECK_FALSE(player().HasBoughtKelvaroStoreItem("hat"));
        // The neighbour's new start takes the hat away, since it was bought after the first family
        // had its share. The 2 tokens paid for it return to the child without an account, who has
        // the full 3 again.
        CHECK(player().kelvaroTokens == 3);
    }
    SUBCASE("and where they have been spent, none to the next family") {
        user().logout();
        signIn();
        user().resetPlayerInUse();
        user().logout();
        signUp("third@example.org");
        CHECK(player().kelvaroTokens == 0);
    }
}

TEST_CASE_FIXTURE(Home,
                  "a tablet that goes back to a backup takes no token away that its children got later") {
    const auto get = [this](int tokens) {
        user().SavePlayerProgress([=](PData& child) { child.kelvaroTokens += tokens; }, {"kelvaroTokens"},
                                  false);
        settle();
    };
    const auto files = folder() / "first/files", backup = folder() / "backup";
    signUp();
    REQUIRE(user().HasCurrentPlayerId());
    get(5);
    tablet.reset();
    // The backup is taken at 5 tokens. The tablet then gets 4 and goes on to 9, is set back to 5
    // and gets 3 offline, which makes 8. Taking the larger count would give 9 and lose the last 3,
    // so the gains must be told apart: 5 + 4 + 3 = 12.
    std::filesystem::copy(files, backup, std::filesystem::copy_options::recursive);
    pickUp("first");
    get(4);
    tablet.reset();
    std::filesystem::remove_all(files);
    std::filesystem::rename(backup, files);
    pickUp("first", "away");
    get(3);
    cloud("fine");
    CHECK(player().kelvaroTokens == 12);
}

TEST_CASE_FIXTURE(Home, "a lost index gives no account what another one has won") {
    signUp();
    earn(0, 3);
    user().logout();
    settle();
    tablet.reset();
    // The .previous file has to go too, or the index could be restored from it. Without an index
    // the tablet no longer knows whose the 3 stars are, and must then give them to nobody.
    for (const char* ending : {"", ".previous"})
        std::filesystem::remove(folder() / "first/files" /
                                ("KelvaroDeviceFileData.dat.json" + std::string(ending)));
    pickUp("first");
    signUp("neighbour@example.org");
    CHECK(stars() == 0);
}

TEST_CASE_FIXTURE(Home, "whose account the service has lost takes the players along into a new one") {
    // The backup is taken before the sign-up, so the restored service knows neither the account
    // nor its players. The tablets alone still have them.
    backUpService();
    signUp();
    const std::string ida = user().GetCurrentPlayerId(), bo = addChild("Bo");
    earn(0, 3);
    tablet->put("S_Animals_pid_" + ida + ".png", "a painting");
    tablet->put("S_Food_pid_" + user().whoPlays().userId + ".png", "a guest's painting");
    pick(bo);
    earn(0, 2);
    pickUp("second");
    signIn();
    restoreService();

    pickUp("first");
    signUp();
    const auto answer = [&](const char* choice) {
        tablet->play.open("StartSelectionScreen_Current");
        tablet->play.wait(1);
        tablet->play.tap(choice);
        settle();
    };
    // Declining must not settle the matter, because the same question is answered with Yes further
    // down.
    answer("Not now");
    pickUp("fourth");
    signIn();
    const std::string madeUp = user().GetCurrentPlayerId();
    cloud("away");
    // The child made by the new sign-up gets 3 stars on a tablet that is offline. When the old
    // players move in, the first tablet can't know of them, so it must not drop that child as
    // unused. The last check finds the child and the stars still there.
    earn(1, 3);
    pickUp("first");
    answer("Yes");
    // Yes alone moves nobody. Ida and Bo join only after the gate for adults is passed, which
    // takes the family from 1 member to 3.
    CHECK(user().groups.TryGetFamilyPlayerGroup()->members.size() == 1);
    tablet->play.passGate();
    settle();
    CHECK((user().asksWhoIsPlaying && !user().HasCurrentPlayerId()));
    CHECK(user().groups.TryGetFamilyPlayerGroup()->members.size() == 3);
    CHECK(tablet->has("S_Animals_pid_" + ida + ".png"));
    // The user id is read afresh, so the guest's painting has to be found under the account that
    // is signed in now.
    CHECK(tablet->has("S_Food_pid_" + user().whoPlays().userId + ".png"));

    for (const char* name : {"second", "third"}) {
        pickUp(name);
        signIn();
        tablet->play.open("StartSelectionScreen_Current");
        tablet->play.wait(1);
        tablet->play.missing("Not now");
        pick(ida);
        CHECK(stars() == 3);
        pick(bo);
        CHECK(stars() == 2);
    }
    pickUp("fourth");
    CHECK((user().IsCurrentPlayerId(madeUp) && stars() == 3));
}

TEST_CASE_FIXTURE(Home,
                  "what a lost account had taken along comes into the new one with its player, and once") {
    earn(0, 3);
    backUpService();
    signUp();
    const std::string ida = user().GetCurrentPlayerId();
    earn(1, 2);
    restoreService();
    pickUp("first");
    user().logout();
    settle();
    earn(2, 1);  // by a child who plays without an account meanwhile
    signUp();
    // The new account's first child gets the one star won since the logout, not 1 + 3. The earlier
    // 3 belong to Ida, and come back with her as 3 + 2 = 5.
    CHECK(stars() == 1);
    bringPlayersAlong();
    pick(ida);
    CHECK(stars() == 5);
}

TEST_CASE_FIXTURE(
    Home, "who signs out at another server than before has the players back in an account made anew") {
    signUp();
    const std::string ida = user().GetCurrentPlayerId();
    earn(1, 2);
    settle(3);
    // Opening the stream empties the backup, and SQLite takes an empty file for a database without
    // tables. The restore thus yields a service that starts from nothing, which the tablet has to
    // recognise as another one.
    std::ofstream(folder() / "backup.sqlite").flush();
    restoreService();
    pickUp("first");
    REQUIRE(engine::cloud().isOtherService());
    user().logout();
    signUp();
    bringPlayersAlong();
    pick(ida);
    CHECK(stars() == 2);
}

TEST_CASE_FIXTURE(Home, "a player who was deleted from the new account keeps no sibling's stars back") {
    backUpService();
    signUp("Mum@example.org");
    const std::string ida = user().GetCurrentPlayerId(), bo = addChild("Bo");
    pickUp("second");
    signIn("Mum@example.org");
    pick(ida);
    cloud("away");
    // These 3 stars exist on the second tablet alone and belong to the lost account. The first
    // tablet brings Ida along without them, and Bo is then deleted from the new account. That
    // deletion must not keep the second tablet from handing over Ida's stars when it signs in.
    earn(0, 3);
    restoreService();

    pickUp("first");
    signUp();
    bringPlayersAlong();
    const std::string family = user().groups.TryGetFamilyPlayerGroupId();
    REQUIRE(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(family, bo)) == "");
    for (const char* name : {"second", "first"}) {
        pickUp(name);
        signIn();
        settle();
        pick(ida);
        CHECK(stars() == 3);
    }
}

TEST_CASE_FIXTURE(Home, "what is deleted on purpose stands in no file of the device any more") {
    // Gives the names of the files that contain the text, so a failed check shows where it was
    // left. A file that can't be read counts as not containing it, and symbolic links are skipped.
    const auto filesWith = [this](const std::string& text) {
        std::string found;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder() / "first"))
            if (entry.is_regular_file() && !entry.is_symlink() &&
                engine::readFile(entry.path()).value_or("").find(text) != std::string::npos)
                found += entry.path().filename().string() + " ";
        return found;
    };
    player().SetStudentsName("Zoraida");
    earn(0, 3);
    signUp();
    const std::string zoraida = user().GetCurrentPlayerId(), zeno = addChild("Zeno");
    for (const std::string& playerId : {zeno, zoraida}) {
        pick(playerId);
        earn(1, 2);
        // The challenges keep results by player name as well, so both children get an entry there.
        // Deleting a player has to reach these files too.
        engine::Template::load("templates/challenges/JUserManager.json")->make();
        JUserManager::Instance->selectPlayer(playerId, playerId == zeno ? "Zeno" : "Zoraida");
        JUserManager::Instance->noteResult(0, 0, {1, 1, 1}, {});
        settle();
    }
    SUBCASE("a player") {
        const std::string family = user().groups.TryGetFamilyPlayerGroupId();
        REQUIRE(errorOf(user().groups.DeleteFirebaseUserPlayerGroupMember(family, zeno)) == "");
        user().forgetPlayer(zeno);
        settle(8);
        CHECK(filesWith("Zeno") == "");
        // The sibling's name must still be found. This shows that the search works and that no
        // more than Zeno was erased.
        CHECK(filesWith("Zoraida") != "");
    }
    SUBCASE("the account, and the app is closed at once") {
        REQUIRE(errorOf(user().services.forgotPassword("mum@example.org")) == "");
        // The mail with the address has to be there first, or the later check for the address
        // would prove nothing about it.
        REQUIRE(filesWith("mum@example.org").find(".eml") != std::string::npos);
        REQUIRE(errorOf(user().services.FIBDeleteUserAndData()) == "");
        // The app is closed without any settle, so the files have to be clean by the time the
        // deletion reports success, not some seconds later.
        tablet.reset();
        for (const char* text : {"Zeno", "Zoraida", "mum@example.org"}) CHECK(filesWith(text) == "");
    }
}
