/*
 * Walks through the first-run screens as a child, a parent or a teacher, and on to signing in and
 * up, with what becomes of progress that was won before. FirstStart is the fixture for a new
 * device: its turn, swipe and jumpTo act on the pager, wait until the page has changed, and let a
 * test compare the name of the page now shown. The cases about accounts start from a plain Visit,
 * use the local cloud's database, and end sessions by deleting its tokens. Waiting times matter
 * throughout, because films, questions and transitions run on the visit's clock.
 */
#include <fstream>

#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingVideoPlayerScript.h"
#include "app/outside/Contact.h"
#include "app/road/KelvaroNotificationManagerScript.h"
#include "engine/files/Files.h"
#include "engine/outside/PushMessages.h"
#include "engine/ui/Button.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "service/store/Sqlite.h"
#include "tests/Voice.h"
#include "tests/parents/Visit.h"

using namespace Kelvaro;

namespace {

// A test with this fixture can call tap, wait, page and the others directly, as its body is a
// member of a class derived from this one.
struct FirstStart : Visit {
    FirstStart() : Visit(/*isFirstStart=*/true) {}

    // There must be a pager in the current world, so this can't be used once the start screen has
    // been reached.
    static OnboardingQuorvanManager& pager() { return *engine::world().find<OnboardingQuorvanManager>(); }
    /// Every screen that is seen, so more than one is a fault.
    static std::string page() {
        // The names are joined without a gap, so two active screens give a text that equals
        // neither name and the comparison fails. With no screen the text is empty.
        std::string shown;
        for (const auto& screen : pager().screens)
            if (screen->object().isActive()) shown += screen->object().name;
        return shown;
    }
    // The wait covers the transition. Read sooner, the page could still be the old one, or both.
    std::string turn(const std::string& button) {
        tap(button);
        wait(0.8);
        return page();
    }
    std::string swipe(float across) {
        hold(1, "sky/note3");
        // A negative distance moves the finger to the left, a positive one to the right.
        move(1, placeOf("sky/note3").center() + engine::Vec2(across, 0));
        release(1);
        wait(0.8);
        return page();
    }
    // Goes straight to a screen, without the ones that would come before it.
    void jumpTo(const std::string& screen) {
        pager().showScreenWithName(screen);
        wait(0.8);
    }
    static engine::Json property(const std::string& name) { return engine::analytics().userProperties[name]; }
};

bool isFFmpegLoaded() {
    // Linux lists here the libraries mapped into the process. Where there is no such file, no line
    // is read and the answer is false.
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);)
        if (line.find("libavformat") != line.npos) return true;
    return false;
}

}  // namespace

TEST_CASE("without an account a child plays after one tap, and nobody is asked again") {
    const bool wasLoaded = isFFmpegLoaded();  // by a test before this one
    FirstStart child;
    CHECK(Visit::scene() == Visit::onboarding);
    child.tap("Play now");
    child.wait(2.5);
    CHECK(Visit::scene() == Visit::startScreen);
    child.restart();
    child.start();
    CHECK(Visit::scene() == Visit::startScreen);
    // Compared with the state at the beginning and not with false, because a library stays loaded
    // for the tests that follow in the same process. Playing without an account must not load it.
    CHECK(isFFmpegLoaded() == wasLoaded);
}

