/*
 * Plays an adult who works the account screens of pretended devices, each with a data folder of
 * its own and a link to one shared cloud database. pickUp starts a device and has to come before
 * any step that touches play. From then on tap, fill and submit wait by themselves until their
 * target is there or the service is at rest, so a journey can be written as a plain list of steps.
 * Longer journeys are built from these, while openSchool and await go past the screens to the
 * services.
 */
#pragma once

#include <doctest/doctest.h>

#include <fstream>
#include <optional>

#include "engine/cloud/web/WebClient.h"
#include "engine/core/ReadFile.h"
#include "engine/device/Device.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/UserManagerScript.h"
#include "tests/play.h"

/// An adult at the account screens of several devices that share one service. One runs at a time.
class AtTheDesk {
public:
    static constexpr const char* startScreen = "StartSelectionScreen_Current";
    static constexpr const char* password = "Secret123";
    static constexpr const char* offline =
        "You are offline. Please make sure that you are connected to the internet and try again.";

    static constexpr const char* noSuchAccount =
        "Invalid email or password\nThis device has no server’s address, and knows only the accounts that "
        "were made on it. For a login from school, ask there for the address.";

    // Makes the empty file that the devices' links point to. SQLite takes an empty file for a new
    // database.
    AtTheDesk() { std::ofstream(folder.path / "cloud.sqlite").flush(); }

    // Ends the running app first, so that no two hold the files at once. Picking up a device a
    // second time finds what it stored before, and so stands for a restart.
    void pickUp(const std::string& device, const std::string& scene, bool isFirstStart = false) {
        play.reset();
        const auto data = folder.path / device;
        // create_directories is true only when the folder is new. The link of a known device
        // exists already, and making it again would throw.
        if (create_directories(data)) create_symlink(folder.path / "cloud.sqlite", data / "cloud.sqlite");
        play.emplace(Play::Options{.data = data,
                                   .width = 320,
                                   .height = 240,
                                   .drawsEveryFrame = false,
                                   .framesPerSecond = 10,
                                   .isFirstStart = isFirstStart});
        // Set before the scene opens, so that its layout goes by it: 320 by 240 pixels at 40 to
        // the inch make 8 by 6 inches.
        engine::device().dotsPerInch = 40;  // a tablet
        play->open(scene);
        play->wait(1.5);
    }

    Kelvaro::UserManagerScript& user() { return Kelvaro::userManager(); }

    // Turns the refusal into an answer. Other exceptions still end the test.
    bool sees(const std::string& what) {
        try {
            play->see(what);
            return true;
        } catch (const Play::Refused&) {
            return false;
        }
    }
    template <class Condition>
    void waitUntil(Condition holds) {
        // Asks before each wait, so nothing is lost when the condition holds at once, and gives up
        // after 200 waits of 0.2, which is 40 in all. The condition is asked once more after the
        // loop, so it must bear being asked again.
        for (int turn = 0; turn < 200 && !holds(); ++turn) play->wait(0.2);
        if (!holds()) FAIL(play->tree());
    }
    void waitFor(const std::string& what) {
        CAPTURE(what);
        waitUntil([&] { return sees(what) && !isWaiting(); });
    }
    bool isWaiting() const { return engine::world().findByName("waiting"); }
    /// Until the service has answered and all has come to rest.
    void settle() {
        // Gives a request time to begin. Without this, nothing might be waiting yet and the check
        // below would pass too early.
        play->wait(0.3);
        waitUntil([&] { return !isWaiting(); });
    }
    // Waits on both sides of the tap. To tap while the service is still at work, use play->tap.
    void tap(const std::string& what) {
        waitFor(what);
        play->tap(what);
        settle();
    }
    void tap(std::initializer_list<const char*> things) {
        for (const char* what : things) tap(what);
    }
    void passGate() {
        play->passGate();
        settle();
    }
    /// In place of what the field holds.
    void fill(const std::string& field, const std::string& text) {
        // Typing would otherwise add to the old text, hence the selection first.
        tap(field + "/Field");
        fieldNamed(field).selectAll();
        play->type(text);
    }
    void submit() {
        play->press("return");
        settle();
    }
    // Closes the message as well, so that it covers nothing afterwards and the same text can be
    // expected of the next attempt.
    void expectMessage(const std::string& text) {
        waitFor(text);
        tap("Panel/Confirm");
    }
    // The name must be on the screen with a field below it; neither lookup is checked.
    engine::InputField& fieldNamed(const std::string& name) {
        return *engine::world().findByName(name)->getBelow<engine::InputField>();
    }
    std::string textOf(const std::string& name) {
        return engine::world().findByName(name)->get<engine::Label>()->text;
    }

