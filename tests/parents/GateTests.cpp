/*
 * Tries to get past the parental gate as a child would, by tapping, dragging, typing and guessing,
 * and checks that an adult with the right number does get through. Most cases drive a Visit, ask
 * with askParent and then look at whether the callback ran and whether the gate is still shown.
 * Two of them compare a snapshot of the account from before the taps with one from after them. The
 * last case opens no gate: it searches the scene and template files for forbidden bindings.
 */
#include <fmt/ranges.h>

#include <sstream>

#include "app/gate/ParentalWindow.h"
#include "app/road/Ask.h"
#include "engine/core/Contains.h"
#include "engine/core/Pattern.h"
#include "engine/core/ReadFile.h"
#include "engine/input/TextInput.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/Toggle.h"
#include "tests/parents/Visit.h"

using namespace Kelvaro;

namespace {

// Reads the number from the window itself, so the gate must be there when this is called. Ask for
// it again after each new gate.
std::string rightAnswer() { return Visit::object("parentalGate").get<ParentalWindow>()->answer->answer; }

/// What a child must not be able to change.
engine::Json accountAsItIs() {
    const UserManagerScript& user = Visit::user();
    const UData& account = user.udata();
    // The order of the values matters only in that both snapshots have the same one. Opened
    // addresses are among them, so a tap that leaves the app shows up as a change too.
    return {
        user.session.fib_currentUserId(), user.IsLockedPlayer(),          account.useDoReMi,
        account.sendKelvaroEmailAllowed,  account.sendKelvaroNewsAllowed, user.pdata().studentsName,
        user.pdata().studentsAge,         engine::device().openedUrls,    user.groups.playerGroups.size()};
}

/// Each button and switch below it, wherever it has been scrolled to, and then all of the gate but its cross.
int tapAllOf(Visit& child, const std::string& page, const std::vector<std::string>& spared = {}) {
    int gatesMet = 0;
    // Gathered before the first click, because a click may remove controls or add new ones. The
    // references are checked again in the loop, and whatever has gone by then is passed over.
    std::vector<engine::Ref<engine::Control>> controls;
    for (auto* control : Visit::object(page).getAll<engine::Control>()) controls.push_back(control);
    for (const auto& control : controls) {
        if (!control || engine::contains(spared, control->object().name)) continue;
        // Called on the control directly, not through a touch at its place, so a control outside
        // the visible part is reached as well.
        if (auto* button = control->get<engine::Button>()) button->click();
        if (auto* toggle = control->get<engine::Toggle>()) toggle->toggle();
        child.wait(2);  // a tile says its name first
        if (!Visit::shows("parentalGate")) continue;
        ++gatesMet;
        child.tapEverything({"close"});
        // The keyboard may move the focus and press whatever has it, but may not open the gate
        // either.
        for (const char* key : {"return", "space", "tab", "tab", "return"}) child.press(key);
        CHECK(Visit::shows("parentalGate"));
        // Closes the gate, so that the next control starts without one and each gate is counted
        // once.
        child.press("escape");
    }
    return gatesMet;
}

}  // namespace

TEST_CASE("the gate opens to the right number alone, dragged or typed, and forgets when it is closed") {
    Visit adult;
    int opened = 0, forgotten = 0;
    askParent([&] { ++forgotten; });
    // Closing the gate drops the callback. Even when the same window is shown again and answered
    // rightly, it must not run, so forgotten stays 0.
    adult.press("escape");
    Visit::object("parentalGate").show();
    adult.passGate();
    askParent([&] { ++opened; });
    adult.passGate();
    askParent([&] { ++opened; });
    adult.wait(0.1);
    // The letter in front is no part of a number, and the answer is still taken as right.
    adult.type("x" + rightAnswer());
    adult.press("return");
    CHECK(opened == 2);
    CHECK(forgotten == 0);
    CHECK_FALSE(Visit::shows("parentalGate"));
}

