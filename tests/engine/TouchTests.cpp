/*
 * Plays fingers, mouse and keys into a scene and checks which objects hear of it and in what
 * order. Small components write what is called on them into one shared string, which takeHeard
 * hands over and empties, so a check sees only what came since the last one. TouchStage turns
 * places on the canvas into fed events and runs a frame after each; cases about slow computers
 * feed several events before any frame. Later cases count the clicks of buttons, look up colliders
 * by point, or send SDL events through a WindowInput.
 */
#include <SDL2/SDL.h>

#include "engine/input/Colliders.h"
#include "engine/input/PointerEvent.h"
#include "engine/input/Touches.h"
#include "engine/input/WindowInput.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"
#include "engine/ui/Image.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

/// What the objects of a test heard, in order.
std::string heard;
std::string takeHeard() { return std::exchange(heard, {}); }

// Writes "name.what " with a space behind every entry, so the expected strings end in one too. A
// release that was called off arrives as onPointerUp as well and is told apart only by
// isCancelled.
class Presser : public Component {
public:
    void hear(const char* what) { heard += object().name + "." + what + " "; }
    void onPointerDown(PointerEvent&) override { hear("down"); }
    void onPointerUp(PointerEvent& event) override { hear(event.isCancelled ? "cancel" : "up"); }
    void onClick(PointerEvent&) override { hear("click"); }
};
REGISTER(Presser);

// "+" and "-" come from a pressed finger that slides, "over" and "left" from a mouse that moves
// without a button down.
class Glider : public Component {
public:
    void onPointerEnter(PointerEvent&) override { heard += object().name + "+ "; }
    void onPointerExit(PointerEvent&) override { heard += object().name + "- "; }
    void onHover(bool isOver) override { heard += object().name + (isOver ? ".over " : ".left "); }
};
REGISTER(Glider);

/// A tile that follows the finger and goes back, as the word games have them.
class Dragger : public Component {
public:
    // The scene's text can set both through FIELDS, so one component serves as tile, as list and
    // as a row that won't be dragged.
    bool canDrag = true, carries = true;
    Vec3 home{0};

    void onBeginDrag(PointerEvent& event) override {
        // Passing the event on offers the drag to the object further out: a row that declines lets
        // its list begin. It writes nothing and leaves home alone.
        if (!canDrag) return event.pass();
        // Only something carried is dropped on what lies below. The list has this off, and the
        // floor under it, though a Taker, hears nothing.
        event.isCarrying = carries;
        heard += object().name + ".begin ";
        // Must be noted before the first onDrag moves the object, or onEndDrag would send it back
        // to the wrong place.
        home = transform().position();
    }
    void onDrag(PointerEvent& event) override { transform().setPosition(event.pointOn(transform())); }
    void onEndDrag(PointerEvent&) override {
        heard += object().name + ".end ";
        transform().setPosition(home);
    }

    FIELDS(canDrag, carries)
};
REGISTER(Dragger);

class Taker : public Component {
public:
    bool destroys = true;
    void onDrop(PointerEvent& event) override {
        heard += object().name + "<" + event.dragged->name + " ";
        // The dragged object still gets its onEndDrag after this, whether it was destroyed or
        // hidden.
        if (destroys)
            world().destroy(*event.dragged);
        else
            event.dragged->hide();
    }
    FIELDS(destroys)
};
REGISTER(Taker);

