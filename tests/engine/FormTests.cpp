/*
 * Plays a person at the form templates and checks what fields, lists, dialogs and buttons then
 * hold and show. A stage puts a string of scene objects on a canvas and feeds pointer, wheel, key
 * and text events to the engine's input, with a frame after each, so a check right after a call
 * sees its effect. Waits matter to the tests: clicks that follow each other quickly count as
 * double or triple clicks, and scrolling needs time to come to rest. Where a test sets a value
 * from code, it runs a frame before it measures what is shown.
 */
#include <sstream>

#include "engine/graphics/Camera.h"
#include "engine/input/Clipboard.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"
#include "engine/ui/forms/Dialog.h"
#include "engine/ui/forms/DropDown.h"
#include "engine/ui/forms/FieldText.h"
#include "engine/ui/forms/InputField.h"
#include "engine/ui/forms/ScrollView.h"
#include "engine/ui/forms/Slider.h"
#include "engine/ui/forms/Toggle.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

/// What is on a canvas of 1280 by 720, and a person at it.
struct FormStage : Stage {
    // The objects are a comma-separated run of JSON objects without outer brackets; they become
    // the children of the canvas, beside the camera. Canvas units need not be pixels once the
    // screen is not 1280 by 720, so tests ask pointAt for a position instead of using the numbers
    // of the scene.
    explicit FormStage(const std::string& objects, int width = 1280, int height = 720)
        : Stage(R"-([{"name": "Camera", "Camera": {}}, {"name": "Canvas", "Canvas": {"turnsWithScreen": true,
                     "referenceSize": [1280, 720]}, "children": [)-" +
                    objects + "]}]",
                width, height) {}

    /// The middle of a thing, or a share of its width and height from there.
    Vec2 pointAt(const std::string& name, Vec2 aside = Vec2(0)) {
        // Extents are half the size, so aside counts in whole widths and heights: {0.5, 0} is the
        // middle of the right edge, {-0.5, -0.5} the lower left corner, and {-0.49, 0} lies just
        // inside the left edge.
        const Bounds bounds = object(name).get<Box>()->worldBounds();
        return the<Camera>().toScreen(bounds.center + bounds.extents * 2.f * Vec3(aside, 0));
    }
    void press(Vec2 point, bool isFinger = false) { feed(PointerPressed{0, point, isFinger}); }
    void move(Vec2 point) { feed(PointerMoved{0, point}); }
    void release(Vec2 point) { feed(PointerReleased{0, point}); }
    void turnWheel(Vec2 point, float steps) { feed(WheelTurned{point, {0, steps}}); }
    // The place is asked for again before the release, because the frame that follows the press
    // may have moved the thing.
    void tap(const std::string& name, Vec2 aside = Vec2(0)) {
        press(pointAt(name, aside));
        release(pointAt(name, aside));
    }
    void type(const std::string& text) { feed(TextTyped{text}); }
    /// "tab", "shift+left", "control+shift+z" …
    void key(std::string name) {
        KeyStroke stroke;
        // Takes a modifier off the front of the name and tells whether it was there. Control is
        // looked for first, so the order in the name matters: "control+shift+z" becomes z with
        // both held, while "shift+control+z" would become a key called "control+z" with shift
        // alone.
        auto held = [&](const std::string& modifier) {
            if (!name.starts_with(modifier + "+")) return false;
            name.erase(0, modifier.size() + 1);
            return true;
        };
        stroke.control = held("control");
        stroke.shift = held("shift");
        stroke.key = name;
        // The press and the release are separate events, so one key takes two frames.
        feed(KeyPressed{stroke});
        feed(KeyReleased{name});
    }
    void keys(const std::string& names) {
        std::istringstream list(names);
        for (std::string name; list >> name;) key(name);
    }
    InputField& field(const std::string& name) { return *object(name).getBelow<InputField>(); }

private:
    // The frame lets the engine act on this event before the next one is fed. A key that moves the
    // focus has done so by the time the following text is typed.
    void feed(InputEvent event) {
        engine.input.feed(std::move(event));
        frames(1);
    }
};

