/*
 * Drives the adult's profile screen through a Visit, by taps, typed keys and a few direct calls,
 * then compares what is on show and what is saved with what the account ought to have. Each test
 * case builds its own Visit, which has already passed the loading screen when the first step runs.
 * doctest runs a case again from its top for each subcase, so steps before and after the subcases
 * are repeated with a new app. Most steps depend on those before them: a gate passed, a tab opened
 * or a player chosen stays so until the screen is closed or the app restarted.
 */
#include "accounts/language/KelvaroLanguageSelection.h"
#include "accounts/profile/KelvaroProfile2.h"
#include "app/localization/LocalizationManager.h"
#include "app/outside/Contact.h"
#include "courses/map/HideUnhideGO.h"
#include "engine/ui/forms/Toggle.h"
#include "service/store/Sqlite.h"
#include "tests/parents/Visit.h"

using namespace Kelvaro;

namespace {

/// Those parts of the adult's screen that depend on who is looking.
std::string partsShown() {
    // The result follows the order of the list below, not that of the scene, so the tests can
    // compare it with one fixed string.
    std::string shown;
    for (const char* part :
         {"signIn", "signOut", "groupsTab", "toolsTab", "locked", "noLogin", "mails", "password", "startAnew",
          "delete", "privacy", "contact", "debugTab", "language"}) {
        bool isShown = false;
        Visit::object("profile").walk([&](engine::SceneObject& object) {
            // Once an active object of this name is found the flag stays true, so an inactive
            // namesake met later in the walk can't clear it.
            isShown = isShown || (object.name == part && object.isActiveInTree());
            return true;
        });
        // The space goes before each part but the first: "signIn", then "signIn toolsTab".
        if (isShown) shown += shown.empty() ? part : std::string(" ") + part;
    }
    return shown;
}

}  // namespace

TEST_CASE("the adult's screen shows each kind of account what is its own") {
    Visit adult;
    // Goes in by way of the profile button, so it tests a screen newly opened. Where partsShown()
    // is called alone, the screen that is already open has to have changed by itself.
    auto look = [&] {
        adult.tap("profileButton");
        adult.tap("accountTab");
        return partsShown();
    };
    SUBCASE("none, and a family's") {
        CHECK(look() == "signIn toolsTab noLogin privacy");
        adult.see("You aren’t signed in");
        adult.see("Stars for each child");
        Contact::families = "support@example.org";  // as whoever gives the app to others sets it
        adult.signUp();
        // Signing up swaps signIn and noLogin for signOut and brings the groups, the mails and
        // what can be done to the account. The contact is expected only here, after an address for
        // families was set.
        CHECK(look() == "signOut groupsTab toolsTab mails password startAnew delete privacy contact");
        adult.see("adult@example.org");
        adult.see("Family");
        adult.missing("deleteByMail");  // there is nobody else who could
    }
    SUBCASE("a school's") {
        adult.foundSchool();
        CHECK(look() == "signOut groupsTab toolsTab password privacy");
        // Letting the teacher in adds mails and delete to the five parts above; startAnew and
        // contact stay away from a school even then.
        Visit::object("profile").get<KelvaroProfile2>()->letTeacherIn(true);
        CHECK(partsShown() == "signOut groupsTab toolsTab mails password delete privacy");
        Visit::object("profile").get<KelvaroProfile2>()->letTeacherIn(false);
        // The name holds a tag on purpose: it has to be seen letter by letter below, not taken as
        // bold type.
        adult.letStudentPlay("<b>Ida</b>");
        CHECK(look() == "signOut toolsTab");
        adult.see("<b>Ida</b>");
        adult.missing("adult@example.org");
        adult.lockStudent();
        // No new tap is made here: locking refreshes the user, and the open screen must drop
        // everything but the lock.
        CHECK(partsShown() == "locked");

        Visit::user().SetLockedPlayer(false);
        // Unlocking by SetLockedPlayer alone is followed by no refresh, as lockStudent() would
        // make, so the screen is told by message before signOut can be tapped.
        Visit::object("profile").send("UpdateUserProfileUI");
        adult.tap("signOut");
        adult.missing("parentalGate");
        adult.wait(1);
        // The dialog is answered only if the player is still set after a second; a tap on a button
        // that isn't there would end the test.
        if (Visit::user().HasCurrentPlayerId()) adult.tap("Confirm");
        // Signing out a student ends the play but not the school's account, hence signed in and
        // yet without a player.
        CHECK((Visit::user().IsUserSignedIn() && !Visit::user().HasCurrentPlayerId()));
    }
}