TEST_CASE_FIXTURE(FirstStart, "the pager turns one page at a time, and back to where one came from") {
    // Without this the pager would pass over the NotificationScreen that is expected below.
    engine::pushMessages().reachThisDevice = true;
    tap("begin");
    // Comes while the first page is still being turned, and must not turn a second one.
    pager().showNextScreen();
    wait(0.8);
    CHECK(page() == "VideoScreen");
    CHECK(swipe(40) == "VideoScreen");
    // Skipping the film leaves out the games and the survey, yet going back from the
    // UserTypeScreen further down leads to the survey.
    CHECK(turn("skipFilm") == "UserTypeScreen");
    CHECK(swipe(-40) == "UserTypeScreen");  // it wants an answer
    missing("next");
    CHECK(turn("family") == "SignUpScreen");
    CHECK(turn("next") == "NotificationScreen");
    CHECK(turn("previous") == "SignUpScreen");
    CHECK(turn("previous") == "UserTypeScreen");
    CHECK(turn("previous") == "SurveyScreen");

    // Called from the survey, the film returns there with "next" and doesn't start the games.
    pager().showVideoScreen();
    wait(0.8);
    CHECK(shows("VideoScreen"));
    CHECK(turn("next") == "SurveyScreen");
    pager().goToSignInScreenModally();
    wait(0.8);
    CHECK(turn("skipSignUp") == "NotificationScreen");
    // Skipping the sign-up leads on, but must not be reported as one.
    CHECK(timesReported("Onboarding_Login_Or_Signup_Success") == 0);
    CHECK(turn("allow") == "LastScreen");
    CHECK(property("push enabled") == true);
}

TEST_CASE_FIXTURE(FirstStart, "the film is seen and heard, and moves the pager on once") {
    turn("begin");
    const auto& film = *object("film").get<engine::RawImage>();
    CHECK(film.picture);
    CHECK(film.get<engine::AudioSource>()->isPlaying());
    // With the 0.8 seconds in turn, the film is still on after 13.8 seconds and has made way after
    // 18.8.
    wait(13);
    CHECK(page() == "VideoScreen");
    wait(5);
    CHECK(page() == "InstrumentScreen");
    CHECK(timesReported("Onboarding - Step 2") == 1);
}

TEST_CASE_FIXTURE(FirstStart, "a film that can't be had may be tried again, or skipped") {
    auto& screen = *object("VideoScreen").get<OnboardingVideoPlayerScript>();
    // The path for low screens is replaced, before "begin" leads to the film. One subcase has
    // nobody to answer at that port; the other has a file that exists but holds only sound.
    SUBCASE("no server") { screen.videoPath1920x886 = "http://127.0.0.1:1/film.webm"; }
    SUBCASE("no film") { screen.videoPath1920x886 = "sounds/pop.ogg"; }
    turn("begin");
    wait(5);
    tap("Try again");
    // The button goes while the new attempt is running, and the screen can be skipped once that
    // has failed as well.
    missing("Try again");
    wait(5.2);
    CHECK(turn("Skip") == "InstrumentScreen");
}

TEST_CASE("a film is fitted into its frame, and chosen by the screen's height") {
    using Script = OnboardingVideoPlayerScript;
    // The tighter side decides and fractions are cut off: 400 * 1920 / 1080 is 711.1, so 711 wide,
    // and 600 * 1080 / 1920 is 337.5, so 337 high. A film without a height gives a width of 0 and
    // no division by zero.
    CHECK(Script::scaleResolution(1920, 1080, 1000, 400) == glm::ivec2(711, 400));
    CHECK(Script::scaleResolution(1920, 1080, 600, 400) == glm::ivec2(600, 337));
    CHECK(Script::scaleResolution(1920, 0, 600, 400) == glm::ivec2(0, 400));
    FirstStart visit;
    auto& screen = *visit.object("VideoScreen").get<Script>();
    screen.videoPath1920x886 = "low";
    screen.videoPath1920x1080 = "high";
    screen.videoPlayer->url = "own";
    // Tests both sides of each limit: below 1080 the first path, from 1080 to 1599 the second, and
    // from 1600 the player's own address.
    for (const auto& [height, path] : {std::pair(1079, "low"), {1080, "high"}, {1599, "high"}, {1600, "own"}})
        CHECK(screen.pathForScreenSize(height) == path);
}