// Builds one JSON object. The place is a JSON array, and set holds the members of an object
// without its braces, so it may be empty.
std::string textField(const std::string& name, const std::string& place, const std::string& set) {
    return R"-({"template": "templates/forms/TextField.json", "name": ")-" + name +
           R"-(", "Box": {"position": )-" + place + R"-(}, "set": {)-" + set + "}}";
}

std::string signIn() { return testFile("engine/SignIn.json"); }

}  // namespace

TEST_CASE("typing and keys edit a text as people expect") {
    struct Case {
        std::string before, keys, typed, after;
    };
    // The keys start with the caret at the end of before. In "the cat sat", home and control+right
    // put the caret behind "the", control+shift+right selects " cat", and the typed " dog"
    // replaces it. So a jump to the right stops at the end of a word and a jump to the left at the
    // start of one.
    const Case cases[] = {
        {"the cat", "end control+left", "fat ", "the fat cat"},
        {"the cat sat", "home control+right control+shift+right", " dog", "the dog sat"},
        {"the cat sat", "control+backspace", "lay", "the cat lay"},
        {"the cat", "home delete delete", "T", "Te cat"},
        {"abc", "shift+left shift+left", "x", "ax"},
        {"abc", "left left backspace", "", "bc"},
        {"abc", "control+a backspace control+z", "", "abc"},
        {"abc", "backspace backspace control+z control+shift+z", "d", "ad"},
        {"abc", "shift+home control+x end control+v control+v", "", "abcabc"},
        // A family is one character, and so is a flag.
        {"a👨‍👩‍👧b", "left backspace", "", "ab"},
        {"a👨‍👩‍👧b", "home right right", "!", "a👨‍👩‍👧!b"},
        {"🇳🇱🇮🇸", "backspace", "", "🇳🇱"},
        // Hebrew runs from right to left: left goes on in the text. Of a letter with its point,
        // the point goes first.
        {"שלום", "home left", "x", "שxלום"},
        {"שלום עולם", "control+right", "- ", "שלום - עולם"},
        {"בָּ", "backspace", "", "בָ"},
    };
    FormStage stage(textField("Name", "[0, 0]", ""));
    InputField& field = stage.field("Name");
    for (const Case& c : cases) {
        INFO(c.before, " | ", c.keys);
        field.text = c.before;
        field.select();
        stage.frames(1);
        // The caret has to be at the end with nothing selected, whatever select() did. Otherwise
        // the first typed character or backspace could take the whole text with it.
        stage.key("control+end");
        stage.keys(c.keys);
        if (!c.typed.empty()) stage.type(c.typed);
        CHECK(field.text == c.after);
        // Letting go of the field makes select() in the next case begin anew, not in a field that
        // is still in use.
        focus().set(nullptr);
    }
}

TEST_CASE("a field takes what it asks for, and shows everything as it was typed") {
    FormStage stage(textField("Name", "[0, 0]", ""));
    InputField& field = stage.field("Name");
    using Content = InputField::Content;
    struct Case {
        Content content;
        int limit;
        std::string typed, taken;
    };
    // The newline becomes a space and the control character is dropped. The limit counts
    // characters as people see them, so a, b and the family are three. A number keeps its first
    // separator and loses the second. Of "12-٣a4567" the dash and the letter go, the Arabic-Indic
    // three becomes 3, and the limit of four ends the text at 1234.
    const Case cases[] = {
        {Content::Any, 0, "<b>1 &amp; 2</b>\n\x01", "<b>1 &amp; 2</b> "},
        {Content::Any, 3, "ab👨‍👩‍👧cd", "ab👨‍👩‍👧"},
        {Content::Name, 0, "  Anna  Lena", "Anna Lena"},
        {Content::Email, 0, " anna@example.org ", "anna@example.org"},
        {Content::Number, 0, "-1,5.7x", "-1,57"},
        {Content::Digits, 4, "12-٣a4567", "1234"},
    };
    int changes = 0;
    field.onChanged.connect([&](InputField*) { ++changes; });
    for (const Case& c : cases) {
        INFO(c.typed);
        field.content = c.content;
        field.characterLimit = c.limit;
        field.text.clear();
        field.select();
        // Set back just before the typing, so that clearing and selecting cannot be counted.
        changes = 0;
        stage.type(c.typed);
        CHECK(field.text == c.taken);
        // The view must show tags and entities such as <b> and &amp; as plain characters instead
        // of reading them as markup.
        CHECK(field.view->layout().text() == c.taken);
        // A typed text is told once as a whole, not once for each character.
        CHECK(changes == 1);
    }
    // A text set by code is shown without telling onChanged, so the count stays at the one of the
    // last case.
    field.text = "set from outside";
    stage.frames(2);
    CHECK(changes == 1);
}