TEST_CASE("who guesses is sent away each time, and after three guesses in a row for a minute") {
    Visit child;
    int opened = 0;
    const auto ask = [&] {
        askParent([&] { ++opened; });
        child.wait(0.1);
    };
    const auto guess = [&](bool isDragged) {
        ask();
        // Always a wrong number: 25 if the answer is 16, and 16 for any other answer, such as 49.
        const std::string wrong = rightAnswer() == "16" ? "25" : "16";
        if (isDragged) {
            child.drag("square" + wrong, "Panel/answer");
            child.drag("square" + rightAnswer(), "Panel/answer");  // it is too late for that
        } else {
            child.type(wrong);
            child.press("return");
            // The first return has settled the matter, so the right number after it must not open
            // anything.
            child.type(rightAnswer());
            child.press("return");
        }
        // Leaves the gate time to disappear after the wrong answer.
        child.wait(0.7);
        CHECK_FALSE(Visit::shows("parentalGate"));
    };
    // Two wrong guesses and then a right one: the gate still opens, as it takes three in a row to
    // bring the break.
    guess(true);
    guess(false);
    ask();
    child.passGate();
    CHECK(opened == 1);
    // Now three without a right one between them, and dragged and typed guesses count together.
    for (const bool isDragged : {true, true, false}) guess(isDragged);
    ask();
    child.see("A short break");
    // During the break even the right number has no effect, so opened is still 1 until the last
    // passGate makes it 2.
    child.type(rightAnswer());
    child.press("return");
    child.press("escape");
    CHECK_FALSE(Visit::shows("parentalGate"));
    ask();
    // The gate stays open all the while: the notice goes by itself when the minute is over.
    child.wait(60);
    child.missing("A short break");
    child.passGate();
    CHECK(opened == 2);
}

TEST_CASE("each number is at its place when the gate opens, however it was left") {
    Visit child;
    child.use(Play::Hand::Touch);
    const std::vector<std::string> numbers{"16", "25", "36", "49", "64", "81"};
    const auto places = [&] {
        std::vector<engine::Vec2> all;
        // Rounded, so that tiny differences in the arithmetic don't count as another place.
        for (const std::string& number : numbers)
            all.push_back(glm::round(child.placeOf("square" + number).center()));
        return all;
    };
    std::vector<engine::Vec2> atFirst;
    for (int visit = 0; visit < 24; ++visit) {
        askParent([] {});
        child.wait(0.1);
        // The first opening sets the standard for the other 23.
        if (atFirst.empty()) atFirst = places();
        CHECK(places() == atFirst);
        child.hold(1, "square" + numbers[visit % 6]);
        child.move(1, "Panel/question");
        // The second finger never takes the number the first one holds. The distance between them
        // grows by one every six visits: visit 0 takes the numbers at 0 and 1, visit 6 those at 0
        // and 2, visit 18 those at 0 and 4.
        child.hold(2, "square" + numbers[(visit + 1 + visit / 6) % 6]);
        child.move(2, "Panel/task");
        if (visit % 3 == 0) child.release(1);  // a slip
        child.press("escape");
        // The remainders by 2, 3 and 4 mix the ways of leaving: with a pause or without, with one
        // finger lifted before or after closing, and with a gate opened again in between. Visit 1,
        // for instance, has no pause, opens the gate again and lifts both fingers only then.
        if (visit % 2 == 0) child.wait(0.3);
        if (visit % 4 == 1) askParent([] {});  // while the fingers are still down
        child.wait(0.05);
        if (visit % 3 != 0) child.release(1);
        child.release(2);
        // Closes the gate that was opened again on some visits, so that the next visit begins
        // without one.
        child.press("escape");
        CHECK_FALSE(Visit::shows("parentalGate"));
    }
}

TEST_CASE("the gate is answered by keyboard after a field was typed into, and by the number pad") {
    Visit adult;
    adult.tap("profileButton");
    adult.tap("name/button");
    adult.passGate();
    adult.type("Ida");
    adult.press("return");
    // If the name's field still took the text, the digits below would go there and not to the
    // gate.
    CHECK_FALSE(engine::isTextInputOn());
    // The prefix makes key names: the digit 4 is pressed as "4" in the first round and as "keypad
    // 4" in the second.
    for (const char* pad : {"", "keypad "}) {
        askParent([] {});
        adult.wait(0.1);
        for (const char digit : rightAnswer()) adult.press(pad + std::string(1, digit));
        // Pressing the keys of all digits leaves just the first in the field, and the rest is
        // entered as text. With 49 the field holds "4" here, and "9" follows.
        CHECK(Visit::object("parentalGate").get<ParentalWindow>()->answer->typed->text ==
              rightAnswer().substr(0, 1));
        adult.type(rightAnswer().substr(1));
        adult.press("return");
        CHECK_FALSE(Visit::shows("parentalGate"));
    }
}