TEST_CASE("the adult's page moves with a finger that touches it beside its cards") {
    Visit adult;
    adult.tap("profileButton");
    adult.tap("accountTab");
    // The page gets half a second to come to rest, else its own opening could pass for the
    // movement that is tested.
    adult.wait(0.5);
    const float before = adult.placeOf("privacy").center().y;
    // The finger goes down at a bare point rather than on a named object, and is moved 120 up
    // before it lets go.
    adult.hold(1, "@142,300");
    adult.move(1, "@142,180");
    adult.release(1);
    adult.wait(1);
    // Only that the page moved is checked, not how far, as it may go on gliding after the release.
    CHECK(adult.placeOf("privacy").center().y != before);
}

TEST_CASE("settings ask for the gate once a visit, and are there after a restart") {
    Visit adult;
    adult.tap("profileButton");
    adult.tap("doReMi");
    // The tap alone must not switch it: the gate stands between. The last check of this test finds
    // it on.
    CHECK_FALSE(Visit::object("doReMi").get<engine::Toggle>()->isOn);
    adult.passGate();
    // Name and age are changed without another passGate(), which is what "once a visit" means.
    adult.tap("name/button");
    // Letters that run from right to left, a tag and outer spaces in one name; after the restart
    // it is looked for without those spaces.
    adult.type(" נועה <b> ");
    adult.press("return");
    adult.tap("age/button");
    adult.tap("9-10");
    // Leaving the screen ends the visit, so the same switch asks for the gate again below.
    adult.press("escape");
    adult.tap("profileButton");
    adult.tap("doReMi");
    // This second gate is left unpassed, so the switch must keep the value from the first one
    // through the restart.
    adult.see("parentalGate");

    adult.restart();
    adult.start();
    adult.tap("profileButton");
    adult.see("נועה <b>");
    adult.see("9-10");
    CHECK(Visit::object("doReMi").get<engine::Toggle>()->isOn);
}

TEST_CASE("a parent looks after the account with the keyboard, whatever the service does") {
    Visit adult;
    adult.signUp();
    adult.tap("profileButton");
    adult.reach("accountTab");
    adult.reach("news");
    adult.passGate();
    // Both consents are read, so that a switch which sets the wrong one, or both, is noticed.
    CHECK((Visit::user().udata().sendKelvaroNewsAllowed && !Visit::user().udata().sendKelvaroEmailAllowed));

    // The same letter is asked for while the service is away, failing and slow. Each round must
    // end with a message and without a spinner, and closes the message so that the next can reach
    // the button again.
    for (const auto& [service, message] : {std::pair("away", "Something went wrong"),
                                           {"failing", "Something went wrong"},
                                           {"slow", "ConfirmationDialog"}}) {  // where the letter lies
        adult.cloud(service);
        adult.reach("resetPassword");
        adult.wait(4);
        adult.see(message);
        adult.missing("spinner");
        adult.press("escape");
    }
    // The service has to work again before the account can be signed out or deleted.
    adult.cloud("fine");

    // Each of the two pages asks for the gate anew, unlike the settings of one visit.
    adult.reach("privacy");
    adult.passGate();
    adult.see("privacyPage");
    adult.press("escape");
    adult.reach("terms");
    adult.passGate();
    adult.see("termsPage");
    adult.press("escape");
    // Both texts have to open inside the app; one handed to the device's browser would be listed
    // here.
    CHECK(engine::device().openedUrls.empty());

    SUBCASE("signing out") {
        adult.wait(5);
        adult.reach("signOut");
        adult.passGate();
        adult.wait(3);
        adult.see("Logo");
    }
    SUBCASE("deleting it") {
        adult.reach("deleteNow");
        adult.passGate();
        adult.tap("Confirm");
        adult.wait(3);
        // Being signed out wouldn't prove a deletion, so the old address and password are tried
        // once more and must be refused.
        CHECK_FALSE(adult.await(Visit::user().signIn.handleSignInButtonAlt("adult@example.org", "Secret123"))
                        .DidSignInWork());
    }
    // Holds for both subcases; after a deletion it also shows that the attempt just made signed
    // nobody in.
    CHECK_FALSE(Visit::user().IsUserSignedIn());
}