TEST_CASE("a mouse places the caret, selects by dragging, a word by two clicks, all by three") {
    FormStage stage(textField("Name", "[0, 0]", R"-("Field:InputField.text": "the cat sat on the mat")-"));
    InputField& field = stage.field("Name");
    stage.frames(1);
    const Vec2 start = stage.pointAt("Text", {-0.49f, 0});
    stage.press(start);
    stage.move(start + Vec2(60, 0));
    // This lies beyond the end of the words, and the selection still reaches the last character.
    stage.move(start + Vec2(400, 0));
    stage.release(start + Vec2(400, 0));
    CHECK(field.selectedText() == "the cat sat on the mat");
    // Without this pause the first click below could count as the second one after the drag.
    stage.seconds(1);
    // The three clicks come two frames apart at the same point, inside "the": the first places the
    // caret and selects nothing, the second takes the word, the third everything.
    for (const char* selected : {"", "the", "the cat sat on the mat"}) {
        stage.press(start + Vec2(20, 0));
        stage.release(start + Vec2(20, 0));
        CHECK(field.selectedText() == selected);
    }
}

TEST_CASE("a password stays out of sight and out of the clipboard") {
    FormStage stage(R"-({"template": "templates/forms/PasswordField.json"})-");
    InputField& field = stage.field("PasswordField");
    setClipboardText("before");
    stage.tap("Field");
    stage.type("open sesame");
    // One dot stands for each character: "open sesame" has eleven, and the "!" typed later makes
    // it twelve.
    CHECK(field.view->layout().text() == "•••••••••••");
    // Neither copying nor cutting reaches the clipboard, and a cut that is refused must leave the
    // text whole as well.
    stage.keys("control+a control+c control+x");
    CHECK(clipboardText() == "before");
    CHECK(field.text == "open sesame");
    // Control+left goes to the very start and not to "sesame", because a stop between the words
    // would give away where the space is.
    stage.keys("end control+left");  // nor do its words show
    stage.type("!");
    CHECK(field.text == "!open sesame");
    stage.tap("Show");
    CHECK(field.view->layout().text() == "!open sesame");
    stage.seconds(0.5);
    stage.tap("Show");
    CHECK(field.view->layout().text() == "••••••••••••");
    setClipboardText("Tulip 72\r\n");  // with the end of its line
    // The pasted text replaces the selected one and loses its line end, which would otherwise
    // become part of the password.
    stage.keys("control+a control+v");
    CHECK(field.text == "Tulip 72");
}

