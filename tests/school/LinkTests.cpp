/*
 * Opens links and printed codes on devices in various states and checks who is signed in
 * afterwards. A test usually makes an account on one device, takes a link or login from it, and
 * then picks up another device to use it there. All devices share one cloud.sqlite, which some
 * helpers also open directly to issue or revoke tokens. Links have to be made while their owner's
 * device is in hand, because the helpers ask the current user.
 */
#include "app/GameManagerScript.h"
#include "engine/outside/Links.h"
#include "service/store/LocalAccounts.h"
#include "tests/ProviderStandIn.h"
#include "tests/school/AtTheDesk.h"

namespace {

// Ends the question on a device that was played on without an account.
constexpr const char* back = "\nWhat was played here is kept, and back once you sign out again.";
// Ends it on a device that is signed in to an account, which has to be signed in to again.
constexpr const char* backAfterSignIn =
    "\nWhat was played here is kept, and back once you sign in to your own account again.";

// Makes links, logins and codes, and brings them to a device with the app open or closed.
class LinkInHand : public AtTheDesk {
public:
    std::string account() { return user().session.fib_currentUserId(); }
    // The link is for whoever is signed in at this moment, so it has to be made before the next
    // device is picked up.
    std::string makeLink() {
        return await(user().services.FIBCreateUserLoginLink(account(), false)).Value().url;
    }
    // The link arrives after the restart but before the first scene, as it does when a link is
    // what starts the app.
    void startAppBy(const std::string& link) {
        play->restart();
        engine::links().open(link);
        play->open("LoadingScene");
    }
    // Fetches the groups anew, so that changes made a moment ago are in it, and returns a copy
    // that stays as it was when the group changes. A class called 1a has to exist.
    Kelvaro::PlayerGroup group() {
        await(user().groups.fetchAll());
        return *user().groups.TryGetPlayerGroupByName("1a");
    }
    // Always for the first student of the class and always with "ida" as the wanted user name.
    // Without a student, at(0) throws.
    Kelvaro::FIBRemoteAccessData makeLogin() {
        const auto known = group();
        return await(user().services.FIBCreateRemoteAccess(known.memberIds().at(0), known.groupId, "ida"))
            .Value();
    }
    /// On the device at home.
    void enter(const Kelvaro::FIBRemoteAccessData& login) {
        // From here on the device at home is in hand. The login has to be made before, on the
        // teacher's device.
        pickUp("home", startScreen);
        const auto road = user().completion.SignInRemoteStudent(login.userName, login.password);
        REQUIRE(await(road).DidSignInWork());
    }
    // Doesn't wait for the save. A test that needs the stars in the cloud waits afterwards.
    void winThreeStars() {
        user().SavePlayerProgress(
            [](Kelvaro::PData& child) {
                child.SetJLevelProgress("Food", 0, {1, 1, 1});
            },
            {}, false);
    }
    /// As it is printed for a student.
    std::string codeOf(const Kelvaro::RemoteLogin& login, double secondsLeft = 1e6) {
        Kelvaro::Backend::Sqlite data(folder.path / "cloud.sqlite");
        return "kelvaro://login?action=loginPlayerWithToken&playerId=" + login.pid + "&groupId=" + login.gid +
               "&token=" +
               Kelvaro::Backend::LocalAccounts(data).issueToken(
                   engine::CloudCredential::printedToken, login.uid, engine::cloud().now().plus(secondsLeft));
    }
    // Revokes the tokens behind the app's back, so the app has to find out by itself that its
    // session has ended.
    void endSessions(const std::string& userId) {
        Kelvaro::Backend::Sqlite data(folder.path / "cloud.sqlite");
        Kelvaro::Backend::LocalAccounts accounts(data);
        data.transact([&] { accounts.revokeTokens(userId); });
    }
    // Only the first line of the question. The tests add the ending that fits the device.
    std::string questionFor(const std::string& email) {
        return "This link signs this device in to the account " + email + ".";
    }
};

}  // namespace

TEST_CASE_FIXTURE(LinkInHand,
                  "a login link never takes a device that is in use unasked, app open or closed") {
    foundFamily("stranger's", "stranger@example.org");
    const std::string link = makeLink(), stranger = account();
    // The stranger's account claims mum's address in its own data. The question must still name
    // the address the account was made with, or a family would take the link for its own.
    user().SaveUserData([](Kelvaro::UData& data) { data.SetUserEmail("mum@example.org"); }, {}, false);
    play->wait(3);
    foundFamily("home", "mum@example.org");
    const std::string family = account(), question = questionFor("stranger@example.org") + backAfterSignIn;
    // The cloud answers, at once or late, so the question comes. After Cancel, ten seconds show
    // that nothing signs in behind it.
    for (const char* condition : {"fine", "slow"}) {
        CAPTURE(condition);
        play->cloud(condition);
        startAppBy(link);
        waitFor(question);
        tap("Cancel");
        play->wait(10);
        CHECK((account() == family && sees("profileButton")));
    }
    // Without an answer from the cloud there is only the offline message. Once the cloud is back,
    // the link mustn't be followed belatedly.
    for (const char* condition : {"away", "never"}) {
        CAPTURE(condition);
        play->cloud(condition);
        startAppBy(link);
        waitFor(offline);
        waitFor("profileButton");
        tap("Confirm");
        play->cloud("fine");
        play->wait(10);
        CHECK((user().whoPlays().userId == family && sees("profileButton")));
    }
    engine::links().open(link);
    waitFor(question);
    tap("Confirm");
    // Confirm alone changes nothing yet: the account changes only once the gate is passed.
    CHECK(account() == family);
    passGate();
    waitUntil([&] { return account() == stranger; });
}

