/*
 * Follows people through signing in and up, founding families and schools, student logins,
 * passcodes and deleting an account, mostly while something goes wrong. The roads in signIn give a
 * login, and the completion then makes it the account in use; Home's complete runs both in that
 * order. By switching the connection, the cases separate a request that failed from one whose
 * answer got lost, and check that the app neither acts on a late answer nor loses stars. One case
 * uses a separate server process instead of Home, to go through a plain web request.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "app/road/DeletionTexts.h"
#include "app/road/SceneHelper.h"
#include "shared/AdultNotices.h"
#include "tests/ProviderStandIn.h"
#include "tests/ServerProcess.h"
#include "tests/sync/Home.h"

using namespace Kelvaro;
using engine::SignInProvider;

TEST_CASE_FIXTURE(Home, "a sign-in that fails says why, and changes nothing") {
    signUp();
    SignInRoads& roads = user().signIn;
    // Empty, without a domain, with a space in front, with a display name, and with two dots in a
    // row: each is turned down as an address.
    for (const char* email : {"", "ida", " mum@example.org", "Mum <mum@example.org>", "a..b@example.org"})
        CHECK(errorOf(roads.handleSignInButtonAlt(email, "secret1")) == "Invalid email");
    CHECK(errorOf(roads.handleSignInButtonAlt("mum@example.org", "wrong")) ==
          "Credential error: Wrong password");
    // An address without an account gets the same text as a wrong password.
    CHECK(errorOf(roads.handleSignInButtonAlt("who@example.org", "x")) == "Credential error: Wrong password");
    CHECK(errorOf(roads.handleSignUpButtonEmail("mum@example.org", "secret1")) == "Email already in use");
    CHECK(errorOf(roads.handleSignUpButtonEmail("dad@example.org", "abc")) ==
          "Password has to be 6 characters");
    CHECK(errorOf(roads.SignInFirebaseUserWithToken("made-up")) == "Token error: An error occured");
    CHECK(errorOf(roads.handleSignInButtonGoogle()) == "Error signin in with Google");
    CHECK(errorOf(user().services.forgotPassword("mum@example.org")) == "");
    for (const char* condition : {"away", "never"}) {
        cloud(condition);
        CHECK(errorOf(roads.handleSignInButtonAlt("dad@example.org", "secret1")) == "No connection");
        CHECK(errorOf(user().services.HasUserPinCode()) == "No connection");
        CHECK(errorOf(user().groups.FetchPlayerGroups()) == "No connection");
    }
    // After all these failures the first account is still signed in, with its player.
    CHECK(user().udata().userEmail == "mum@example.org");
    CHECK(user().HasCurrentPlayerId());
    // Neither the password nor the address may show up in the tablet's log.
    for (const char* secret : {"secret1", "mum@example.org"}) CHECK(tablet->logged(secret) == 0);
}

TEST_CASE_FIXTURE(Home, "who was told that signing in has failed isn't signed in later") {
    signUp();
    pickUp("second");
    for (const char* email : {"mum@example.org", "dad@example.org"}) {
        // In this condition the answer stays away, though the request itself may have been carried
        // out. Sign-in and sign-up are both tried, since either could still succeed behind the
        // app's back.
        cloud("never");
        const bool isNew = email != std::string("mum@example.org");
        CHECK(errorOf(isNew ? user().signIn.handleSignUpButtonEmail(email, "secret1")
                            : user().signIn.handleSignInButtonAlt(email, "secret1")) == "No connection");
        cloud("fine");
        // Leaves time for a late answer to come in, which must then be ignored.
        settle(3);
        CHECK_FALSE(user().IsUserSignedIn());
    }
    signIn("dad@example.org");  // that account was made nevertheless
    CHECK(user().IsFamilyAccount());
}

TEST_CASE_FIXTURE(Home, "Google and Facebook found a family, Skolon signs in one pupil") {
    SignInRoads& roads = user().signIn;
    CHECK_FALSE(roads.IsOffered(SignInType::Google));
    // Earned before signing in. A family takes this star along, while a pupil from Skolon starts
    // at 0 without it.
    earn(0, 1);
    SUBCASE("Google") {
        standInForProvider(SignInProvider::google, VouchedPerson{"17", "mum@example.org"});
        CHECK(roads.IsOffered(SignInType::Google));
        complete(roads.handleSignInButtonGoogle());
        CHECK(user().session.GetCurrentUserSignedInType() == SignInType::Google);
        CHECK((user().IsFamilyAccount() && stars() == 1));
    }
    SUBCASE("Facebook") {
        // Without a vouched person, the provider behaves as if the user had cancelled.
        standInForProvider(SignInProvider::facebook, std::nullopt);
        // Left unfinished on purpose, so that the second call meets a login that is still under
        // way.
        const auto first = roads.handleSignInButtonFacebook();
        CHECK(errorOf(roads.handleSignInButtonFacebook()) == "User currently trying to login to Facebook");
        CHECK(errorOf(first) == "User cancelled login");
        standInForProvider(SignInProvider::facebook, VouchedPerson{"17", "mum@example.org"});
        complete(roads.handleSignInButtonFacebook());
        CHECK(user().IsFamilyAccount());
    }
    SUBCASE("Skolon") {
        standInForProvider(SignInProvider::skolon, VouchedPerson{"17", "pupil@example.org"});
        complete(roads.handleSignInButtonSkolon());
        CHECK(user().IsCurrentUserSkolonUser());
        CHECK((!user().UseMultiuser() && stars() == 0));
        earn(0, 2);
        pickUp("second");
        // The same person, 17, signs in on another tablet and has to find the pupil's 2 stars
        // there.
        standInForProvider(SignInProvider::skolon, VouchedPerson{"17", "pupil@example.org"});
        complete(user().signIn.handleSignInButtonSkolon());
        CHECK(stars() == 2);
    }
}

TEST_CASE_FIXTURE(Home,
                  "a teacher who signs up on the first-run screens founds a school, and stays on them") {
    tablet->showOnCanvas(
        R"({"name": "steps", "OnboardingQuorvanManager": {"screens": ["form", "SchoolScreen"]},
                             "children": [{"name": "form", "Box": {}},
                                          {"name": "SchoolScreen", "Box": {}, "active": false}]})");
    engine::SceneObject& steps = *engine::world().findByName("steps");
    // The scene's name, the manager and the flag together put the app on the first-run screens.
    // They have to be set before signUp, whose completion depends on them.
    engine::world().activeScene->name = "Onboarding";
    user().SetOnboardingManager(&steps);
    UserManagerScript::onboardingCreatingSchoolAccount = true;
    signUp();
    // The flag is static and would otherwise carry over into the next test cases.
    UserManagerScript::onboardingCreatingSchoolAccount = false;
    CHECK((user().IsSchoolAccount() && user().IsGuestPlayer()));
    CHECK(steps.get<OnboardingQuorvanManager>()->accountCreated);
    CHECK(engine::world().findByName("SchoolScreen"));
    // The teacher goes on with the first-run screens, so nothing may ask for the start screens.
    CHECK(startScreensWanted == 0);
}

TEST_CASE_FIXTURE(Home,
                  "a family whose founding was broken off is founded when the service answers at last") {
    earn(0, 2);
    // Makes just the login. The connection goes before the family is founded, which leaves the
    // founding half done.
    tablet->await(engine::cloud().auth.createUser("mum@example.org", "secret1"));
    cloud("away");
    pickUp("first", "never");
    REQUIRE_FALSE(user().IsFamilyAccount());
    cloud("fine");
    // The founding is made up for without signing in again, and the 2 stars from before come
    // along.
    CHECK((user().IsFamilyAccount() && user().HasCurrentPlayerId() && stars() == 2));

    earn(1, 3);
    await(user().SetCurrentPlayerId(addChild("Bo"), /*copyPlayer=*/true));
    CHECK(stars() == 0);  // the main player has gone on as the first child
}