TEST_CASE("a language is saved for whoever is playing, and its flag is shown") {
    Visit adult;
    // Empty, but needed: it gives the run in which no player is chosen, so the language belongs to
    // the account.
    SUBCASE("the account") {}
    SUBCASE("a player") {
        adult.foundSchool();
        adult.letStudentPlay("Ida");
    }
    adult.tap("profileButton");
    auto& chooser = *Visit::object("languages").get<KelvaroLanguageSelection>();
    CHECK(chooser.locale == "American English");
    // The list is opened by showing the child itself, so the test doesn't depend on the button
    // that opens it.
    chooser.object().child(0)->show();
    adult.wait(0.1);
    adult.tap("Svenska");
    adult.wait(0.3);
    // The list must have closed after the choice, taking the tapped entry with it.
    adult.missing("Svenska");
    CHECK(LocalizationManager::instance->GetLocalizedValue("yes") == "Ja");
    const bool isPlayers = Visit::user().HasCurrentPlayerId();
    // Exactly one of the two may hold the language. With a player these lines read true == true
    // and false != true; without one, false == false and true != false.
    CHECK((Visit::user().pdata().localeSetting == "Swedish") == isPlayers);
    CHECK((Visit::user().udata().localeSetting == "Swedish") != isPlayers);

    chooser.showFlag(*Visit::object("Swedish").get<languageFlag>());
    CHECK(chooser.flagButtons.at(0)->picture->name() == "Swedish");
    CHECK(chooser.languageNames.at(0)->text == "Svenska");
}

TEST_CASE("a map's switch closes the adult's screen before it hides it") {
    Visit adult;
    adult.tap("profileButton");
    engine::SceneObject& profile = Visit::object("profile");
    int closed = 0;
    // Adds 1 if the screen is still active when the event comes and 0 if it is already hidden, so
    // the count tells the order of the two.
    profile.get<KelvaroProfile2>()->onCloseManagement.connect([&] { closed += profile.isActive(); });
    auto& toggle = Visit::object("Screen").add<HideUnhideGO>();
    toggle.objectToHideUnhide = &profile;
    toggle.hideUnhideObject();
    CHECK_FALSE(profile.isActive());
    // The second call turns the switch the other way; the count must stay at 1.
    toggle.hideUnhideObject();
    CHECK(closed == 1);
}