/// Places on a canvas are those of the screen here, from its middle.
struct TouchStage : Stage {
    // onCanvas becomes the canvas's children. What goes beside the canvas is appended as it is, so
    // it must start with its own comma.
    explicit TouchStage(const std::string& onCanvas, const std::string& beside = "")
        : Stage(R"-([{"name": "Camera", "Camera": {}},
                     {"name": "Canvas", "Canvas": {"referenceSize": [1280, 720]}, "children": [)-" +
                onCanvas + "]}" + beside + "]") {
        // The string outlives a test, so whatever an earlier one left behind is thrown away here.
        takeHeard();
    }
    // The middle of a 1280 by 720 canvas is (640, 360) on the screen, so {-200, 0} becomes (440,
    // 360).
    static Vec2 screen(Vec2 place) { return place + Vec2(640, 360); }
    // The frame makes sure that the event has been heard when this returns, so a press and its
    // release never share a frame here.
    void press(Vec2 place, int finger = 0) {
        engine.input.feed(PointerPressed{finger, screen(place)});
        frames(1);
    }
    void move(Vec2 place, int finger = 0) {
        engine.input.feed(PointerMoved{finger, screen(place)});
        frames(1);
    }
    void release(Vec2 place, int finger = 0) {
        engine.input.feed(PointerReleased{finger, screen(place)});
        frames(1);
    }
    void tap(Vec2 place) {
        press(place);
        release(place);
    }
};

}  // namespace