TEST_CASE_FIXTURE(FirstStart, "each of the three games is heard, answered and left") {
    std::vector<int> heard;
    const engine::Object listener;
    engine::midi().out.onMessage.connect(listener, [&](engine::ShortMessage message) {
        // The upper half of the status byte is the kind of message and the lower half the channel,
        // so 0x90 is a note's start on any channel. With velocity 0 it means the note's end in
        // MIDI and isn't counted.
        if ((message.status() & 0xF0) == 0x90 && message.data2 > 0) heard.push_back(message.data1);
    });
    jumpTo("InstrumentScreen");
    wait(5);
    // Checks what was heard and empties the list in one go.
    CHECK_FALSE(std::exchange(heard, {}).empty());
    CHECK(turn("next") == "InstrumentScreen");  // counts as a wrong guess
    wait(2.5);
    CHECK(page() == "MelodyScreen");

    heard.clear();
    wait(3);
    REQUIRE(heard.size() > 1);
    // The first note is a C in any octave and the second a whole tone higher, as with 60 and 62.
    // The second pair of brackets is needed because doctest can't take apart an expression with
    // &&.
    CHECK((heard[0] % 12 == 0 && heard[1] == heard[0] + 2));
    // The melody rises, so this is the wrong answer; the right one after it still counts.
    tap("falling");
    tap("rising");
    wait(7.5);
    CHECK(page() == "KeyboardScreen");

    // Lets the question be asked before the keys are tapped.
    wait(6);
    for (const char* key : {"NoteC1", "NoteE1", "NoteD1"}) tap(key);
    wait(3);
    // Three keys in this order don't finish the game; the E that follows does.
    CHECK(page() == "KeyboardScreen");
    tap("NoteE1");
    wait(3);
    CHECK(page() == "SurveyScreen");
}

TEST_CASE_FIXTURE(FirstStart, "a child who hesitates is asked again, with no music below the question") {
    // Looks at every song player in the world, not just the one of the current screen.
    const auto isMusicPlaying = [] {
        return std::ranges::any_of(engine::world().findAll<MidiSeqKaraokeScript>(),
                                   [](const auto* song) { return song->state() == MidiSeqStates::Playing; });
    };
    // Before the first jump the opening screen has a greeting of its own.
    CHECK(saidToWhoWaits(*this) == "hello");
    for (const auto& [screen, question, hasMusic] : {std::tuple("InstrumentScreen", "instrument", true),
                                                     {"MelodyScreen", "melody", true},
                                                     {"KeyboardScreen", "keyboard", false},
                                                     {"SurveyScreen", "survey", false}}) {
        jumpTo(screen);
        CHECK(saidToWhoWaits(*this) == question);
        // Checked right after the question. The music may come back only later, and only in the
        // two games that have it.
        CHECK_FALSE(isMusicPlaying());
        wait(5);
        CHECK(isMusicPlaying() == hasMusic);
    }
}