TEST_CASE("a passcode goes from field to field, back, and takes a code that was copied") {
    std::string row;
    // Four fields in a row take one digit each. The first three name the field after them by its
    // path, such as /Canvas/1/Field; the last has no next.
    for (int i = 0; i < 4; ++i) {
        std::string set = R"-("Field:Box.size": [0, 84], "Field:InputField.characterLimit": 1,
                              "Field:InputField.content": "Digits")-";
        if (i < 3)
            set += R"-(, "Field:InputField.next": "/Canvas/)-" + std::to_string(i + 1) + R"-(/Field")-";
        row += (i ? "," : "") + textField(std::to_string(i), "[" + std::to_string(i * 110) + ", 0]", set);
    }
    FormStage stage(row);
    auto code = [&] {
        std::string all;
        // A dot after each field makes the empty ones visible: "1.2.3.." is three digits and an
        // empty fourth field.
        for (int i = 0; i < 4; ++i) all += stage.field(std::to_string(i)).text + ".";
        return all;
    };
    stage.field("0").select();
    for (const char* digit : {"1", "2", "3"}) stage.type(digit);
    CHECK(code() == "1.2.3..");
    // The focus has already moved on to the empty fourth field. Backspace there goes back and
    // deletes the 3 of the third, which is why the 7 typed next lands in the third field and moves
    // the focus on again.
    stage.keys("backspace");
    CHECK(code() == "1.2...");
    stage.type("7");
    CHECK(code() == "1.2.7..");
    CHECK(focus().holder() == &stage.field("3"));
    setClipboardText("9876");
    stage.field("0").select();
    // One paste into the first field spreads over the row, a digit to each field, and replaces the
    // digits that were there.
    stage.key("control+v");
    CHECK(code() == "9.8.7.6.");
}

TEST_CASE("what an input method composes is seen at the caret and belongs to the text once it is chosen") {
    FormStage stage(textField("Name", "[0, 0]", R"-("Field:InputField.text": "ab")-"));
    InputField& field = stage.field("Name");
    field.select();
    stage.frames(1);
    stage.keys("end left");
    // The caret is between a and b. What is being composed appears there in the view, while the
    // text of the field stays "ab" until the choice arrives as typed text.
    stage.engine.input.feed(TextComposed{"にほ", 2});
    stage.frames(1);
    CHECK(field.view->layout().text() == "aにほb");
    CHECK(field.text == "ab");
    stage.key("backspace");  // is for the input method
    CHECK(field.text == "ab");
    // The chosen text takes the place of what was composed: the view shows 日本 and no trace of にほ.
    stage.type("日本");
    CHECK(field.text == "a日本b");
    CHECK(field.view->layout().text() == "a日本b");
}

TEST_CASE("a list runs on when it is let go, holds at its ends, and lets taps through") {
    std::string rows;
    for (int i = 0; i < 20; ++i)
        rows += (i ? "," : "") + (R"-({"name": "row)-" + std::to_string(i) +
                                  R"-(", "Box": {"size": [0, 100]}, "Image": {}, "Button": {}})-");
    FormStage stage(R"-({"template": "templates/forms/ScrollList.json", "set": {"View/Rows.children": [)-" +
                    rows + "]}}");
    auto& view = stage.the<ScrollView>();
    int taps = 0, moves = 0;
    for (Button* row : stage.object("Rows").getAll<Button>()) row->onClick.connect([&] { ++taps; });
    view.onValueChanged.connect([&](Vec2) { ++moves; });
    // Position 1 is the top of the list; it falls as the list moves on to later rows.
    CHECK(view.verticalPosition() == 1);
    stage.tap("row2");
    CHECK(taps == 1);

    const Vec2 start = stage.pointAt("row2");
    // The finger covers the way in six equal moves, a frame apart, so it still has speed when it
    // lets go. Upwards is positive, and dragging up brings later rows into view.
    auto flick = [&](float way) {
        stage.press(start, /*isFinger=*/true);
        for (int i = 1; i <= 6; ++i) stage.move(start + Vec2(0, way * float(i) / 6));
        stage.release(start + Vec2(0, way));
    };
    flick(150);
    // Measured at the moment of letting go, so that whatever the list travels after this is its
    // own running on.
    const float letGo = view.verticalPosition();
    CHECK(letGo < 0.95f);
    stage.seconds(3);
    CHECK(view.verticalPosition() < letGo - 0.1f);
    CHECK_FALSE(view.isMoving());
    // The finger came down on row2 and went up again, but a drag must not count as a tap on the
    // row beneath it.
    CHECK(taps == 1);
    CHECK(moves > 10);

    flick(150);
    stage.press(start);  // stops it, and taps nothing
    stage.release(start);
    CHECK_FALSE(view.isMoving());
    CHECK(taps == 1);

    // Back at the top there is nothing above row0, so pulling down by 200 pixels goes past the
    // end.
    view.setVerticalPosition(1);
    stage.frames(1);
    stage.press(start);
    stage.move(start - Vec2(0, 50));
    stage.move(start - Vec2(0, 200));
    stage.frames(1);
    // The upper edge of the first row measured against that of the list: below zero means a gap
    // has opened at the top.
    const float above = stage.object("row0").get<Box>()->worldCorners()[1].y -
                        stage.object("ScrollList").get<Box>()->worldCorners()[1].y;
    CHECK(above < 0);  // it gives a little …
    stage.release(start - Vec2(0, 200));
    stage.seconds(1);
    CHECK(view.verticalPosition() == 1);  // … and comes back

    // The middle of the row is what has to be in view in the end; the second gives the list time
    // to get there.
    view.reveal(*stage.object("row15").get<Box>());
    stage.seconds(1);
    CHECK(stage.object("ScrollList")
              .get<Box>()
              ->worldBounds()
              .contains(stage.object("row15").get<Box>()->worldBounds().center));
}