    // Steps that several journeys take.

    void signInBy(const char* button, const std::string& email, const std::string& secret = password) {
        tap(button);
        fillIn(email, secret);
    }
    void fillIn(const std::string& email, const std::string& secret = password) {
        fill("email", email);
        fill("password", secret);
        submit();
    }
    void signUp(const std::string& email) { signInBy("createAccount", email); }
    void signIn(const std::string& email, const std::string& secret = password) {
        signInBy("withEmail", email, secret);
    }
    /// Of a family, on a device that a link has led to the sign-in.
    void openSignUpForm(const std::string& device) {
        pickUp(device, "LoginScreen");
        tap({"createAccount", "family"});
        play->wait(1);
    }
    /// Leaves the device on the start screen.
    void foundFamily(const std::string& device, const std::string& email) {
        openSignUpForm(device);
        fillIn(email);
        tap("start");
        waitFor("badge");
    }
    /// By the link in the letter that the device keeps. Gives the page that tells how it went.
    std::string setPasswordByLetter(const std::string& device, const std::string& secret) {
        // Takes the first file it meets, in no set order, so the device should keep just one
        // letter.
        const std::string letter =
            engine::readFile(*std::filesystem::directory_iterator(folder.path / device / "mail")).value();
        // Lines of a letter end in \r\n, so the link runs from its scheme up to the next \r.
        const std::size_t begin = letter.find("http://");
        // The secret goes into the form as it is, so it must have no characters with a meaning
        // there, such as & or +.
        return engine::WebClient()
            .send({.url = letter.substr(begin, letter.find('\r', begin) - begin),
                   .method = "POST",
                   .body = "password=" + secret})
            .text;
    }
    static std::string whoHasPlayed(const std::string& name) {
        return "“Player” is the child who has played so far. Is that " + name + "?";
    }
    /// Of another child than that one.
    void typeName(const std::string& name) {
        // Types into whatever has the focus. If the question comes whether this is the child who
        // has played so far, Cancel makes it another one.
        play->type(name);
        submit();
        if (sees(whoHasPlayed(name))) tap("Panel/Cancel");
    }
    void typePasscode(const std::string& code) {
        waitFor("digit1");
        play->type(code);
        settle();
    }

    template <class T>
    T await(const engine::Task<T>& task) {
        // Lets the app go on in the meantime, which a blocking wait would not. The result is taken
        // only once it is there.
        waitUntil([&] { return task.isFinished(); });
        return task.await_resume();
    }
    /// Without the screens: a school with the passcode 2468 and the group "1a" of these students, on the
    /// adult's screen.
    void openSchool(const std::vector<std::string>& students) {
        pickUp("teacher's", startScreen);
        await(engine::cloud().auth.createUser("teacher@example.org", password));
        await(user().services.FIBCreateAccount("school", "Teacher"));
        // What follows belongs to a school, so it waits until this device takes the account for
        // one.
        waitUntil([&] { return user().IsSchoolAccount(); });
        await(user().services.ChangeUserPinCode("2468"));
        const Kelvaro::PlayerGroup group = user().groups.CreateAndAddPlayerGroup("1a");
        // Holds the latest saving: the group's own if there are no students, otherwise that of the
        // last student. This is the one awaited below.
        auto saving = user().groups.SavePlayerGroup(group);
        for (const std::string& name : students)
            saving = user().groups.CreateFirebaseUserPlayerGroupMember(
                group.groupId, user().groups.CreatePlayerGroupMember(name));
        REQUIRE(await(saving).Success());
        tap("profileButton");
    }
    void enterTeacherMode() {
        tap("switchToTeacherMode");
        typePasscode("2468");
    }

    // Stands before play because members are destroyed in reverse: the app ends first, then its
    // folder goes.
    TemporaryFolder folder;
    std::optional<Play> play;
};