TEST_CASE_FIXTURE(FirstStart, "the survey opens row by row, and reports the answers of whoever gave them") {
    jumpTo("SurveyScreen");
    // The number of lines expected in answers.log at the end. A parent who then answers as a
    // teacher leaves two, while a teacher who answers again still leaves one.
    int timesAnswered = 1;
    SUBCASE("a parent") {
        timesAnswered = 2;  // then as a teacher
        // Two ages are tapped, and the later one is reported. A question that was shown to a
        // parent but not answered is reported as an empty text; one meant for teachers isn't
        // reported at all and stays null.
        for (const char* answer : {"parent", "A lot", "Up to 5", "6 or 7", "A little", "done"}) tap(answer);
        CHECK(property("UserInfo.ChildAge") == "6 or 7");
        CHECK(property("UserInfo.MusicExperience") == "A little");
        CHECK(property("UserInfo.LearningMode") == "");
        CHECK(property("UserInfo.TeacherSchool").is_null());
    }
    SUBCASE("a teacher") {
        for (const char* answer : {"educator", "In groups", "Preschool", "done"}) tap(answer);
        CHECK(property("UserInfo.TeacherSchool") == "Preschool");
        CHECK(property("UserInfo.TeacherHowKelvaro") == "");
        CHECK(property("UserInfo.BuyerPersona").is_null());
    }
    SUBCASE("a child") {
        tap("kid");
        wait(2.5);
        CHECK(Visit::scene() == Visit::startScreen);
        // A child is led out of the pager at once, so the steps below don't apply.
        return;
    }
    wait(0.8);
    CHECK(page() == "UserTypeScreen");

    // Who has chosen the wrong questions may choose again; what was answered is there in the next run.
    CHECK(turn("previous") == "SurveyScreen");
    // Going back first shows the rows that were answered, then the choice of persona on the same
    // screen, and only the third step leaves the survey.
    missing("persona");
    CHECK(turn("previous") == "SurveyScreen");
    see("persona");
    CHECK(turn("previous") == "KeyboardScreen");
    CHECK(turn("next") == "SurveyScreen");
    tap("educator");
    tap("Preschool");
    CHECK(turn("next") == "UserTypeScreen");
    restart();
    // Read after the restart, so it shows what has really been kept. A missing file counts as
    // empty and fails the next check.
    const std::string kept = engine::files().read("answers.log").value_or("");
    CHECK(std::ranges::count(kept, '\n') == timesAnswered);
    // The text ends in a line break, so the search starts one character before it: in "a\nb\n" it
    // finds the break at 1 and gives "b\n". With a single line nothing is found, and npos + 1 is
    // 0, which takes the whole text.
    const std::string last = kept.substr(kept.rfind('\n', kept.size() - 2) + 1);
    // The last line must hold the teacher's answers and nothing left over from the parent's.
    CHECK((last.find("Preschool") != last.npos && last.find("childAge") == last.npos));
}

TEST_CASE_FIXTURE(FirstStart, "links, support and signing in wait behind the gate, one at a time") {
    tap("haveAccount");
    press("escape");
    // Follows at once on a gate that was closed. Passing the new one must open the terms and not
    // the sign-in that was asked for before.
    hold(1, "legal");
    release(1);
    passGate();
    see("termsPage");
    press("escape");
    CHECK(page() == "OpeningScreen");
    CHECK(timesReported("Parent control fail") == 1);

    tap("haveAccount");
    passGate();
    wait(0.8);
    CHECK(page() == "SignUpScreen");
    Contact::families = "support@example.org", Contact::schools = "schools@example.org";
    jumpTo("UserTypeScreen");
    // The user type decides which of the two addresses is written to, and a teacher gets the one
    // for schools.
    pager().setKelvaroUserType(IOnboarding::KelvaroUserType::teacher);
    tap("support");
    CHECK(engine::device().openedUrls.empty());
    passGate();
    CHECK(engine::device().openedUrls.at(0).starts_with("mailto:schools@"));
}

TEST_CASE_FIXTURE(FirstStart,
                  "whoever wants an account says once whom it is for, also on the way to sign in") {
    tap("haveAccount");
    passGate();
    wait(0.8);
    tap("withEmail");
    wait(0.3);
    // Nobody has said yet whom the account is for, so the question comes before the form.
    CHECK(turn("toSignUp") == "UserTypeScreen");
    CHECK(turn("student") == "SignUpScreen");  // who has a login already
    press("escape");
    wait(0.3);
    // A student only signs in, so that answer doesn't serve for a new account, and the question
    // comes again.
    CHECK(turn("createAccount") == "UserTypeScreen");
    CHECK(turn("teacher") == "SignUpScreen");
    see("signUpTitle");
    press("escape");
    wait(0.3);
    // The teacher's answer does serve: the form opens directly this time, and the account it makes
    // is a school's.
    CHECK(turn("createAccount") == "SignUpScreen");
    signUp();
    CHECK(user().IsSchoolAccount());
}

