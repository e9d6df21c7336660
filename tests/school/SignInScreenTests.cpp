/*
 * Plays the app's sign-in and sign-up screens as a user would, with keys, typed text and taps, and
 * then compares what is on screen with the user's state and with what the cloud holds. Names such
 * as "first" and "second" stand for devices, so that one address can be used from several of them
 * in a case. play->cloud() sets how the cloud behaves for the steps after it: it may answer, fail,
 * be away or never answer. Since screens and cloud work over several frames, a check follows a
 * wait for something that shows the step is done.
 */
#include "app/road/KelvaroNotificationManagerScript.h"
#include "engine/outside/Links.h"
#include "service/store/Sqlite.h"
#include "tests/ProviderStandIn.h"
#include "tests/school/AtTheDesk.h"

TEST_CASE_FIXTURE(AtTheDesk, "the sign-up form says what is wrong, and is filled in by keyboard alone") {
    pickUp("first", "LoginScreen");
    // The cases that tap this button call standInForProvider first. Without that the screen must
    // not offer it.
    CHECK_FALSE(sees("GoogleSignIn"));
    for (const char* key : {"tab", "tab"}) play->press(key);
    submit();
    waitFor("Who is setting up?");
    play->press("tab");
    submit();
    play->wait(1);
    play->type("mum@example");
    play->press("tab");
    play->type("secret123");
    submit();
    play->see("This address is not complete.");
    play->see("The password needs all three of these:");
    // secret123 has nine characters and digits but no capital, so two of the three signs are there
    // and signing up stays greyed. The submit above must therefore sign nobody in, though it came
    // from the keyboard and not from the button.
    CHECK((sees("number/ok") && sees("length/ok") && !sees("capital/ok") && sees("signUpGrayed")));
    CHECK_FALSE(user().IsUserSignedIn());

    fill("email", " \u202amum@example.org\u202c\u00a0");  // pasted, with signs that nobody sees
    fill("password", password);
    // The taps happen in this order. The box has to be ticked before signUp, or the news would not
    // be allowed below.
    tap({"marketing", "signUp", "start"});
    waitFor("badge");
    CHECK(user().IsFamilyAccount());
    CHECK(user().udata().sendKelvaroNewsAllowed);

    // Who signs up again is signed in.
    const std::string account = user().session.fib_currentUserId();
    // The same id on another device shows that signing up again made no second account.
    foundFamily("second", "mum@example.org");
    CHECK(user().session.fib_currentUserId() == account);

    // An older account that kept the signs is still found by them.
    const std::string old = "mum@example.org\u200b";
    // This goes straight into the local cloud's file, past the tidying that the form does. It has
    // no WHERE, so it changes the address of every account there is.
    Kelvaro::Backend::Sqlite(engine::cloud().localFile).run("UPDATE accounts SET email = ?", {old});
    pickUp("third", "LoginScreen");
    signIn(old);
    waitFor("badge");
    CHECK(user().session.fib_currentUserId() == account);
}