TEST_CASE("on a page longer than the screen the field in use is always in view") {
    std::string fields;
    for (int i = 0; i < 9; ++i) fields += (i ? "," : "") + textField(std::to_string(i), "[0, 0]", "");
    FormStage stage(R"-({"template": "templates/forms/Page.json",
                         "set": {"View/Content/Card.children": [)-" +
                        fields + "]}}",
                    360, 640);
    const Vec2 screen = stage.engine.graphics.screenSize();
    // Takes two opposite corners of the field, so a field that is cut off at an edge does not
    // count as in view.
    auto isInView = [&](const std::string& field) {
        const Vec2 low = stage.pointAt(field, {-0.5f, -0.5f}), high = stage.pointAt(field, {0.5f, 0.5f});
        return low.x >= 0 && low.y >= 0 && high.x <= screen.x && high.y <= screen.y;
    };
    CHECK_FALSE(isInView("8"));
    // Each tab moves the focus one field on, and the page has 0.8 seconds to follow it.
    for (int i = 0; i < 9; ++i) {
        stage.key("tab");
        stage.seconds(0.8);
        CHECK(stage.field(std::to_string(i)).hasFocus());
        CHECK(isInView(std::to_string(i)));
    }
    // The wheel can bring the first field back although the focus was last seen in field 8, so the
    // page does not hold on to the field in use.
    for (int i = 0; i < 12; ++i) stage.turnWheel(screen / 2.f, 1);
    stage.seconds(0.8);
    CHECK(isInView("0"));

    // A finger that scrolls comes down on fields as well.
    const Vec2 finger = stage.pointAt("2");
    stage.press(finger, /*isFinger=*/true);
    // Ten steps take the finger from field 2 straight up to the top edge of the screen. The page
    // has to follow it even though it started on a field.
    for (int i = 1; i <= 10; ++i) stage.move(glm::mix(finger, {finger.x, screen.y}, float(i) / 10));
    stage.release({finger.x, screen.y});
    stage.seconds(2);
    CHECK_FALSE(isInView("2"));
}

TEST_CASE("a drop-down opens where there is room and can be used with keys alone") {
    FormStage stage(
        R"-({"template": "templates/forms/DropDown.json", "name": "Age", "Box": {"position": [0, -250]},
        "set": {"Field:DropDown.options": ["Three", "Four", "Five", "Six", "Seven", "Eight", "Nine", "Ten"]}})-");
    auto& age = stage.the<DropDown>();
    int changes = 0;
    age.onValueChanged.connect([&](DropDown*) { ++changes; });
    stage.keys("tab return");
    REQUIRE(age.isOpen());
    // The field sits 250 units below the middle of the canvas, too low for the list to fit
    // underneath, so the list must lie above it.
    CHECK(stage.object("Panel").get<Box>()->worldBounds().min().y > age.get<Box>()->worldBounds().max().y);
    // Two steps down from "Three" reach "Five".
    stage.keys("down down return");
    CHECK(age.selectedText() == "Five");
    stage.key("return");
    // Typing a letter goes to the option that begins with it; return then chooses it.
    stage.type("n");
    stage.keys("return");
    CHECK(age.selectedText() == "Nine");
    // Escape drops the step up to "Eight": the index stays at 6, "Nine", and no third change is
    // told.
    stage.keys("return up escape");
    CHECK(age.selectedIndex == 6);
    CHECK(changes == 2);

    stage.tap("Age");
    REQUIRE(age.isOpen());
    // An option's object can be found by the text it shows.
    stage.tap("Eight");
    CHECK(age.selectedIndex == 5);
    stage.tap("Age");
    // The press outside is enough to close the list; the check comes before the release.
    stage.press({5, 5});
    CHECK_FALSE(age.isOpen());
    stage.release({5, 5});

    // Higher up there is room below, so the list now opens downwards, and it must be tall enough
    // for several options.
    stage.object("Age").get<Box>()->position.y = 100;
    stage.tap("Age");
    const Bounds list = stage.object("Panel").get<Box>()->worldBounds();
    const Bounds field = age.get<Box>()->worldBounds();
    CHECK(list.max().y < field.min().y);
    CHECK(list.size().y > 3 * field.size().y);
}