TEST_CASE("a drag is begun, dropped and ended in this order, though the drop takes the tile away") {
    for (const char* destroys : {"true", "false"}) {
        // The value is spliced into the scene's text, which is why the loop runs over strings and
        // not over bools.
        TouchStage stage(std::string(R"-({"name": "slot", "Box": {"position": [200, 0]}, "Image": {},
                                           "Taker": {"destroys": )-") +
                         destroys + R"-(}}, {"name": "tile", "Image": {}, "Dragger": {}, "Presser": {}})-");
        stage.press({0, 0});
        // Five units are too few to begin a drag, so nothing but the press has been heard yet.
        stage.move({5, 0});  // a finger is never quite still
        CHECK(takeHeard() == "tile.down ");
        stage.move({190, 0});
        CHECK(stage.object("tile").get<Box>()->worldCorners()[0].x > 1);
        stage.release({200, 0});
        // A tile that was carried gets no click. The drop comes before the end, so the taker acts
        // while the drag is still on.
        CHECK(takeHeard() == "tile.begin tile.up slot<tile tile.end ");
        // Two more frames show that nothing comes late, when a destroyed tile is really gone.
        stage.frames(2);
        CHECK(takeHeard().empty());
    }
}

TEST_CASE("a button in a list is pressed by a tap, and drags the list") {
    TouchStage stage(
        R"-({"name": "floor", "Box": {"size": [900, 700]}, "Image": {}, "Taker": {}},
            {"name": "list", "Box": {"size": [400, 400]}, "Image": {}, "Dragger": {"carries": false}, "children": [
                         {"name": "row", "Image": {}, "Presser": {}, "Dragger": {"canDrag": false}}]})-");
    stage.tap({0, 0});
    CHECK(takeHeard() == "row.down row.up row.click ");
    stage.press({0, 0});
    // Sixty units are a drag and no longer a tap, so the row's click is missing below.
    stage.move({0, 60});
    stage.release({0, 60});
    CHECK(takeHeard() == "row.down list.begin row.up list.end ");

    // Small hands slip.
    stage.press({0, 0}), stage.move({0, 20}), stage.release({0, 20});
    // Twenty units are enough for the list to begin its drag, yet few enough for the row to be
    // clicked as well.
    CHECK(takeHeard() == "row.down list.begin row.up row.click list.end ");

    // A second finger doesn't take hold of it as well.
    stage.press({0, 0}, 0), stage.move({0, 60}, 0);
    stage.press({40, 90}, 1), stage.move({40, 20}, 1);
    stage.release({40, 20}, 1), stage.release({0, 60}, 0);
    // The first "row.up" comes as the list starts to move, before the second finger is down. That
    // finger presses and leaves the row without a second begin, and the list ends only when the
    // first finger lifts.
    CHECK(takeHeard() == "row.down list.begin row.up row.down row.up list.end ");
}

TEST_CASE("a slide enters all that it passes, and a tap is no slide") {
    TouchStage stage(
        R"-({"name": "a", "Box": {"position": [-200, 0]}, "Image": {}, "Glider": {}, "Presser": {}},
                        {"name": "b", "Image": {}, "Glider": {}},
                        {"name": "c", "Box": {"position": [200, 0]}, "Image": {}, "Glider": {}})-");
    stage.tap({-200, 0});
    CHECK(takeHeard() == "a.down a.up a.click ");
    stage.press({-200, 0});
    // One single move jumps from a to c. That b is entered and left shows that the way between the
    // two points counts, not just where events lie.
    stage.move({200, 0});
    stage.release({200, 0});
    // "a+" is heard only once the finger slides, although it was on a from the start, and the
    // release leaves c without a click.
    CHECK(takeHeard() == "a.down a+ a- b+ b- c+ a.up c- ");
    stage.move({0, 0});  // a mouse that isn't pressed
    stage.move({0, 300});
    CHECK(takeHeard() == "b.over b.left ");
}

TEST_CASE("a mouse that goes on within a slow frame has clicked and dropped where it was let go") {
    TouchStage stage(R"-({"name": "box", "Box": {"position": [200, 0]}, "Image": {}, "Taker": {}},
                        {"name": "tile", "Box": {"position": [-200, 0]}, "Image": {}, "Presser": {}, "Dragger": {}})-");
    // Release and further movement are fed before the same frame. When it runs, the mouse is
    // already at (0, 300), but the release must count at its own place.
    const auto goOnFrom = [&](Vec2 place) {
        stage.engine.input.feed(PointerReleased{0, stage.screen(place)});
        stage.engine.input.feed(PointerMoved{0, stage.screen({0, 300})});
        stage.frames(2);
        CHECK(stage.engine.input.primary().position == stage.screen({0, 300}));
    };
    stage.press({-200, 0});
    goOnFrom({-200, 0});
    CHECK(takeHeard() == "tile.down tile.up tile.click ");
    stage.press({-200, 0});
    // The drag has to begin in a frame of its own, so that the crowded frame holds just the drop
    // and the way on.
    stage.move({100, 0});
    goOnFrom({200, 0});
    CHECK(takeHeard() == "tile.down tile.begin tile.up box<tile tile.end ");
}

TEST_CASE("fingers are told apart, and what is hidden or covered is let go") {
    TouchStage stage(R"-({"name": "a", "Box": {"position": [-200, 0]}, "Image": {}, "Presser": {}},
                        {"name": "b", "Box": {"position": [200, 0]}, "Image": {}, "Presser": {}})-");
    stage.press({-200, 0}, 0);
    stage.press({200, 0}, 1);
    stage.release({-200, 0}, 0);
    // Hiding b calls off the finger that rests on it at the next frame. Showing it again doesn't
    // bring the press back, so the later release is silent.
    stage.object("b").hide();
    stage.frames(1);
    CHECK(takeHeard() == "a.down b.down a.up a.click b.cancel ");
    stage.object("b").show();
    stage.release({200, 0}, 1);
    CHECK(takeHeard().empty());

    stage.press({-200, 0});
    // Everything held is called off: the object hears a cancel and no click.
    stage.engine.input.feed(AllReleased{});
    stage.frames(1);
    CHECK(takeHeard() == "a.down a.cancel ");

    stage.press({-200, 0}, 0), stage.press({200, 0}, 1);
    // Lets go of a alone. Its finger's release then says nothing, while the other finger still
    // clicks b.
    touches().letGo(stage.object("a"));
    stage.release({-200, 0}, 0), stage.release({200, 0}, 1);
    CHECK(takeHeard() == "a.down b.down a.cancel b.up b.click ");

    stage.press({-200, 0});
    // The object is gone with its scene, so it hears neither a release nor a cancel.
    stage.open("[]");  // the scene changes under the finger
    stage.release({-200, 0});
    CHECK(takeHeard() == "a.down ");
}

TEST_CASE("a thumb that held the tablet while another finger played taps nothing as it lifts") {
    TouchStage stage(R"-({"name": "a", "Box": {"position": [-200, 0]}, "Image": {}, "Presser": {}},
                        {"name": "b", "Box": {"position": [200, 0]}, "Image": {}, "Presser": {}})-");
    // A long hold and another finger's tap in the meantime must come together to cost the click:
    // half a second with company still clicks, and so do two seconds alone. The name heard hides
    // the global string within the loop, but takeHeard still reads the global one.
    for (const auto& [hasCompany, seconds, heard] : {std::tuple(true, 2., "a.down b.down b.up b.click a.up "),
                                                     {true, 0.5, "a.down b.down b.up b.click a.up a.click "},
                                                     {false, 2., "a.down a.up a.click "}}) {
        stage.press({-200, 0}, 0);
        if (hasCompany) stage.press({200, 0}, 1), stage.release({200, 0}, 1);
        stage.seconds(seconds);
        stage.release({-200, 0}, 0);
        CHECK(takeHeard() == heard);
        // Keeps the taps of one round well apart from those of the next.
        stage.seconds(1);
    }
}

TEST_CASE("a press from before a scene was seen goes with its release, and that finger counts again") {
    TouchStage stage(R"-({"name": "a", "Box": {}, "Image": {}, "Presser": {}})-");
    stage.engine.input.ignoreUntilSeen();
    // Both halves of this tap are swallowed. If only the press were, its release could still reach
    // the object or leave the finger unusable for the second tap.
    stage.tap({0, 0});
    CHECK(takeHeard().empty());
    stage.seconds(1);
    stage.tap({0, 0});
    CHECK(takeHeard() == "a.down a.up a.click ");
}

TEST_CASE("the second half of a double tap isn't for what has appeared under the finger since") {
    // Three boxes share the middle, from -30 to 30, with first on top once it is shown; near joins
    // them on the right, from 30 to 90. first has a Button and no Presser, so it never shows up in
    // the string.
    TouchStage stage(R"-({"name": "under", "Box": {"size": [60, 60]}, "Image": {}, "Presser": {}},
                        {"name": "near", "Box": {"position": [60, 0], "size": [60, 60]}, "Image": {}, "Presser": {}},
                        {"name": "next", "Box": {"size": [60, 60]}, "active": false, "Image": {}, "Presser": {}},
                        {"name": "first", "Box": {"size": [60, 60]}, "Image": {}, "Button": {}})-");
    SceneObject& first = stage.object("first");
    SceneObject& next = stage.object("next");
    int clicks = 0;
    first.get<Button>()->onClick.connect([&] { ++clicks; });
    // Gives what the second tap has reached.
    const auto heardBySecond = [&](const std::function<void()>& change, Vec2 place = {0, 0},
                                   double pause = 0.15) {
        // Puts the boxes back and waits a second, so that the tap below counts as a first one
        // whatever the round before did.
        first.show(), next.hide();
        stage.seconds(1);
        stage.tap({25, 0});
        change();
        // Drops what the first tap and the change have caused; only the second tap is to be
        // reported.
        takeHeard();
        stage.seconds(pause);
        stage.tap(place);
        return takeHeard();
    };
    const auto hideFirst = [&] { first.hide(); };
    const auto showNext = [&] { first.hide(), next.show(); };
    CHECK(heardBySecond(showNext).empty());
    // under was there all along but covered, so for the finger it has only just appeared.
    CHECK(heardBySecond(hideFirst).empty());
    // After 0.6 seconds the tap is one of its own and no second half, so the new object gets it.
    CHECK(heardBySecond(showNext, {0, 0}, 0.6) == "next.down next.up next.click ");
    CHECK(heardBySecond(hideFirst, {35, 0}) == "near.down near.up near.click ");  // it stood there

    clicks = 0;
    // Where nothing changes, both halves belong to the same button and both count.
    heardBySecond([] {});
    CHECK(clicks == 2);

    // A finger that has only stopped a moving list hasn't tapped yet.
    first.show(), next.hide();
    stage.seconds(1);
    stage.press({0, 0});
    // The release that follows is no tap, so the next one is a first tap and reaches next, though
    // it comes without a pause.
    touches().withholdTaps(first);
    stage.release({0, 0});
    showNext();
    stage.tap({0, 0});
    CHECK(takeHeard() == "next.down next.up next.click ");

    // A slow computer comes to the presses long after they were made.
    first.get<Button>()->onClick.connect(showNext);
    first.show(), next.hide();
    stage.seconds(1);
    for (int taps = 0; taps < 2; ++taps) {
        // Both taps are fed before any frame, so they were made at nearly the same moment. The
        // frames of 0.7 seconds come after, and a pause measured by them would wrongly look too
        // long for a double tap.
        stage.engine.input.feed(PointerPressed{0, stage.screen({0, 0})});
        stage.engine.input.feed(PointerReleased{0, stage.screen({0, 0})});
    }
    for (int frames = 0; frames < 5; ++frames) stage.engine.step(0.7);
    // next must have come up through the first tap and heard nothing of the second. The extra
    // parentheses are there because doctest can't take an && apart.
    CHECK((next.isActive() && takeHeard().empty()));
}

TEST_CASE("a press that has waited for its frame isn't for what has come up or can be used since") {
    TouchStage stage(R"-({"name": "thumped", "Box": {"size": [60, 60]}, "Image": {}, "Button": {}},
                        {"name": "next", "Box": {"position": [200, 0], "size": [60, 60]}, "Image": {}, "Button": {}})-");
    SceneObject& next = stage.object("next");
    Button& button = *next.get<Button>();
    int clicks = 0;
    button.onClick.connect([&] { ++clicks; });
    // No frame runs here, so the taps pile up and wait.
    const auto tapAt = [&](Vec2 place) {
        stage.engine.input.feed(PointerPressed{0, stage.screen(place)});
        stage.engine.input.feed(PointerReleased{0, stage.screen(place)});
    };
    // Returns the clicks of the tap made while the button couldn't be used, and then the total
    // with one more tap made after it could. A pair of 0 and 1 means that the waiting press was
    // lost and the fresh one worked.
    const auto clicksAfter = [&](const std::function<void(bool)>& allow) {
        clicks = 0;
        allow(false);
        stage.seconds(1);
        // These taps stand in the queue ahead of the one that matters, so that it has to wait.
        for (int taps = 0; taps < 4; ++taps) tapAt({0, 0});
        tapAt({200, 0});
        for (int frames = 0; frames < 6; ++frames) stage.engine.step(0.2);
        // Allowed again only after six frames. The next six give a tap that is still waiting every
        // chance to click by mistake.
        allow(true);
        for (int frames = 0; frames < 6; ++frames) stage.engine.step(0.2);
        const int early = clicks;
        tapAt({200, 0});
        stage.frames(3);
        return std::pair(early, clicks);
    };
    CHECK(clicksAfter([&](bool isAllowed) { next.setActive(isAllowed); }) == std::pair(0, 1));
    CHECK(clicksAfter([&](bool isAllowed) { button.interactable = isAllowed; }) == std::pair(0, 1));
}

TEST_CASE("a switch counts a double click once, also where its halves lie frames apart") {
    TouchStage stage(
        R"-({"name": "music", "Box": {"size": [60, 60]}, "Image": {}, "Button": {"isSwitch": true}},
                        {"name": "plus", "Box": {"position": [200, 0], "size": [60, 60]}, "Image": {}, "Button": {}})-");
    std::string clicked;
    // The name is captured by value, since the loop's variable is gone by the time a click comes.
    for (const char* name : {"music", "plus"})
        stage.object(name).get<Button>()->onClick.connect([&, name] { clicked += name + std::string(" "); });
    // The halves lie frame times apart seconds from each other, and apart frames.
    const auto clickTwice = [&](Vec2 place, double frame, int apart) {
        stage.seconds(1);
        for (int clicks = 0; clicks < 2; ++clicks) {
            stage.engine.input.feed(PointerPressed{0, stage.screen(place)});
            stage.engine.input.feed(PointerReleased{0, stage.screen(place)});
            for (int frames = 0; frames < apart; ++frames) stage.engine.step(frame);
        }
        return std::exchange(clicked, {});
    };
    CHECK(clickTwice({0, 0}, 0.05, 4) == "music ");
    // Three frames of 0.2 seconds make 0.6 seconds, just as the twelve frames of 0.05 below do.
    // Here the switch counts once and there twice, so the number of frames matters beside the
    // time.
    CHECK(clickTwice({0, 0}, 0.2, 3) == "music ");
    CHECK(clickTwice({0, 0}, 0.05, 12) == "music music ");
    // A button that isn't a switch takes both halves, so tapping plus quickly adds two.
    CHECK(clickTwice({200, 0}, 0.05, 4) == "plus plus ");
}

TEST_CASE("the second half of a double tap leaves the keyboard to the field that the first has opened") {
    // The card covers the add button once it is shown, so the second half of the tap falls on the
    // card and not on the button.
    TouchStage stage(R"-({"name": "field", "Box": {"position": [300, 0]}, "Image": {}, "Button": {}},
                        {"name": "add", "Box": {"size": [60, 60]}, "Image": {}, "Button": {}},
                        {"name": "card", "Box": {"size": [200, 200]}, "active": false, "Image": {}})-");
    Control& field = *stage.object("field").get<Button>();
    stage.object("add").get<Button>()->onClick.connect([&] {
        stage.object("card").show();
        // What has to last: the second half must not take the focus away from the field again.
        focus().set(&field);
    });
    stage.tap({0, 0});
    stage.seconds(0.15);
    stage.tap({0, 0});
    CHECK(focus().holder() == &field);
    // After this pause the tap is a new one. On the card it does clear the focus, which shows that
    // the earlier tap was held back and not just without effect.
    stage.seconds(0.6);
    stage.tap({0, 0});
    CHECK(focus().holder() == nullptr);
}

TEST_CASE("a button fires once a tap, by keyboard and by code, and not while it can't be used") {
    TouchStage stage(R"-({"name": "other", "Box": {"position": [300, 0]}, "Image": {}, "Button": {}},
                        {"name": "small", "Box": {"size": [10, 10]}, "Image": {}, "Button": {}})-");
    Button& button = *stage.object("small").get<Button>();
    int clicks = 0;
    button.onClick.connect([&] { ++clicks; });
    // Each act starts from zero, because the count is handed over and reset in one go.
    auto clicksAfter = [&](auto&& act) {
        act();
        return std::exchange(clicks, 0);
    };
    // The button reaches from -5 to 5, so this tap is 20 units outside it and the next one 45.
    CHECK(clicksAfter([&] { stage.tap({25, 0}); }) == 1);  // beside it, but within half a centimetre
    CHECK(clicksAfter([&] { stage.tap({50, 0}); }) == 0);
    CHECK(clicksAfter([&] {
              // Two fingers on the same button make one click between them.
              stage.press({0, 0}, 0), stage.press({0, 0}, 1);
              stage.release({0, 0}, 1), stage.release({0, 0}, 0);
          }) == 1);
    CHECK(clicksAfter([&] {
              stage.press({0, 0});
              // Losing its use for a single frame costs the press, even if the button can be used
              // again before the finger lifts.
              for (const bool canBeUsed : {false, true}) {
                  button.interactable = canBeUsed;
                  stage.frames(1);
              }
              stage.release({0, 0});
          }) == 0);
    CHECK(clicksAfter([&] { button.click(); }) == 1);
    auto key = [&](const char* name) {
        stage.engine.input.feed(KeyPressed{{name}});
        stage.frames(1);
    };
    CHECK(clicksAfter([&] { key("space"); }) == 0);
    // The first tab goes to other and the second to small. Without them nothing has the focus, and
    // space does nothing.
    CHECK(clicksAfter([&] { key("tab"), key("tab"), key("space"); }) == 1);
    button.interactable = false;
    CHECK(clicksAfter([&] { stage.tap({0, 0}), key("return"), button.click(); }) == 0);
    CHECK(button.state() == Control::State::Disabled);
    // The tint needs some time to reach its new colour; it is compared only after that.
    stage.seconds(0.3);
    CHECK(stage.object("small").get<Image>()->tint == button.colors.disabled);
}

TEST_CASE("a canvas lies above the world, and colliders are found by point") {
    // The mask shows front from -100 to 100, although front itself reaches to 150. The tap at 90
    // hits it, the one at 120 goes through to near behind the canvas.
    TouchStage stage(
        R"-({"name": "view", "Box": {"size": [200, 200]}, "Mask": {}, "children": [
                         {"name": "front", "Box": {"size": [300, 100]}, "Image": {}, "Presser": {}}]})-",
        R"-(, {"name": "near", "position": [0, 0, -1], "BoxCollider": {"size": [8, 3]}, "Presser": {}},
                        {"name": "far", "BoxCollider": {"size": [30, 30]}, "Presser": {}})-");
    stage.tap({90, 0});
    CHECK(takeHeard() == "front.down front.up front.click ");
    stage.tap({120, 0});  // the mask hides it there, from fingers too
    // Above near, which is only 3 high, but still within far.
    stage.tap({0, 200});
    CHECK(takeHeard() == "near.down near.up near.click far.down far.up far.click ");
    const auto found = colliders().at({2, 0});
    REQUIRE(found.size() == 2);
    // What lies in front comes first; near stands at z -1 and far at 0.
    CHECK(found.front()->object().name == "near");
    stage.object("near").hide();
    CHECK(colliders().at({2, 0}).size() == 1);
}