TEST_CASE_FIXTURE(FirstStart, "a family that has signed up isn't asked to again") {
    jumpTo("UserTypeScreen");
    turn("family");
    signUp();
    CHECK(user().IsFamilyAccount());
    CHECK(page() == "LastScreen");  // where no notifications come, nobody is asked
    jumpTo("UserTypeScreen");
    // The form is passed over this time, because the family is signed in already.
    CHECK(turn("family") == "LastScreen");
    press("escape");
    wait(2.5);
    CHECK(scene() == startScreen);
}

TEST_CASE("who signs in or up hears first where the stars are that were won without an account") {
    Visit adult;
    // Wins three stars in one level for whoever is the current player, signed in or not. Different
    // levels add up, so play(0) and play(1) make six.
    const auto play = [](int level) {
        Visit::user().SavePlayerProgress(
            [=](PData& child) {
                child.SetJLevelProgress("Animals", level, {true, true, true});
            },
            {}, false);
    };
    const auto fillIn = [&](const char* form, const std::string& address, const char* button) {
        // Each round starts signed out and from a restart, so that it depends only on what has
        // been kept on the device. It ends with the button's tap and does not answer a dialog that
        // may follow.
        if (Visit::user().IsUserSignedIn()) Visit::user().logout();
        adult.restart();
        adult.start();
        adult.tap("profileButton");
        adult.tap("signIn");
        adult.passGate();
        adult.wait(1);
        adult.tap("family");
        adult.wait(0.8);
        adult.tap(form);
        adult.wait(0.3);
        adult.tap("email/Field");
        adult.type(address);
        adult.tap("password/Field");
        adult.type("Secret123");
        adult.tap(button);
        adult.wait(3);
    };
    const auto isAsked = [] { return engine::world().findByName("ConfirmationDialog") != nullptr; };
    play(0);
    fillIn("createAccount", "eva@exampel.org", "signUp");
    // The first account takes over the stars without a question, as they belong to nobody else
    // yet.
    CHECK((!isAsked() && Visit::user().pdata().CalculateTotalStars() == 3));

    fillIn("createAccount", "eva@example.org", "signUp");
    REQUIRE(isAsked());
    const auto expectText = [](const std::string& part) {
        const std::string text =
            Visit::object("ConfirmationDialog").get<KelvaroNotificationManagerScript>()->questionText->text;
        CAPTURE(text);
        CHECK(text.find(part) != text.npos);
    };
    // The dialog names the account that has the stars, with most of the address hidden.
    expectText("have them. To keep them, sign in there.\ne…@exampel.org");
    adult.tap("Cancel");
    CHECK_FALSE(Visit::user().IsUserSignedIn());
    // The form is still there after cancelling, filled in as before. With "Confirm" the second
    // account begins, without the first one's stars.
    adult.tap("signUp");
    adult.tap("Confirm");
    adult.wait(3);
    CHECK((Visit::user().IsUserSignedIn() && Visit::user().pdata().CalculateTotalStars() == 0));

    // The capital letter makes no difference: it is the first account, and its three stars are
    // back.
    fillIn("withEmail", "Eva@exampel.org", "logIn");
    CHECK((!isAsked() && Visit::user().pdata().CalculateTotalStars() == 3));
    fillIn("withEmail", "eva@example.org", "logIn");
    CHECK(isAsked());
    adult.tap("Cancel");
    // Won while signed out, after the first account had taken the earlier stars. From here on even
    // signing in to that account brings the question.
    play(1);
    fillIn("withEmail", "eva@exampel.org", "logIn");
    CHECK(isAsked());
    adult.tap("Cancel");
    fillIn("createAccount", "dad@example.org", "signUp");
    REQUIRE(isAsked());
    expectText("only those that were won since then.\ne…@exampel.org");
    adult.tap("Confirm");
    adult.wait(3);
    // Three and not six: the new account gets only the stars of level 1, as those of level 0 stay
    // with the first account.
    CHECK(Visit::user().pdata().CalculateTotalStars() == 3);

    Backend::Sqlite(engine::cloud().localFile).run("DELETE FROM tokens");  // as a new password does
    adult.restart();
    adult.start();
    fillIn("createAccount", "new@example.org", "signUp");
    REQUIRE(isAsked());
    // After the session has been ended from the cloud, the dialog names the account last used,
    // which now holds the stars.
    expectText("To keep them, sign in there.\nd…@example.org");
}