TEST_CASE_FIXTURE(AtTheDesk,
                  "news are allowed only by who signs up with the box ticked, and for that account") {
    // Asks for the node anew at each call, so the account's own value can be compared with the
    // app's in udata().
    const auto accountNode = [&] { return await(user().session.GetCurrentUserReference().get()).value; };
    foundFamily("first", "mum@example.org");
    CHECK_FALSE(user().udata().sendKelvaroNewsAllowed);

    openSignUpForm("second");
    // doctest runs the case from the top for each SUBCASE, so all three ways begin with the box
    // just ticked on the second device.
    tap("marketing");
    SUBCASE("signs in instead") {
        tap("toSignIn");
        fillIn("mum@example.org");
    }
    SUBCASE("has an account already") { fillIn("mum@example.org"); }
    SUBCASE("leaves the form, and somebody signs up later") {
        tap("backToWays");
        // The tick must be gone before the next person signs up. If it stayed, dad's account would
        // get a permission that somebody else gave.
        waitUntil([&] { return !user().marketingPermissionToggleValue; });
        await(user().signIn.handleSignUpButtonEmail("dad@example.org", password));
    }
    waitUntil([&] { return user().IsFamilyAccount(); });
    // Gives a late write time to arrive. Checked at once, the two lines below could pass while a
    // permission was still on its way.
    play->wait(3);
    CHECK_FALSE(user().udata().sendKelvaroNewsAllowed);
    CHECK(accountNode().value("newsletterSubscription", false) == false);

    user().services.allowNews(true);
    play->wait(1);
    CHECK(accountNode().value("newsletterSubscription", false));
    // The permission is withdrawn while the cloud fails, so the account can't hear of it yet. Once
    // the device is picked up again, the app has to send the change by itself.
    play->cloud("failing");
    user().services.allowNews(false);
    play->wait(1);
    pickUp("second", startScreen);
    play->wait(3);
    CHECK(accountNode().value("newsletterSubscription", false) == false);
}

TEST_CASE_FIXTURE(AtTheDesk,
                  "who signs up with an address that has an account hears so, and can sign in there") {
    foundFamily("first", "mum@example.org");
    openSignUpForm("second");
    // A space within the address makes it incomplete, unlike those at its ends, which are dropped.
    fillIn("oma @example.org");
    play->see("This address is not complete.");
    CHECK_FALSE(sees("emailOk"));
    // Another123 meets all three password rules, so what stops this sign-up is the account that
    // exists. With the right password it would have signed in instead.
    fillIn("mum@example.org", "Another123");
    waitFor(
        "This address has an account already, with another password. You can sign in to it, or set a new "
        "password.");
    tap("Panel/Confirm");
    tap("forgot");
    tap("sendLink");
    const std::string letters = (folder.path / "second" / "mail").string();
    waitFor(
        "No mail server is set, so nothing was mailed. If this address has an account, the newest file in "
        "this "
        "folder has the link, which works while Kelvaro is open:\n" +
        letters);
    // The letter is a file in this device's own folder. is_empty throws if the folder isn't there,
    // so this also fails when nothing was ever written.
    CHECK_FALSE(std::filesystem::is_empty(letters));
}

TEST_CASE_FIXTURE(AtTheDesk,
                  "who signs up again after an answer was lost gets the account, stars and all, unasked") {
    openSignUpForm("first");
    // Played before there is an account. The three ones are the 3 stars that the account must have
    // at the end.
    user().SavePlayerProgress(
        [](Kelvaro::PData& child) {
            child.SetJLevelProgress("Animals", 0, {1, 1, 1});
        },
        {}, false);
    play->cloud("never");
    fillIn("mum@example.org");
    waitFor("Panel/Confirm");
    tap("Panel/Confirm");
    play->cloud("fine");
    play->wait(1);
    // Nothing is filled in again: the form has to have kept the address and password through the
    // dialog.
    tap("signUp");
    tap("start");
    waitFor("badge");
    CHECK((user().IsFamilyAccount() && user().pdata().CalculateTotalStars() == 3));
}

