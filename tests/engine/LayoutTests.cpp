/*
 * Builds small scenes from JSON text, lets the engine lay them out, and compares the outcome with
 * places worked out by hand. canvasWith wraps the parts in a canvas, a Stage runs the scene, and
 * places writes the boxes down as one line of text. Later cases change a running scene, step it by
 * frames and look at positions, fading or letter sizes.
 */
#include "engine/text/Label.h"
#include "engine/ui/Box.h"
#include "engine/ui/Graphic.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

/// A canvas of 1000 × 500 units with one box on it, which holds what is to be laid out.
std::string canvasWith(const std::string& group, const std::string& children) {
    // The group comes as bare members without a leading comma, the children as a list without its
    // brackets.
    return R"-([{"name": "Camera", "Camera": {}}, {"name": "Canvas", "Canvas": {"referenceSize": [1000, 500]},
               "children": [{"name": "group", )-" +
           group + R"-(, "children": [)-" + children + "]}]}]";
}

/// "a 0 0 50 50, b …": the lower left corner and size of each child in its parent.
std::string places(SceneObject& parent) {
    std::string text;
    for (auto& child : parent.children()) {
        const Box* box = child->get<Box>();
        if (!child->isActive() || !box) continue;
        // The area is measured from the child's own position, so adding the two gives the corner
        // in the parent.
        const Vec2 corner = Vec2(child->transform.localPosition()) + box->area().min;
        // Adding 0.f turns a negative zero into a plain one, which would otherwise print as "-0".
        text += fmt::format("{}{} {:g} {:g} {:g} {:g}", text.empty() ? "" : ", ", child->name, corner.x + 0.f,
                            corner.y + 0.f, box->area().size.x, box->area().size.y);
    }
    return text;
}

}  // namespace

TEST_CASE("boxes and layout groups give everything its place") {
    // The hidden child must take neither room nor spacing, so no expected line names it.
    const std::string abc =
        R"-({"name": "a", "Box": {"size": [20, 20]}}, {"name": "b", "Box": {"size": [40, 10]}},
                                {"name": "hidden", "active": false, "Box": {}},
                                {"name": "c", "Box": {"size": [20, 30]}})-";
    const std::string square = R"-("Box": {"size": [100, 100], "pivot": [0, 0]})-";
    struct Case {
        std::string group, children, places;
    };
    // Padding runs left, bottom, right, top: in the padded row a stands at 1 and 100 - 4 - 20 =
    // 76, and b at 1 + 20 + 5 = 26. Growing children share what is left without counting their own
    // width of 1: 100 - 20 - 2 × 10 = 60 gives 20 to b and 40 to c. In the first grid 3 × 30 + 2 ×
    // 5 = 100 just fits, so d begins a second row at 80 - 10 - 20 = 50.
    const Case cases[] = {
        {square,
         R"-({"name": "a", "Box": {"anchorMin": [0, 0], "anchorMax": [1, 0], "pivot": [0.5, 0], "size": [-20, 30]}},
                     {"name": "b", "position": [10, 0], "Box": {"anchorMin": [1, 1], "anchorMax": [1, 1], "position": [0, 5], "size": [10, 10]}})-",
         "a 10 0 80 30, b 105 100 10 10"},
        {square + R"-(, "Row": {"spacing": 5, "padding": [1, 2, 3, 4]})-", abc,
         "a 1 76 20 20, b 26 86 40 10, c 71 66 20 30"},
        {square + R"-(, "Row": {"alignment": [0.5, 0], "fillsAcross": true})-", abc,
         "a 10 0 20 100, b 30 0 40 100, c 70 0 20 100"},
        {square + R"-(, "Column": {"alignment": [1, 1]})-", abc,
         "a 80 80 20 20, b 60 70 40 10, c 80 40 20 30"},
        {square + R"-(, "Row": {"spacing": 10})-",
         R"-({"name": "a", "Box": {"size": [20, 20]}}, {"name": "b", "Box": {"size": [1, 20]}, "LayoutItem": {"grow": 1}},
             {"name": "c", "Box": {"size": [1, 20]}, "LayoutItem": {"grow": 2}},
             {"name": "back", "Box": {"size": [90, 90]}, "LayoutItem": {"isIgnored": true}})-",
         "a 0 80 20 20, b 30 80 20 20, c 60 80 40 20, back 5 5 90 90"},
        {square + R"-(, "Grid": {"cellSize": [30, 20], "spacing": [5, 10]})-",
         abc + R"-(, {"name": "d", "Box": {}})-", "a 0 80 30 20, b 35 80 30 20, c 70 80 30 20, d 0 50 30 20"},
        {square + R"-(, "Grid": {"cellSize": [30, 20], "columns": 2, "alignment": [0.5, 1]})-", abc,
         "a 20 80 30 20, b 50 80 30 20, c 35 60 30 20"},
        {square + R"-(, "Grid": {"cellSize": [30, 20], "rows": 1, "alignment": [0.5, 0.5]})-", abc,
         "a 5 40 30 20, b 35 40 30 20, c 65 40 30 20"},
        {square, R"-({"name": "a", "Box": {}, "KeepAspect": {"by": "Cover", "aspect": 2}},
                     {"name": "b", "Box": {"size": [40, 0]}, "KeepAspect": {"by": "Width", "aspect": 2}})-",
         "a -50 0 200 100, b 30 40 40 20"},
        // A column as high as its rows, one of which is as wide as what is in it.
        {square + R"-(, "Column": {}, "FitContent": {})-",
         R"-({"name": "a", "Row": {"spacing": 2}, "FitContent": {}, "children": [)-" + abc + R"-(]},
             {"name": "b", "Box": {"size": [10, 10]}})-",
         "a 0 10 84 30, b 0 0 10 10"},
    };
    for (const Case& example : cases) {
        INFO(example.group);
        Stage stage(canvasWith(example.group, example.children));
        CHECK(places(stage.object("group")) == example.places);
    }
}