TEST_CASE(
    "what was won with a login that the school has ended goes into a new family's account, if it is wished") {
    Visit adult;
    UserManagerScript& user = Visit::user();
    adult.foundSchool();
    adult.letStudentPlay("Emil");
    // Copied before logging out, as afterwards there is no current player to ask for them.
    const std::string emil = user.GetCurrentPlayerId(), group = user.GetCurrentPlayerGroupId();
    const auto login = adult.await(user.services.FIBCreateRemoteAccess(emil, group, "emil")).Value();
    user.logout();
    REQUIRE(adult.await(user.completion.SignInRemoteStudent(login.userName, login.password)).DidSignInWork());
    const auto openProfile = [&] {
        adult.restart();
        adult.start();
        adult.tap("profileButton");
    };
    const auto question = [] {
        return Visit::object("ConfirmationDialog")
            .get<KelvaroNotificationManagerScript>()
            ->questionText->text;
    };
    openProfile();
    Visit::user().SavePlayerProgress(
        [](PData& child) {
            child.SetJLevelProgress("Animals", 0, {true, true, true});
            child.kelvaroTokens = 7;
        },
        {}, false);
    // The painting's file name carries the player's id, so it has to be carried over to a new
    // player separately from the stars.
    engine::files().writeLater("S_Animals_pid_" + emil + ".png", std::string("a painting"));
    // Gives the delayed write time to finish before the session is ended and the app restarted.
    adult.wait(2);
    Backend::Sqlite(engine::cloud().localFile).run("DELETE FROM tokens");
    openProfile();
    // All that follows is about a lapsed login, so the test stops here if the deleted tokens went
    // unnoticed.
    REQUIRE(Visit::user().session.hasLapsed());

    adult.tap("signOut");
    adult.passGate();
    adult.wait(0.5);
    // Signing out would give up what was won, so there is a warning first. Cancelling leaves all
    // as it is for the sign-up below.
    CHECK(question().find("If you leave it") != std::string::npos);
    adult.tap("Cancel");
    adult.tap("signIn");
    adult.passGate();
    adult.wait(1);
    adult.tap("family");
    adult.wait(0.8);
    adult.tap("createAccount");
    adult.wait(0.3);
    adult.tap("email/Field");
    adult.type("mum@example.org");
    adult.tap("password/Field");
    adult.type("Secret123");
    adult.tap("signUp");
    adult.wait(0.5);
    CHECK(question().find("Shall all that was won") != std::string::npos);
    const auto expect = [](int stars, const std::string& name) {
        const PData& child = Visit::user().pdata();
        // Stars, tokens and painting go together: with 3 stars there are 7 tokens and a file under
        // the current player's id, and with 0 stars there is none of them.
        CHECK((child.CalculateTotalStars() == stars && child.kelvaroTokens == (stars > 0 ? 7 : 0)));
        CHECK(child.studentsName == name);
        const std::string painting = "S_Animals_pid_" + Visit::user().GetCurrentPlayerId() + ".png";
        CHECK(engine::files().exists(painting) == (stars > 0));
    };
    SUBCASE("yes") {
        adult.tap("Yes");
        adult.wait(4);
        REQUIRE(Visit::user().IsFamilyAccount());
        expect(3, "Emil");
    }
    SUBCASE("no, as on a tablet that many use") {
        adult.tap("No");
        adult.wait(4);
        REQUIRE(Visit::user().IsFamilyAccount());
        expect(0, "Player");
        Visit::user().logout();
        adult.wait(0.5);
        // What was declined doesn't come back after signing out either: the player then has no
        // name, no stars and no painting.
        expect(0, "");
    }
}