TEST_CASE_FIXTURE(AtTheDesk, "whoever leaves an account that was deleted elsewhere hears that its stars go") {
    foundFamily("first", "mum@example.org");
    // The file name carries the player's id, so the painting belongs to this player and has to go
    // when the player does.
    const std::string painting = "S_Animals_pid_" + user().GetCurrentPlayerId() + ".png";
    engine::files().writeLater(painting, std::string("a painting"));
    pickUp("second", "LoginScreen");
    signIn("mum@example.org");
    waitFor("badge");
    // Deleted from the second device while the first is still signed in. The first learns of it
    // only after it is picked up again, hence the wait for isAccountGone.
    REQUIRE(await(user().services.FIBDeleteUserAndData()).Success());
    pickUp("first", startScreen);
    waitUntil([&] { return user().services.isAccountGone(); });
    const std::string account = user().GetCurrentUserId();
    // Used for three ways of leaving: signing out, going to a provider, and signing in with
    // another address. Each has to ask first, and Cancel has to leave the user signed in as
    // before, so the next way starts from the same state.
    const auto expectQuestion = [&] {
        waitUntil([] { return engine::world().findByName("ConfirmationDialog"); });
        const auto& dialog = *engine::world().find<Kelvaro::KelvaroNotificationManagerScript>();
        CHECK(dialog.questionText->text.find("won and made with it is gone once you sign out") !=
              std::string::npos);
        tap("Cancel");
        CHECK(user().GetCurrentUserId() == account);
    };
    tap({"profileButton", "signOut"});
    passGate();
    expectQuestion();
    standInForProvider(engine::SignInProvider::google, std::nullopt);
    tap("signIn");
    passGate();
    tap("family");
    tap("GoogleSignIn");
    passGate();
    expectQuestion();
    signIn("dad@example.org");
    expectQuestion();

    pickUp("first", startScreen);
    waitUntil([&] { return user().services.isAccountGone(); });
    // Three questions were cancelled and the app was opened anew, and the painting must have
    // outlived it all. Only the Confirm below may remove it.
    CHECK(engine::files().exists(painting));
    tap({"profileButton", "signOut"});
    passGate();
    waitFor("Panel/Confirm");
    tap("Panel/Confirm");
    // Signing out takes some frames. The file is looked for only once the id is empty.
    waitUntil([&] { return user().GetCurrentUserId().empty(); });
    CHECK_FALSE(engine::files().exists(painting));
}

TEST_CASE_FIXTURE(AtTheDesk, "a sign-in that fails says why, and keeps what was typed") {
    foundFamily("first", "mum@example.org");
    pickUp("second", "LoginScreen");
    tap({"withEmail", "logIn"});
    play->see("Please fill this in.");
    // A wrong password, an unknown address and an incomplete one give the same message. When the
    // cloud is away even "mum" is answered with offline, so the address isn't judged without the
    // cloud. A cloud that never answers must end as offline too, not as endless waiting.
    const struct {
        const char *cloud, *email, *secret, *message;
    } cases[]{{"fine", "mum@example.org", "wrong", noSuchAccount},
              {"fine", "dad@example.org", password, noSuchAccount},
              {"fine", "mum", password, noSuchAccount},
              {"failing", "mum@example.org", password, "Something went wrong"},
              {"away", "mum@example.org", password, offline},
              {"away", "mum", password, offline},
              {"never", "mum@example.org", password, offline}};
    for (const auto& [cloud, email, secret, message] : cases) {
        play->cloud(cloud);
        fillIn(email, secret);
        expectMessage(message);
        CHECK(fieldNamed("email").text == email);
        CHECK(fieldNamed("password").text == secret);
        CHECK_FALSE(user().IsUserSignedIn());
    }

    // Escape takes one step back at a time.
    tap("forgot");
    // Each name is a control of the screen that one escape should lead to: from the forgotten
    // password to the sign-in form, then to the choice of ways, then to the start screen. Two
    // steps at one press would miss the name that is waited for.
    for (const char* then : {"logIn", "createAccount", "profileButton"}) {
        play->press("escape");
        waitFor(then);
        settle();
    }
}

TEST_CASE_FIXTURE(AtTheDesk, "a provider that says no leaves the account signed in") {
    foundFamily("first", "mum@example.org");
    const std::string account = user().session.fib_currentUserId();
    standInForProvider(engine::SignInProvider::google, std::nullopt);
    engine::links().open("kelvaro://open?OpenScreen=SignUpScreen");
    waitFor("mum@example.org");
    tap("otherAccount");
    passGate();
    tap("GoogleSignIn");
    passGate();
    expectMessage("Login failed");
    CHECK(user().session.fib_currentUserId() == account);
    // The player has to stay chosen too. An id without a player would leave the family signed in
    // but with nobody playing.
    CHECK(user().HasCurrentPlayerId());
}