TEST_CASE_FIXTURE(Home,
                  "a school whose founding was broken off is founded after a restart, and not as a family") {
    earn(0, 2);
    tablet->showOnCanvas(R"({"name": "steps"})");
    engine::world().activeScene->name = "Onboarding";
    // The flag is up while the login is made and down again before the restart, so afterwards the
    // tablet can know of the school only from what it has kept.
    UserManagerScript::onboardingCreatingSchoolAccount = true;
    tablet->await(engine::cloud().auth.createUser("teacher@example.org", "secret1"));
    cloud("away");
    UserManagerScript::onboardingCreatingSchoolAccount = false;
    pickUp("first");
    settle(6);
    CHECK((user().IsSchoolAccount() && !user().IsFamilyAccount()));
    CHECK(stars() == 0);  // a child's play is no teacher's
}

TEST_CASE("a token is checked by a plain web request too") {
    const ServerProcess server;
    Play play({.cloud = server.address, .width = 160, .height = 90, .drawsEveryFrame = false});
    const auto await = [&](auto task) {
        // No time passes in the app, so nothing times out while a busy server thinks.
        for (int i = 0; i < 6000 && !task.isFinished(); ++i, usleep(10'000)) play.engine().update(0);
        return task.await_resume();
    };
    const std::string id = await(engine::cloud().auth.createUser("mum@example.org", "secret1"))->id;
    const AccountServices& services = userManager().services;
    const std::string token = await(services.FIBCreateUserToken(id)).Value();
    CHECK(await(services.FIBVerifyTokenWebRequestAsync(token)).Value().tokenData ==
          engine::Json{{"uid", id}});
    const auto verdict = await(services.FIBVerifyTokenWebRequestAsync("made-up"));
    // A made-up token is no failed call: the service has answered, and the answer is that it isn't
    // valid.
    CHECK((verdict.Success() && !verdict.Value().valid));
}

TEST_CASE_FIXTURE(Home, "a link that was reported as failed signs nobody in later") {
    signUp();
    earn(0, 3);
    const auto link = await(user().services.FIBCreateUserLoginLink(user().session.fib_currentUserId(), true));
    REQUIRE(link.Value().qrcode);
    // The token is what follows the last equals sign of the link.
    const std::string token = link.Value().url.substr(link.Value().url.rfind('=') + 1);
    CHECK(await(user().services.FIBVerifyTokenAsync(token)).Value().valid);
    CHECK_FALSE(await(user().services.FIBVerifyTokenAsync("made-up")).Value().valid);

    pickUp("second");
    cloud("never");
    // Picking up tablets may have counted already, so the count begins again right before the link
    // is followed.
    startScreensWanted = 0;
    const auto following = user().completion.SignInUserByUserToken(token, "", "");
    CHECK(errorOf(following) == "No connection");
    cloud("fine");
    settle(5);
    // The failed attempt leads to the start screens once, and the late answer must neither add to
    // that nor sign anybody in.
    CHECK((startScreensWanted == 1 && !user().IsUserSignedIn()));
}

TEST_CASE_FIXTURE(Home, "a student plays at home until the teacher switches the login off") {
    const std::string group = foundSchool(), ida = addChild("Ida", group);
    REQUIRE(user().IsSchoolAccount());
    pick(ida);
    earn(0, 2);
    // The call works, but its value is empty as long as the student has no login.
    CHECK_FALSE(await(user().services.FIBFindRemoteAccess(ida, group)).Value());
    const auto lost = await(user().services.FIBCreateRemoteAccess(ida, group, "ida")).Value();
    // Resetting gives a new password and ends the first one, which is why lost is refused below
    // and login is accepted.
    const auto login = await(user().services.FIBResetRemotePassword(ida, group)).Value();

    pickUp("at home");
    signUp("mum@example.org");
    // The device still believes in mum's session here, and the student's sign-in has to get past
    // that.
    endSessions("mum@example.org");  // which this device hasn't heard yet
    CHECK(errorOf(user().completion.SignInRemoteStudent("ida", lost.password)) ==
          "Username and password do not match");
    REQUIRE(errorOf(user().completion.SignInRemoteStudent(login.userName, login.password)) == "");
    CHECK((user().IsRemotePlayer() && player().studentsName == "Ida" && stars() == 2));
    // What is stored for the student must not give away the teacher's address.
    CHECK(await(nodeOf(ida).get()).rawJson().find("teacher@") == std::string::npos);
    earn(1, 3);

    pickUp("first");
    pick(ida);
    // The 2 stars from school and the 3 from home meet in one record.
    CHECK(stars() == 5);
    CHECK(errorOf(user().services.FIBChangeRemoteAccess(ida, group, false)) == "");
    CHECK(await(user().services.FIBFindRemoteAccess(ida, group)).Value().value().disabled);
    CHECK(errorOf(user().services.FIBDeleteRemoteAccess(ida, group)) == "");
    // The login is already gone, so deleting it a second time is an error.
    CHECK(errorOf(user().services.FIBDeleteRemoteAccess(ida, group)) != "");
    pickUp("at home");
    CHECK((!user().IsUserSignedIn() && stars() == 5));  // which nobody takes from her
    CHECK(AdultNotices::find()->about("session").find("ask the teacher") != std::string::npos);
}

TEST_CASE_FIXTURE(Home, "a school's account doesn't stay on a device that never showed the first screens") {
    foundSchool();
    // Sets the tablet's own notes back to those of a device that has not shown the first screens,
    // while the session stays. They have to be saved, since the restart reads them anew.
    user().lpdata.isOpeningScreenShown = user().lpdata.isSchoolAccount = false;
    user().SaveLPData();
    tablet->restart();
    settle();
    CHECK_FALSE(user().IsUserSignedIn());
    // Marks that the app has signed out by itself and not at the user's wish.
    CHECK(user().session.fib_lastAuthState->isAutomaticSignOut);
}

TEST_CASE_FIXTURE(Home, "the passcode is checked by the service, and is nowhere to be read") {
    signUp();
    const AccountServices& services = user().services;
    CHECK_FALSE(await(services.HasUserPinCode()).Value());
    CHECK(errorOf(services.ChangeUserPinCode("k4z9")) == "");
    CHECK(await(services.HasUserPinCode()).Value());
    CHECK(await(services.ValidateUserPinCode("k4z9")).Value());
    // Upper and lower case count as different.
    CHECK_FALSE(await(services.ValidateUserPinCode("K4Z9")).Value());
    // Reads the account's whole record as text, so the passcode would be found in whatever field
    // it stood.
    CHECK(await(user().session.GetCurrentUserReference().get()).rawJson().find("k4z9") == std::string::npos);
}

TEST_CASE_FIXTURE(Home, "deleting an account takes its files along, but only once the service has done it") {
    earn(0, 1);
    signUp();
    earn(1, 3);
    // Asked for now, because after the deletion the path would no longer be that of this account.
    const std::string file = user().CurrentLocalUserPlayerFilePath();
    tablet->showOnCanvas(R"({"name": "Helper", "SceneHelper": {}})");
    cloud("away");
    engine::world().find<SceneHelper>()->startDeletingUserAndLogout();
    settle();
    tablet->play.see(
        "You are offline. Please make sure that you are connected to the internet and try again.");
    // The star from before the sign-up and the 3 from after it: 1 + 3 = 4, untouched by the
    // attempt offline.
    CHECK(stars() == 4);
    cloud("failing");
    // Here the service is reached but fails. Account, stars and file have to stay, as nothing was
    // deleted.
    CHECK(errorOf(user().services.FIBDeleteUserAndData()) == "Could not delete the account");
    CHECK((user().IsUserSignedIn() && stars() == 4 && tablet->has(file)));
    cloud("fine");
    CHECK(errorOf(user().services.FIBDeleteUserAndData()) == "");
    settle();
    CHECK((!user().IsUserSignedIn() && stars() == 0));  // also of what had come along
    CHECK_FALSE(tablet->has(file));
    CHECK(errorOf(user().signIn.handleSignInButtonAlt("mum@example.org", "secret1")) != "");
}

TEST_CASE_FIXTURE(Home, "of a deletion without an answer nobody knows, until the service is asked again") {
    signUp();
    earn(1, 3);
    const std::string file = user().CurrentLocalUserPlayerFilePath();
    std::vector<bool> heard;
    // Listens on the tablet that is running at the time. A pick-up replaces it, so each subcase
    // calls this itself, after its last start.
    const auto listen = [&] {
        user().services.onDeletionKnown.connect([&](bool isDone) { heard.push_back(isDone); });
    };
    SUBCASE("it was done") {
        tablet->showOnCanvas(R"({"name": "Helper", "SceneHelper": {}})");
        listen();
        // The deletion arrives and is done, but its answer doesn't come back.
        cloud("never");
        engine::world().find<SceneHelper>()->startDeletingUserAndLogout();
        settle(1);
        tablet->play.see("The account is being deleted…");
        // Together with the second above, 17 seconds pass: long enough for the app to stop waiting
        // and to say that the outcome is unknown.
        settle(16);
        tablet->play.missing("The account is being deleted…");
        tablet->play.see(DeletionTexts::unanswered());
        // Without an answer, neither success nor failure may be reported.
        CHECK(heard.empty());
        cloud("fine");
        settle(6);
        CHECK(heard == std::vector{true});
        CHECK((!user().IsUserSignedIn() && user().GetCurrentUserId().empty()));
        CHECK_FALSE(tablet->has(file));
    }
    SUBCASE("it was lost, and the app started anew") {
        // Written by hand, as if the app had been closed after noting the deletion. The service
        // has not been asked, so the account is still there.
        user().lpdata.accountToDelete = user().whoPlays().userId;
        user().SaveLPData();
        pickUp("first", "away");
        listen();
        CHECK(user().services.isLookingAfterDeletion());
        cloud("fine");
        settle(6);
        // False tells that the account wasn't deleted, and the user stays signed in with the 3
        // stars.
        CHECK(heard == std::vector{false});
        CHECK((user().IsUserSignedIn() && stars() == 3));
    }
    // Either way the outcome is known now, so the note has to go, or the app would keep asking.
    CHECK(user().lpdata.accountToDelete.empty());
}