TEST_CASE("shortcuts work on keyboards of every script, and no key stays held in a window that is left") {
    Stage stage;
    WindowInput person(stage.engine.graphics.window());
    auto press = [&](SDL_Keycode letter, SDL_Scancode place) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        // Letter and place are given separately, so a case can pair them as a foreign keyboard
        // would.
        event.key.keysym = {.scancode = place, .sym = letter, .mod = KMOD_LCTRL};
        person.take(event);
        stage.frames(1);
    };
    // A letter outside the Latin script is no name for a shortcut, so the key's place decides and
    // gives "c".
    press(0x441, SDL_SCANCODE_C);  // a Russian es
    CHECK(stage.engine.input.isKeyDown("c"));
    // A Latin letter counts as itself: the place alone would have given "q".
    press(SDLK_a, SDL_SCANCODE_Q);  // on a French keyboard
    CHECK(stage.engine.input.isKeyDown("a"));
    press(SDLK_KP_ENTER, SDL_SCANCODE_KP_ENTER);
    CHECK(stage.engine.input.isKeyDown("return"));
    // No key-up was ever sent for the three keys, so this alone has to let them go.
    stage.engine.input.feed(AllReleased{});
    stage.frames(1);
    for (const char* key : {"c", "a", "return"}) CHECK_FALSE(stage.engine.input.isKeyDown(key));
}

TEST_CASE("a pen that comes as a mouse counts beside a finger that rests on the screen") {
    Stage stage;
    WindowInput person(stage.engine.graphics.window());
    // The braces set every field to zero, so only those that matter are filled in.
    SDL_Event finger{}, pen{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.fingerId = 7;
    pen.type = SDL_MOUSEBUTTONDOWN;
    pen.button.button = SDL_BUTTON_LEFT;
    person.take(finger), person.take(pen);
    stage.frames(1);
    CHECK(stage.engine.input.touchCount() == 2);
    // The same event is used again and keeps its finger id of 7, by which the release finds its
    // press. The pen was never lifted, so one touch remains.
    finger.type = SDL_FINGERUP;
    person.take(finger);
    stage.frames(1);
    CHECK(stage.engine.input.touchCount() == 1);
}