TEST_CASE_FIXTURE(LinkInHand, "one question at a time keeps its own link") {
    foundFamily("aunt's", "aunt@example.org");
    const std::string first = makeLink();
    foundFamily("granny's", "granny@example.org");
    const std::string second = makeLink(), granny = account();

    pickUp("home", startScreen);
    winThreeStars();
    // Three links in a row leave one question standing, the aunt's.
    for (const std::string& link : {first, second, first}) engine::links().open(link);
    waitFor(questionFor("aunt@example.org") + back);
    tap("Confirm");
    waitFor("parentalGate");
    // A different link, opened twice while the gate stands for the aunt's, takes away that gate
    // and its question. Otherwise passing the gate could sign in to an account other than the one
    // asked about last.
    for (int tap = 0; tap < 2; ++tap) engine::links().open(second);
    waitFor(questionFor("granny@example.org") + back);
    CHECK_FALSE((sees("parentalGate") || sees(questionFor("aunt@example.org") + back)));
    tap("Confirm");
    passGate();
    // The gate is passed and the sign-in to granny's account has begun, so this link may neither
    // change the goal nor leave a question behind.
    engine::links().open(first);  // comes too late
    waitUntil([&] { return account() == granny && sees("profileButton"); });
    play->wait(3);
    CHECK_FALSE(sees("Confirm"));
}

TEST_CASE_FIXTURE(LinkInHand, "a device that is locked to a student follows no link that signs in") {
    openSchool({"Ida"});
    const std::string link = makeLink(), teacher = account();
    tap({"leaveProfile", "profileButton", "1a", "Ida", "playLocked"});
    typePasscode("2468");
    waitFor("profileButton");
    // A login link and a link to the sign-up screen are both tried with the app open and closed.
    // After these four rounds the lock and the teacher's account must be unchanged.
    for (const std::string& way : {link, std::string("kelvaro://open?OpenScreen=SignUpScreen")})
        for (const bool isOpen : {true, false}) {
            isOpen ? engine::links().open(way) : startAppBy(way);
            waitFor("This device is locked to one student. The teacher's passcode opens it.");
            waitFor("profileButton");
            tap("Confirm");
        }
    CHECK((user().IsLockedPlayer() && account() == teacher));
}

TEST_CASE_FIXTURE(LinkInHand,
                  "a school platform's link signs in without a tap, but no device that is in use") {
    const auto follow = [&] {
        // The vouched person has to be in place before the link opens, as the sign-in asks for it.
        standInForProvider(engine::SignInProvider::skolon, VouchedPerson{"7", "ida@school.example"});
        engine::links().open("kelvaro://open?SkolonLogin=1");
    };
    pickUp("first", startScreen);
    follow();
    // Nobody has used this device, so neither a question nor a gate comes first.
    waitUntil([&] { return user().IsCurrentUserSkolonUser() && sees("profileButton"); });

    foundFamily("home", "mum@example.org");
    const std::string family = account();
    follow();
    waitFor("This link signs this device in at the school platform Skolon." + std::string(backAfterSignIn));
    tap("Confirm");
    // As with other links, a device with an account keeps it until the gate is passed.
    CHECK(account() == family);
    passGate();
    waitUntil([&] { return user().IsCurrentUserSkolonUser() && sees("profileButton"); });
}