TEST_CASE("sliders, switches and choices tell what a person does, and only that") {
    FormStage stage(R"-(
        {"template": "templates/forms/SliderRow.json", "Box": {"position": [0, 200]},
         "set": {"Slider:Slider.maxValue": 10, "Slider:Slider.wholeNumbers": true}},
        {"template": "templates/forms/SwitchRow.json", "Box": {"position": [0, 50]}},
        {"name": "Group", "Box": {}, "ToggleGroup": {}, "children": [
            {"template": "templates/forms/ChoiceRow.json", "name": "Piano", "Box": {"position": [0, -100]},
             "set": {"Caption:Label.text": "Piano"}},
            {"template": "templates/forms/ChoiceRow.json", "name": "Drums", "Box": {"position": [0, -200]},
             "set": {"Caption:Label.text": "Drums"}}]})-");
    std::string heard;
    auto& slider = stage.the<Slider>();
    // Writes down each value that is told. The 3 set from code must not appear. The drag gives 4
    // after 40 pixels and 10 at the right end, then left gives 9 and home 0.
    slider.onValueChanged.connect([&](Slider* moved) { heard += std::to_string(int(moved->value)) + " "; });
    slider.value = 3;
    stage.frames(1);
    // The frame before this has moved the handle to the value 3; measured earlier, the press would
    // miss it.
    const Vec2 handle = stage.pointAt("Handle");
    stage.press(handle);
    stage.move(handle + Vec2(40, 0));
    stage.move(stage.pointAt("Slider", {0.5f, 0}));
    stage.release(stage.pointAt("Slider", {0.5f, 0}));
    stage.keys("left home");
    CHECK(heard == "4 10 9 0 ");

    const Toggle& switched = *stage.object("SwitchRow").get<Toggle>();
    stage.tap("SwitchRow");
    stage.seconds(0.2);
    // Of two taps 0.2 seconds apart only the first counts, or a double click would turn the switch
    // on and off again. After half a second a tap counts once more.
    stage.tap("SwitchRow");  // a double click
    CHECK(switched.isOn);
    stage.seconds(0.5);
    stage.tap("SwitchRow");
    CHECK_FALSE(switched.isOn);
    stage.tap("Piano");
    // Both choices stand below one ToggleGroup, so choosing the second switches the first off.
    stage.tap("Drums");
    CHECK_FALSE(stage.object("Piano").get<Toggle>()->isOn);
    CHECK(stage.object("Drums").get<Toggle>()->isOn);
    stage.seconds(0.3);
}