TEST_CASE("the small profile panel saves an address, and its tabs show one page at a time") {
    Visit adult;
    adult.signUp();
    // A small panel is wired up by names: sending the field calls UpdateUserEmail, "two" chooses
    // the page with index 1, counted from 0, and "more" calls two methods with one press. What is
    // to appear later is written as inactive.
    adult.add(R"json({"name": "panel", "Canvas": {"sortingOrder": 5},
        "KelvaroProfile": {"emailChangedConfirmMessage": "saved", "languageSelection": "chooser"},
        "SideBarProfile": {"isTeacherProfile": true, "shown": "forSeveral"}, "OpenLink": {},
        "ProfileTabSelection": {"tabButton": ["one", "two"], "backgrounds": ["one/Text", "two/Text"],
                                "tabs": ["address", "more"]},
        "children": [
          {"template": "templates/forms/TextField.json", "name": "address", "Box": {"position": [0, 300]},
           "set": {"Field:InputField.onSubmitted": "KelvaroProfile.UpdateUserEmail"}},
          {"template": "templates/forms/PrimaryButton.json", "name": "one"},
          {"template": "templates/forms/PrimaryButton.json", "name": "two", "Box": {"position": [0, -150]},
           "Button": {"onClick": "ProfileTabSelection.UpdateSelection(1)"}},
          {"template": "templates/forms/PrimaryButton.json", "name": "more", "Box": {"position": [0, -300]},
           "Button": {"onClick": ["KelvaroProfile.openLanguageSelection", "OpenLink.openPrivacyPolicy"]}},
          {"name": "saved", "active": false}, {"name": "chooser", "active": false},
          {"name": "forSeveral", "active": false}]})json");
    // Before any tap the first page is open, so "more" is hidden, and the teacher's setting has
    // shown an object that was written as inactive.
    CHECK((Visit::shows("forSeveral") && !Visit::shows("more")));
    adult.tap("address/Field");
    // The cursor has to stand behind the address that is already in the field, so that ".uk" is
    // added at its end.
    adult.press("end");
    adult.type(".uk");
    adult.press("return");
    CHECK(Visit::user().udata().userEmail == "adult@example.org.uk");
    CHECK(Visit::shows("saved"));
    adult.wait(2);
    CHECK_FALSE(Visit::shows("saved"));
    // "more" lies on the second page and can't be tapped until "two" has opened it.
    adult.tap("two");
    adult.tap("more");
    CHECK((Visit::shows("chooser") && Visit::shows("privacyPage") && !Visit::shows("address")));
}

TEST_CASE("whom a new password has signed out is told so beside the family's players") {
    Visit adult;
    const auto openPlayers = [&] {
        adult.tap("profileButton");
        adult.tap("groupsTab");
        adult.wait(1);
    };
    adult.signUp();
    openPlayers();
    // The usual text is seen first, so that its absence at the end means something.
    adult.see("Stars from reading games");
    // The tokens vanish from the service's database alone; the app isn't told, and still takes
    // itself for signed in when it starts again.
    Backend::Sqlite(engine::cloud().localFile).run("DELETE FROM tokens");
    adult.restart();
    adult.start();
    openPlayers();
    adult.see("The accounts’ service has signed this device out. Please sign in again first.");
    adult.missing("Stars from reading games");  // it would stand in the same place
}

TEST_CASE("a teacher gets into a locked tablet though the school's service had to begin anew") {
    Visit teacher;
    teacher.foundSchool();
    teacher.letStudentPlay("Ida");
    teacher.lockStudent();
    // SQLite keeps recent writes in the files ending in -wal and -shm, so these go with the
    // database itself. Removing a file that isn't there is no error.
    for (const char* ending : {"", "-wal", "-shm"})
        std::filesystem::remove(engine::cloud().localFile.string() + ending);
    teacher.restart();
    teacher.start();
    // If the app didn't notice the other service, or lost its lock on the way, the rest would test
    // nothing, so the case ends here.
    REQUIRE((engine::cloud().isOtherService() && Visit::user().IsLockedPlayer()));
    teacher.tap("profileButton");
    teacher.wait(0.5);
    CHECK_FALSE(Visit::shows("signOut"));
    teacher.tap("signIn");
    teacher.passGate();
    teacher.wait(1);
    // The old session counts as lapsed, but that alone must not open the tablet.
    CHECK((Visit::user().session.hasLapsed() && Visit::user().IsLockedPlayer()));
    // A new account made straight from the lock is refused, or a student could get out by signing
    // up.
    CHECK(teacher.await(Visit::user().signIn.handleSignUpButtonEmail("ida@example.org", "Secret123"))
              .ErrorText() == CloudErrors::deviceLocked);
    teacher.tap("teacher");
    teacher.wait(0.8);
    // The same call that was just refused works after "teacher" was tapped, and the address is
    // free since the new service has no accounts.
    teacher.signUp();
    CHECK((Visit::user().IsSchoolAccount() && !Visit::user().IsLockedPlayer()));
}