TEST_CASE_FIXTURE(LinkInHand,
                  "who comes with another student's login hears first that the stars here aren't in it") {
    openSchool({"Ida"});
    const auto enterAnew = [&](const Kelvaro::FIBRemoteAccessData& login) {
        fill("userName", login.userName);
        fill("studentPassword", login.password);
        submit();
    };
    enter(makeLogin());
    winThreeStars();
    play->wait(3);

    // The teacher removes Ida and adds a student of the same name. The second login therefore
    // belongs to a new player without stars, and the first one stops working.
    pickUp("teacher's", startScreen);
    const auto before = group();
    REQUIRE(await(user().groups.DeleteFirebaseUserPlayerGroupMember(before.groupId, before.memberIds().at(0)))
                .Success());
    REQUIRE(await(user().groups.CreateFirebaseUserPlayerGroupMember(
                      before.groupId, user().groups.CreatePlayerGroupMember("Ida")))
                .Success());
    const auto second = makeLogin();

    pickUp("home", "LoadingScene");
    waitFor("profileButton");
    // The app finds out by itself that the old login has ended. The stars are still on the device,
    // and they are what the warning is about.
    waitUntil([&] { return user().session.hasLapsed(); });
    // The warning for a login that is typed in. The one for a link, further down, describes a
    // longer way, since whoever opens a link isn't on the sign-in page.
    const std::string loss =
        "This is a new login, without what Ida has won here. To keep that, tap Cancel, then “Create an "
        "account”.";
    const auto& services = user().services;
    engine::links().open(
        codeOf(await(services.FIBValidateRemoteLoginAndGetUserInformation(second.userName, second.password))
                   .Value()));
    waitFor(
        "This link signs this device in as the student ida.\nThis is a new login, without what Ida has won "
        "here. To keep that, tap Cancel, then “Ida” in the menu, then “Sign in or up”, and create an "
        "account.");
    tap("Panel/Cancel");
    tap({"profileButton", "signIn"});
    passGate();
    play->wait(1);
    tap("student");
    play->wait(1);
    enterAnew(second);
    waitFor(loss);
    tap("Cancel");
    // Cancel leads straight to where the stars can be kept, and the next check shows that all
    // three are still there.
    waitFor("Create an account");
    CHECK(user().pdata().CalculateTotalStars() == 3);
    tap("asStudent");
    enterAnew(second);
    waitFor(loss);
    tap("Panel/Confirm");
    waitUntil([&] { return !user().session.hasLapsed() && sees("profileButton"); });
    // The new login starts empty, just as the warning said.
    CHECK(user().pdata().CalculateTotalStars() == 0);
}

TEST_CASE_FIXTURE(
    LinkInHand,
    "what was won with a login that has ended comes along into a new account, if that is wanted") {
    openSchool({"Ida"});
    enter(makeLogin());
    winThreeStars();
    play->wait(3);
    // The stars have had three seconds to be saved before the login ends.
    endSessions(account());
    waitUntil([&] { return user().session.hasLapsed(); });
    const std::string question =
        "Ida’s login from school no longer works. Shall all that was won with it come along into the new "
        "account? Otherwise it may be lost.";
    tap({"profileButton", "signIn"});
    passGate();
    tap("family");
    signUp("mum@example.org");
    waitFor(question);
    // Closing the question neither drops the stars nor finishes the sign-up: the old login stays
    // lapsed, and submitting again asks again.
    play->press("escape");  // is no answer
    play->wait(3);
    CHECK((!sees(question) && user().session.hasLapsed()));
    submit();
    waitFor(question);
    tap("Panel/Confirm");
    waitUntil([&] { return user().IsFamilyAccount(); });
    play->wait(3);
    CHECK(user().pdata().CalculateTotalStars() == 3);
}

TEST_CASE_FIXTURE(LinkInHand, "a student's own code interrupts nothing, and works once it is needed") {
    openSchool({"Ida"});
    enter(makeLogin());
    const std::string student = account(), ida = user().GetCurrentPlayerId();
    // The student's own code, for the player and group of the moment, with a new token each time.
    const auto scan = [&](double secondsLeft) {
        engine::links().open(codeOf({student, ida, user().GetCurrentPlayerGroupId()}, secondsLeft));
        play->wait(3);
    };
    play->open("Map_Animals");
    // Valid or run out, the code changes nothing while the same student is already signed in: the
    // map stays, and no message covers it.
    for (const double secondsLeft : {1e6, -1e6}) {
        scan(secondsLeft);
        CHECK((engine::scenes().activeName() == "Map_Animals" && !sees("Panel/Confirm")));
    }
    const auto& game = Kelvaro::GameManagerScript::instance;
    game->loadSpecificLevelThroughLoadingScene("Map_Food", engine::ScreenOrientation::LandscapeLeft);
    // Short enough that the loading picture still stands when the code arrives. The level on its
    // way must open all the same.
    play->wait(0.1);
    CHECK(engine::scenes().activeName() == "LoadingScene");
    scan(1e6);
    CHECK(engine::scenes().activeName() == "Map_Food");
    // Nor does it leave a picture standing that a neighbour's code has brought.
    play->cloud("slow");
    // With a slow cloud the neighbour's code is still being looked up when the student's own one
    // comes. That one has to clear the loading picture away.
    engine::links().open(codeOf({student, "neighbour", ""}));
    play->wait(0.2);
    CHECK(engine::scenes().activeName() == "LoadingScene");
    scan(1e6);
    waitFor("profileButton");
    play->cloud("fine");

    endSessions(student);
    // Now the code is needed. Its token is issued after the old ones were revoked, so it still
    // works.
    scan(1e6);
    waitUntil([&] { return user().IsUserSignedIn() && sees("profileButton"); });
    CHECK(user().IsCurrentPlayerId(ida));

    pickUp("another", startScreen);
    // Here nobody is signed in, so a code that has run out can't be passed over and gets an
    // answer.
    scan(-1e6);
    waitFor(
        "This device has no server’s address, and knows only the accounts that were made on it. For a login "
        "from school, ask there for the address.");
}