TEST_CASE("a person signs in with keys, mouse or finger, and is told what is wrong") {
    struct Screen {
        const char* name;
        int width, height;
    };
    // The same story on three screens: with keys, tab and return lead from field to field, and in
    // the other two rounds taps do.
    for (const Screen& screen : {Screen{"keys", 1920, 1080}, {"mouse", 1024, 768}, {"finger", 540, 960}}) {
        INFO(screen.name);
        FormStage stage(R"-({"template": "templates/forms/Spinner.json"})-", screen.width, screen.height);
        stage.open(signIn());
        const std::string by = screen.name;
        std::string signedIn;
        InputField& email = stage.field("Email");
        InputField& password = stage.field("Password");
        // Stands in for a real sign-in: an address without a dot is refused with an error on its
        // field, and anything else is written down together with the password.
        stage.object("SignIn").get<Button>()->onClick.connect([&] {
            if (email.text.find('.') == std::string::npos)
                email.error = "This address is not complete.";
            else
                signedIn = email.text + " " + password.text;
        });

        by == "keys" ? stage.key("tab") : stage.tap("Email");
        stage.type("parent@example");
        by == "keys" ? stage.key("return") : stage.tap("Password");
        CHECK(password.hasFocus());
        stage.type("apples");
        by == "keys" ? stage.key("return") : stage.tap("SignIn");
        // "parent@example" has no dot, so the first attempt must leave this empty.
        CHECK(signedIn.empty());
        stage.seconds(0.4);

        if (by == "keys")
            email.select();
        else
            stage.tap("Email", {0.3f, 0});
        // The caret has to go to the end first, whether the field was selected by code or tapped
        // somewhere in its text, so that ".org" is added and replaces nothing.
        stage.keys("end");
        stage.type(".org");
        // Changing the text takes the error away at once, before the next attempt.
        CHECK(email.error.empty());
        by == "keys" ? stage.keys("tab tab") : stage.tap("SignIn");
        stage.seconds(0.4);
        if (by == "keys") stage.key("return");
        // The password typed before the failed attempt is still there.
        CHECK(signedIn == "parent@example.org apples");
    }
}

TEST_CASE("a dialog keeps the keyboard until it is answered") {
    FormStage stage(textField("Name", "[0, 0]", "") + R"-(,
        {"template": "templates/forms/Dialog.json",
         "set": {"Panel/Title:Label.text": "Delete this player?",
                 "Panel/Text:Label.text": "Stars and pictures are lost with it.",
                 "Panel/Confirm/Text:Label.text": "Delete",
                 "Panel.children": [{"template": "templates/forms/DropDown.json", "name": "Why",
                                     "set": {"Field:DropDown.options": ["It is grown up"]}}]}})-");
    std::string answers;
    auto& dialog = stage.the<Dialog>();
    dialog.onConfirmed.connect([&] { answers += "yes "; });
    dialog.onCancelled.connect([&] { answers += "no "; });
    InputField& field = stage.field("Name");
    field.select();
    // Tab goes round inside the dialog: Cancel, Confirm, the drop-down, then Cancel again. One tab
    // and return therefore says no, two say yes, and four are back at no. Escape says no without
    // any tab.
    for (const char* keys : {"tab return", "tab tab return", "tab tab tab tab return", "escape"}) {
        dialog.object().show();
        stage.frames(1);
        stage.keys(keys);
        CHECK_FALSE(dialog.object().isActive());
        // Closing gives the focus back to the field that had it before the dialog was shown.
        CHECK(field.hasFocus());
    }
    CHECK(answers == "no yes no no ");

    dialog.object().show();
    stage.frames(1);
    stage.keys("tab tab tab return");
    CHECK(stage.the<DropDown>().isOpen());
    // The first escape belongs to the open list; the dialog beneath must not take it as its
    // answer.
    stage.key("escape");
    CHECK_FALSE(stage.the<DropDown>().isOpen());
    CHECK(dialog.object().isActive());
}

