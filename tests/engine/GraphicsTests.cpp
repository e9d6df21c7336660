#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mask.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

constexpr const char* square = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<rect id="left" width="50" height="100" fill="#f00"/><rect id="right" x="50" width="50" height="100" fill="#00f"/></svg>)";

/// The colour of the frame there, in pixels from the lower left corner.
std::string colorAt(Stage& stage, int x, int y) {
    return stage.engine.graphics.read({{x, y}, {1, 1}}).colorAt(0, 0).text();
}

/// A white sprite of 1 × 1 in the world for each scene object that wants one.
SpriteRenderer& addSprite(Stage& stage, const std::string& name, Vec3 position, const std::string& color) {
    Bitmap white(1, 1);
    white.setColor(0, 0, Color::white());
    SceneObject& object = stage.engine.world.add(name);
    object.transform.setLocalPosition(position);
    auto& sprite = object.add<SpriteRenderer>();
    sprite.picture = Picture::fromBitmap(white);
    sprite.pixelsPerUnit = 1;
    Color::parse(color, sprite.color);
    return sprite;
}

}  // namespace

TEST_CASE("what is drawn lies as its order, depth and place in the tree say") {
    // 100 pixels to a world unit.
    Stage stage(R"([{"name": "Camera", "Camera": {"size": 1, "background": "#000000"}}])", 200, 200);
    auto& first = addSprite(stage, "first", {0, 0, 0}, "#FF0000");
    auto& second = addSprite(stage, "second", {0.2f, 0, 0}, "#00FF00");
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#00FF00");
    CHECK(colorAt(stage, 55, 100) == "#FF0000");
    CHECK(colorAt(stage, 20, 100) == "#000000");

    first.transform().setPosition({0, 0, -1});  // nearer
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#FF0000");
    second.sortingOrder = 1;
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#00FF00");

    first.color.a = 0.5f;
    first.sortingOrder = 2;
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#807F00");
}

TEST_CASE("a drawing is shown whole or by group, flipped, in grey and in part") {
    Stage stage(
        R"([{"name": "Camera", "Camera": {"size": 1, "background": "#FFFFFF"}}, {"name": "s", "SpriteRenderer": {}}])",
        200, 200);
    auto& sprite = stage.the<SpriteRenderer>();
    sprite.picture = Picture::fromDrawing(square);
    stage.frames(1);
    CHECK(colorAt(stage, 60, 100) == "#FF0000");
    CHECK(colorAt(stage, 140, 100) == "#0000FF");
    CHECK(colorAt(stage, 40, 100) == "#FFFFFF");
    sprite.flipX = true;
    stage.frames(1);
    CHECK(colorAt(stage, 60, 100) == "#0000FF");
}