TEST_CASE("no tap on the adult's screen gets past the gate, or changes an account") {
    Visit child;
    std::vector<std::string> spared{"leaveProfile", "groupsTab", "accountTab", "toolsTab"};
    // A lower bound for the gates met, so that the test can't pass because nothing was tapped. A
    // student at school meets fewer of them.
    int leastGates = 9;
    SUBCASE("without an account") {}
    SUBCASE("of a family") { child.signUp(); }
    SUBCASE("of a student at school") {
        child.foundSchool();
        child.letStudentPlay("Ida");
        spared.push_back("signOut");  // that makes room for the next student
        leastGates = 4;
    }
    // Taken after the subcase has signed up or let a student play, since these change the account
    // themselves.
    const engine::Json before = accountAsItIs();
    child.tap("profileButton");
    int gatesMet = tapAllOf(child, "side", spared);
    // The tabs were spared above, as tapping them there would have changed the page; here each is
    // opened in its turn.
    child.tap("toolsTab");
    gatesMet += tapAllOf(child, "toolsContent");
    child.tap("accountTab");
    gatesMet += tapAllOf(child, "accountContent");
    // Gives anything that a tap has set off late the time to show in the checks.
    child.wait(3);
    CHECK(gatesMet >= leastGates);
    CHECK(Visit::scene() == Visit::startScreen);
    CHECK(accountAsItIs() == before);
}

TEST_CASE("no tap on the first-run screens leaves the app or makes an account") {
    Visit child(/*isFirstStart=*/true);
    const engine::Json before = accountAsItIs();
    for (int round = 0; round < 16; ++round) {
        child.tapEverything({"playNow", "home", "noAccount", "start", "previous"});
        child.wait(1.5);
        // Nothing is spared here, so the gate's cross is tapped too.
        if (Visit::shows("parentalGate")) child.tapEverything();
    }
    CHECK(Visit::shows("LastScreen"));
    CHECK(Visit::timesReported("Parent control success") == 0);
    CHECK(accountAsItIs() == before);
}

TEST_CASE("no button of a child's screen is bound to what belongs behind the gate") {
    const std::vector<std::string> adults{"Creator",         "ChallengeEditor", "LevelSelection",
                                          "PictureProfiles", "PictureResults",  "LoginScreen"};
    // Finds a scene's name only where it is a target, right after a bracket or as the value of
    // "scene", as in "scene": "Creator". The same word within a longer text doesn't count.
    const engine::Pattern road(fmt::format(R"((\(|"scene": ")({})["\)])", fmt::join(adults, "|")));
    const engine::Pattern operation(
        R"(SceneHelper\.(contact|view|delete|reset|logout|checkOut(Fablink|Music)|goToLogin|startDel|parentalGateWas))");
    int files = 0;
    for (const char* folder : {"scenes", "templates"}) {
        for (auto& entry :
             std::filesystem::recursive_directory_iterator(std::filesystem::path(KELVARO_ASSETS) / folder)) {
            // The adults' own scenes may hold such bindings, so files named after them are left
            // out.
            if (!entry.is_regular_file() || engine::contains(adults, entry.path().stem().string())) continue;
            if (entry.path().parent_path().filename() == "profiles") continue;  // parts of those screens
            ++files;
            std::istringstream lines(engine::readFile(entry.path()).value());
            for (std::string line; std::getline(lines, line);) {
                // A plain search comes first, and the patterns run only on lines that hold one of
                // the words. A binding must stand on one line to be found.
                auto holds = [&](const auto& text) { return line.find(text) != line.npos; };
                if (holds("SceneHelper.")) CHECK_MESSAGE(!operation.isFoundIn(line), entry.path());
                if (std::ranges::any_of(adults, holds) && !holds("KelvaroProfile2.openTool"))
                    CHECK_MESSAGE(!road.isFoundIn(line), entry.path());
            }
        }
    }
    // Without this, an empty or wrong folder would pass unnoticed.
    CHECK(files > 100);
}