TEST_CASE("a notice is put away by return and by escape, the one on top first") {
    // Ends right after "name": so that each use can add its own name and the closing brace.
    const std::string notice = R"-({"template": "templates/forms/Dialog.json", "active": true,
        "set": {"Panel/Cancel.active": false}, "name": )-";
    FormStage stage(notice + "\"first\"}, " + notice + "\"second\"}");
    stage.frames(2);
    for (const char* key : {"return", "escape"}) {
        // Asked before the key, since it decides who should take it. Return finds the second
        // notice open, closes it and leaves the first; escape finds the second gone and closes the
        // first.
        const bool isSecond = stage.object("second").isActive();
        stage.key(key);
        stage.frames(2);
        CHECK_FALSE(stage.object("second").isActive());
        CHECK(stage.object("first").isActive() == isSecond);
    }
}

TEST_CASE("by keyboard a window can be opened again from where it was, and a held return answers one") {
    FormStage stage(textField("Name", "[0, 200]", "") + R"-(,
        {"name": "drum", "Box": {"position": [300, 0]}, "Image": {}, "Button": {"onPress": "Dialog:SceneObject.show"}},
        {"template": "templates/forms/PrimaryButton.json", "name": "save"},
        {"template": "templates/forms/Dialog.json", "set": {"Panel/Cancel.active": false}})-");
    SceneObject& notice = stage.the<Dialog>().object();
    int timesSaved = 0;
    const auto save = [&] {
        ++timesSaved;
        notice.show();
    };
    stage.field("Name").onSubmitted.connect([&](InputField*) { save(); });
    stage.object("save").get<Button>()->onClick.connect(save);
    // One real press, followed by five repeats as from a key that is held down. The repeats must
    // do nothing: they may neither answer a notice that the press has opened nor save again once
    // the press has closed it.
    const auto holdReturn = [&] {
        stage.key("return");
        for (int i = 0; i < 5; ++i) {
            stage.engine.input.feed(KeyPressed{{.key = "return", .isRepeat = true}});
            stage.frames(2);
        }
    };
    for (int opener = 0; opener < 2; ++opener) {  // the field, and the button after it
        // Tab passes over drum, which stands between the field and save in the scene. If it
        // stopped there, return would not raise timesSaved.
        stage.key("tab");
        // The second time comes without a new tab, so it works only if closing the notice gives
        // the focus back to what opened it. The count runs 1, 2 for the field and 3, 4 for the
        // button.
        for (const int times : {1, 2}) {
            holdReturn();
            CHECK(timesSaved == 2 * opener + times);
            CHECK(notice.isActive());
            holdReturn();
            CHECK_FALSE(notice.isActive());
        }
    }
}

TEST_CASE("a window that closes beneath another leaves that the keyboard") {
    FormStage stage(R"-({"template": "templates/forms/PrimaryButton.json", "name": "open"},
        {"template": "templates/forms/Dialog.json", "name": "first"},
        {"template": "templates/forms/Dialog.json", "name": "second"})-");
    stage.object("open").get<Button>()->onClick.connect([&] { stage.object("first").show(); });
    stage.keys("tab return");
    stage.object("second").show();
    stage.frames(1);
    stage.key("tab");
    // The first dialog was opened from the button and closes while the second has the focus.
    // Giving the focus back to the button now would take it from the window on top.
    stage.object("first").hide();
    stage.frames(1);
    // Required, not just checked, because the next line follows the pointer.
    REQUIRE(focus().holder());
    CHECK(focus().holder()->object().isBelow(stage.object("second")));
}

TEST_CASE("a note wraps, and its caret stays in view") {
    FormStage stage(R"-({"template": "templates/forms/TextArea.json"})-");
    InputField& field = stage.field("TextArea");
    stage.tap("Field");
    for (int i = 1; i <= 8; ++i) {
        stage.type("Line " + std::to_string(i));
        if (i < 8) stage.key("return");
    }
    auto isCaretSeen = [&] {
        return stage.object("Window").get<Box>()->worldBounds().contains(field.view->caretBounds().center);
    };
    CHECK(isCaretSeen());
    // Seven steps up lead from the eighth line to the first, which has scrolled out of sight if
    // the note is long enough.
    stage.keys("up up up up up up up home");
    stage.type("1st ");
    CHECK(isCaretSeen());
    CHECK(field.text.starts_with("1st Line 1\nLine 2"));
}