TEST_CASE("a teacher founds a school from the adult's screen, and its details aren't lost on the way") {
    Visit teacher;
    teacher.tap("profileButton");
    teacher.tap("signIn");
    teacher.passGate();
    teacher.wait(1);
    teacher.tap("teacher");
    teacher.wait(0.8);
    teacher.signUp();
    CHECK(Visit::user().IsSchoolAccount());
    for (const char* field : {"school/Field", "city/Field", "country/Field"}) {
        // Checked before each of the three fields is filled, so the button has to wait for the
        // last one.
        CHECK_FALSE(Visit::object("sendSchool").get<engine::Button>()->interactable);
        teacher.tap(field);
        teacher.type("Elm");
    }
    // The first attempt fails. The second succeeds without typing again, which shows that the
    // fields have kept their text.
    teacher.cloud("away");
    teacher.tap("sendSchool");
    teacher.wait(1);
    teacher.see("That didn't get through. Please try again.");
    teacher.cloud("fine");
    teacher.tap("sendSchool");
    teacher.wait(3);
    CHECK(Visit::scene() == Visit::startScreen);
    // Read back from the cloud and not from the form, so it proves that the details have arrived.
    const auto account = teacher.await(Visit::user().session.GetCurrentUserReference().get());
    CHECK(account.value.dump().find("Elm") != std::string::npos);

    // It can be corrected later.
    teacher.tap("accountTab");
    teacher.reach("changeSchool");
    teacher.passGate();
    teacher.wait(2);
    teacher.tap("city/Field");
    // The field comes with the old value in it. The cursor goes to its end, so that "Elm" becomes
    // "Elmton".
    teacher.press("end");
    teacher.type("ton");
    teacher.tap("sendSchool");
    teacher.wait(3);
    CHECK(Visit::scene() == Visit::startScreen);
    const auto corrected = teacher.await(Visit::user().session.GetCurrentUserReference().child("city").get());
    CHECK(corrected.value == "Elmton");
}

TEST_CASE("a link asks for notifications, and either answer leads to the start screen") {
    Visit adult;
    engine::links().open("kelvaro://open?OpenScreen=NotificationScreen");
    adult.wait(1);
    adult.tap("allow");
    // Allowing brings up a panel that has to be confirmed. The screen stays, and "Not now" can
    // still be chosen.
    adult.tap("Panel/Confirm");
    adult.tap("Not now");
    adult.wait(2.5);
    CHECK(Visit::scene() == Visit::startScreen);
    CHECK(Visit::timesReported("Push Notif Later") == 1);
}

TEST_CASE_FIXTURE(FirstStart, "a link on a new device leads to the sign-up, and that to the start screen") {
    engine::links().open("kelvaro://open?OpenScreen=SignUpScreen");
    wait(2);
    // The link goes to a scene of its own and not to the pager's SignUpScreen, so the pager's
    // helpers aren't used here.
    CHECK(scene() == "LoginScreen");
    signUp();
    CHECK(scene() == startScreen);
}

TEST_CASE_FIXTURE(FirstStart, "the plain pager scrolls to its last page, and starts from there") {
    // Two positions mean two pages, so a single tap reaches the last one, at -900. The same strip
    // isn't scrolled any further: the next tap is on "Start", and it leaves for the start screen.
    add(R"({"name": "plain", "Canvas": {"sortingOrder": 5},
        "OnboardingManager": {"pagesXPositions": [0, -900], "strip": "strip", "nextButton": "on"}, "children": [
          {"name": "strip", "Box": {}},
          {"template": "templates/forms/PrimaryButton.json", "name": "on",
           "Button": {"onClick": "OnboardingManager.scrollToNextPage"}}]})");
    tap("on");
    wait(0.5);
    CHECK(object("strip").get<engine::Box>()->position.x == doctest::Approx(-900));
    tap("Start");
    wait(2.5);
    CHECK(scene() == startScreen);
}