TEST_CASE("a group arranges anew when something changes, and else lets its children be moved") {
    Stage stage(
        canvasWith(R"-("Box": {"size": [100, 100], "pivot": [0, 0]}, "Row": {})-",
                   R"-({"name": "a", "Box": {"size": [20, 100]}}, {"name": "b", "Box": {"size": [20, 100]}},
                               {"name": "c", "Box": {"size": [20, 100]}})-"));
    SceneObject& group = stage.object("group");
    SceneObject& c = stage.object("c");
    const Vec3 home = c.transform.localPosition();
    c.transform.setLocalPosition({70, 70, 0});
    // Nothing in the group has changed its size or order, so the row must leave c where it was put
    // by hand.
    stage.frames(2);
    CHECK(c.transform.localPosition() == Vec3(70, 70, 0));
    c.transform.setLocalPosition(home);
    stage.frames(1);

    // What is destroyed leaves its room in the same frame, and what is new has it.
    stage.engine.world.destroy(stage.object("a"));
    stage.engine.world.copy(stage.object("b")).name = "d";
    // Lays out at once, without waiting for a frame: b moves up to 0, and the copy comes last at
    // 20 + 20 = 40.
    group.get<Box>()->layOut();
    CHECK(places(group) == "b 0 0 20 100, c 20 0 20 100, d 40 0 20 100");
    c.setSiblingIndex(0);
    stage.object("b").get<Box>()->size.x = 50;
    // Here no one calls layOut; the frame has to notice the new order and size by itself, which
    // puts d at 20 + 50 = 70.
    stage.frames(1);
    CHECK(places(group) == "c 0 0 20 100, b 20 0 50 100, d 70 0 20 100");
    // Somewhere else it stays where it was in the world, and stands there as its anchors have it.
    const Vec3 place = c.transform.position();
    c.setParent(group.parent());
    stage.frames(2);
    CHECK(glm::distance(c.transform.position(), place) < 1e-4f);
}

TEST_CASE("canvas groups fade, lock and open up all that is below them") {
    Stage stage(canvasWith(
        R"-("CanvasGroup": {"alpha": 0.5, "takesHits": false})-",
        R"-({"name": "a", "Image": {"color": "#FFFFFF80"}, "CanvasGroup": {"alpha": 0.5, "interactable": false}})-"));
    const Box& box = *stage.object("a").get<Box>();
    // The image's alpha of 0x80 is 128 / 255, about 0.502, and each of the two groups halves it,
    // which gives about 0.1255.
    CHECK(stage.object("a").get<Graphic>()->shownColor().a == doctest::Approx(0.125).epsilon(0.01));
    CHECK_FALSE(box.isInteractable());
    // Only the group above turns hits off, so this has to come down from it.
    CHECK_FALSE(box.takesHits());
}

TEST_CASE("texts of one row are as small as the longest has to be, and grow again with it") {
    // Breaks off where the text belongs: each use adds a quoted text and the braces that close the
    // label and its child.
    const std::string tile =
        R"-(, "Box": {"size": [200, 90]}, "Label": {"fitsBox": true, "wraps": false, "largestSize": 48, "text": )-";
    Stage stage(canvasWith(R"-("Box": {"size": [600, 90]}, "Row": {}, "SameTextSize": {})-",
                           R"-({"name": "title")-" + tile + R"-("Cat"}}, {"name": "title")-" + tile +
                               R"-("Hippopotamus"}}, {"name": "note")-" + tile + R"-("Cat"}})-"));
    stage.frames(2);
    const auto labels = stage.object("group").getAll<Label>();
    const auto size = [&](int number) { return labels[number]->layout().fontSize(); };
    CHECK(size(0) == size(1));
    CHECK(size(1) < 40);
    // The note says "Cat" like the first title but keeps the largest size, as only labels of the
    // same name share one.
    CHECK(size(2) == 48);
    labels[1]->text = "Ox";
    stage.frames(2);
    CHECK(size(0) == 48);
}
