#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mask.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/shapes/LineStrip.h"
#include "engine/graphics/shapes/MeshRenderer.h"
#include "engine/graphics/shapes/ParticleEffect.h"
#include "engine/graphics/shapes/RoundedBox.h"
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

namespace {

/// Some of everything that this folder can draw, on a canvas and in the world.
constexpr const char* gallery = R"-([
  {"name": "Camera", "Camera": {"size": 5.4, "background": "#BFE8FF"}},
  {"name": "Canvas", "Canvas": {"sortingOrder": -1}, "children": [
    {"name": "sky", "Box": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
     "Image": {"picture": "pictures/start/sky.svg", "keepsShape": false}}]},
  {"name": "Panel", "Canvas": {}, "children": [
    {"name": "card", "Box": {"position": [-620, 250], "size": [420, 300]},
     "RoundedBox": {"color": "#FFFFFF", "lowerColor": "#E3F0FF", "cornerRadius": 40, "borderWidth": 6,
                    "borderColor": "#8CC4F5", "shadowColor": "#1A336670", "shadowOffset": [0, -12], "shadowBlur": 24},
     "children": [{"name": "cow", "Box": {"size": [220, 220]}, "Image": {"picture": "pictures/animals/cow.svg"}}]},
    {"name": "pill", "Box": {"position": [-620, 30], "size": [300, 90]},
     "RoundedBox": {"color": "#FFB938", "lowerColor": "#FF8A1F", "cornerRadius": 45, "shadowColor": "#00000050"}},
    {"name": "ring", "Box": {"position": [-330, 30], "size": [90, 90]},
     "RoundedBox": {"isFilled": false, "cornerRadius": 45, "borderWidth": 8, "borderColor": "#3A2A68"}},
    {"name": "turned", "Box": {"position": [-620, -130], "size": [260, 90]}, "rotation": 12,
     "RoundedBox": {"color": "#7AD957", "lowerColor": "#3EA83A", "cornerRadius": 20, "borderWidth": 4, "borderColor": "#FFFFFF"}},
    {"name": "window", "Box": {"position": [-230, 250], "size": [260, 260]}, "rotation": 10, "Mask": {"cornerRadius": 40},
     "children": [{"name": "valley", "Box": {"size": [640, 360]}, "Image": {"picture": "pictures/loading/valley.svg"}}]},
    {"name": "star", "Box": {"position": [80, 250], "size": [260, 260]}, "Mask": {"shape": "pictures/ui/star.svg"},
     "children": [{"name": "night", "Box": {"size": [640, 360]}, "Image": {"picture": "pictures/loading/night.svg"}}]}
  ]},
  {"name": "mascot", "position": [6, -1], "children": [
    {"name": "body", "SpriteRenderer": {"picture": "pictures/mascots/wobbin.svg#body"}},
    {"name": "eyes", "SpriteRenderer": {"picture": "pictures/mascots/wobbin.svg#eyesOpen"}},
    {"name": "arm", "SpriteRenderer": {"picture": "pictures/mascots/wobbin.svg#armLeft"}}]},
  {"name": "grey", "position": [6.5, 3.2], "scale": 1.3, "SpriteRenderer": {"picture": "pictures/animals/bird.svg"}},
  {"name": "wave", "LineStrip": {"startWidth": 0.3, "endWidth": 0.05, "startColor": "#FF4D6D", "endColor": "#7A4DFF",
     "capVertices": 8, "cornerVertices": 6, "points": [[-8.5,-3.5,0],[-7.5,-2.5,0],[-6.5,-3.8,0],[-5.5,-2.4,0],[-4.5,-3.7,0],[-3.5,-2.6,0]]}},
  {"name": "corner", "LineStrip": {"startWidth": 0.2, "endWidth": 0.2, "startColor": "#00000080", "endColor": "#00000080",
     "points": [[-3,-3.5,0],[-2,-2.5,0],[-1,-3.5,0],[0,-3.5,0],[0,-2.5,0]]}},
  {"name": "thin", "LineStrip": {"startWidth": 0.02, "endWidth": 0.02, "isClosed": true, "startColor": "#000000", "endColor": "#000000",
     "points": [[0.5,-3.5,0],[1.6,-3.3,0],[1.4,-2.4,0]]}},
  {"name": "mesh", "position": [2.6, -3]},
  {"name": "confetti", "position": [0, 0.5], "ParticleEffect": {
     "pictures": ["pictures/ui/confetti-star.svg", "pictures/ui/confetti-curl.svg", "pictures/ui/confetti-ribbon.svg"],
     "startColors": ["#FFFFFF", "#FFD34D", "#6DD3FF"], "bursts": [{"count": 60}], "speed": {"low": 3, "high": 8}, "direction": 90, "spread": 120,
     "tumbling": 1, "size": {"low": 0.2, "high": 0.4}, "lifetime": {"low": 3, "high": 4}}}
])-";

void fillGallery(Stage& stage) {
    auto mesh = std::make_shared<Mesh>();
    for (int i = 0; i < 10; ++i) {
        const float angle = float(i) * 0.62831853f, radius = i % 2 ? 0.4f : 0.9f;
        mesh->vertices.push_back({std::sin(angle) * radius, std::cos(angle) * radius, 0});
        mesh->triangles.insert(mesh->triangles.end(), {10, std::uint16_t(i), std::uint16_t((i + 1) % 10)});
    }
    mesh->vertices.emplace_back(0);
    auto& star = stage.object("mesh").add<MeshRenderer>();
    star.setMesh(mesh);
    Color::parse("#8A3FFC", star.color);
    auto& bird = *stage.object("grey").get<SpriteRenderer>();
    bird.material = std::make_shared<Material>();
    bird.material->isGrey = true;
    Color::parse("#FFB0C0", bird.color);
}

}  // namespace

TEST_CASE("the gallery of drawing looks the same twice, on screens of any shape") {
    const std::pair<int, int> shapes[] = {{1920, 1080}, {1024, 768}, {720, 1280}};
    for (auto [width, height] : shapes) {
        Bitmap first;
        for (int run = 0; run < 2; ++run) {
            Stage stage(gallery, width, height);
            fillGallery(stage);
            stage.seconds(0.5);
            const Bitmap picture = stage.engine.graphics.read();
            if (run == 0) first = picture;
            CHECK(picture.pixels == first.pixels);
            stage.shot("drawing-" + std::to_string(width) + ".png");
        }
    }
}
