/*
 * Checks drawing by reading back pixels, and the picture store by the bytes it holds. Small scenes
 * on screens of 200 by 200 let expected colours be worked out by hand, while the large gallery
 * scene serves the tests on memory and on preparing pictures. A change to a scene shows after the
 * next frame or draw, so each test changes something, runs frames and then reads. Tests that count
 * log lines empty the log first.
 */
#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mask.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/shapes/LineStrip.h"
#include "engine/graphics/shapes/MeshRenderer.h"
#include "engine/graphics/shapes/ParticleEffect.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/scene/SceneReader.h"
#include "engine/ui/Image.h"
#include "tests/Allocations.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

// The left half is red and the right half blue, which shows at once where a part, a flip or a tile
// has ended up.
constexpr const char* square = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<rect id="left" width="50" height="100" fill="#f00"/><rect id="right" x="50" width="50" height="100" fill="#00f"/></svg>)";

/// The colour of the frame there, in pixels from the lower left corner.
std::string colorAt(Stage& stage, int x, int y) {
    // Reads a single pixel back from the graphics, so it sees the last frame that was drawn and
    // not changes made since.
    return stage.engine.graphics.read({{x, y}, {1, 1}}).colorAt(0, 0).text();
}

/// A white sprite of 1 × 1 in the world for each scene object that wants one.
SpriteRenderer& addSprite(Stage& stage, const std::string& name, Vec3 position, const std::string& color) {
    // One white pixel at one pixel to a unit gives a square of one unit, and white takes on the
    // sprite's colour unchanged. The world keeps the object; the caller gets a reference.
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
    // The first square covers the pixels 50 to 150 across and the second 70 to 170. At 55 there is
    // only the first, at 100 both, and at 20 neither. With equal order and depth the later one in
    // the tree lies on top.
    auto& first = addSprite(stage, "first", {0, 0, 0}, "#FF0000");
    auto& second = addSprite(stage, "second", {0.2f, 0, 0}, "#00FF00");
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#00FF00");
    CHECK(colorAt(stage, 55, 100) == "#FF0000");
    CHECK(colorAt(stage, 20, 100) == "#000000");

    first.transform().setPosition({0, 0, -1});  // nearer
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#FF0000");
    // The sorting order counts for more than depth: the second square wins although the first is
    // still nearer.
    second.sortingOrder = 1;
    stage.frames(1);
    CHECK(colorAt(stage, 100, 100) == "#00FF00");

    // Half of red over green leaves half of each: 127.5 of 255, which is 80 or 7F in hexadecimal.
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
    // The drawing takes up one unit, the pixels 50 to 150, so 60 lies in its left half, 140 in its
    // right half and 40 beside it.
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

// Adds what the scene text leaves out: the mesh for the object "mesh" and the grey material of the
// bird.
void fillGallery(Stage& stage) {
    auto mesh = std::make_shared<Mesh>();
    for (int i = 0; i < 10; ++i) {
        const float angle = float(i) * 0.62831853f, radius = i % 2 ? 0.4f : 0.9f;
        // The step is a tenth of a full turn in radians. Radii of 0.9 and 0.4 by turns make a star
        // with five points.
        mesh->vertices.push_back({std::sin(angle) * radius, std::cos(angle) * radius, 0});
        // Index 10 is the centre, which is added after the loop, behind the ten points of the rim.
        // The remainder joins the last point to the first: for i = 9 the triangle is 10, 9, 0.
        mesh->triangles.insert(mesh->triangles.end(), {10, std::uint16_t(i), std::uint16_t((i + 1) % 10)});
    }
    mesh->vertices.emplace_back(0);
    auto& star = stage.object("mesh").add<MeshRenderer>();
    star.setMesh(mesh);
    Color::parse("#8A3FFC", star.color);
    auto& bird = *stage.object("grey").get<SpriteRenderer>();
    // Grey belongs to the material and the tint to the sprite, so the bird needs both a material
    // of its own and a colour.
    bird.material = std::make_shared<Material>();
    bird.material->isGrey = true;
    Color::parse("#FFB0C0", bird.color);
}

}  // namespace

TEST_CASE("parts, borders and tiles of a picture lie where they should") {
    Stage stage(R"([{"name": "Camera", "Camera": {"size": 1, "background": "#FFFFFF"}}])", 200, 200);
    auto picture = Picture::fromDrawing(square);
    // A quarter of the drawing's width on the left and on the right, and nothing above and below.
    picture->border = {25, 0, 25, 0};
    Graphics& graphics = stage.engine.graphics;

    /// Draws over the whole view, 2 × 2 units, in place of a scene's objects.
    struct Drawing : Drawable {
        // Replaced for each case, so one object in the scene can draw them all.
        std::function<void(Painter&)> how;
        void draw(Painter& painter) override { how(painter); }
        Bounds localBounds() const override { return {}; }
    };
    static const Registration<Drawing> registration("Drawing");
    auto& drawing = stage.engine.world.add("drawing").add<Drawing>();
    // A corner and a size: from -1 to 1 both ways, which is just what the camera sees.
    const Rect all{{-1, -1}, {2, 2}};
    const Mat4 place(1);

    struct Case {
        const char* name;
        std::function<void(Painter&)> how;
        std::vector<std::pair<Vec2, const char*>> points;  // in shares of the view
    };
    // Round fills start at the top. Three eighths are 135 degrees: the point {0.9, 0.2} lies at
    // about 127 degrees clockwise and is drawn, {0.8, 0.1} at about 143 and is not. An eighth the
    // other way is 45 degrees, so {0.4, 0.9} at 14 degrees is drawn and {0.1, 0.6} at 76 is not.
    const Case cases[] = {
        {"a quarter from the left",
         [&](Painter& p) { p.filled(picture, place, all, FillFrom::Left, 0.25f); },
         {{{0.2f, 0.5f}, "#FF0000"}, {{0.3f, 0.5f}, "#FFFFFF"}}},
        {"a quarter from the top",
         [&](Painter& p) { p.filled(picture, place, all, FillFrom::Top, 0.25f); },
         {{{0.9f, 0.8f}, "#0000FF"}, {{0.9f, 0.7f}, "#FFFFFF"}}},
        {"three eighths round",
         [&](Painter& p) { p.filled(picture, place, all, FillFrom::Clockwise, 0.375f); },
         {{{0.6f, 0.9f}, "#0000FF"},
          {{0.9f, 0.2f}, "#0000FF"},
          {{0.8f, 0.1f}, "#FFFFFF"},
          {{0.4f, 0.9f}, "#FFFFFF"}}},
        {"an eighth the other way",
         [&](Painter& p) { p.filled(picture, place, all, FillFrom::Counterclockwise, 0.125f); },
         {{{0.4f, 0.9f}, "#FF0000"}, {{0.1f, 0.6f}, "#FFFFFF"}, {{0.6f, 0.9f}, "#FFFFFF"}}},
        // The border of a quarter on each side is 0.2 wide here, the middle takes the rest.
        {"sliced",
         [&](Painter& p) {
             // The border is 25 × 0.008 = 0.2 units on each side, and the middle stretches over
             // the remaining 1.6, so red still meets blue at half the width. The box ends halfway
             // up the view, which leaves {0.5, 0.6} white.
             p.sliced(picture, place, {{-1, -1}, {2, 1}}, 0.008f);
         },
         {{{0.45f, 0.2f}, "#FF0000"}, {{0.55f, 0.2f}, "#0000FF"}, {{0.5f, 0.6f}, "#FFFFFF"}}},
        {"tiled",
         [&](Painter& p) {
             // Tiles of one unit fill the view two by two. At 0.1 and 0.6 across a point is a
             // fifth into its tile, which is red; at 0.4 and 0.9 it is four fifths in, which is
             // blue.
             p.tiled(picture, place, all, {1, 1});
         },
         {{{0.1f, 0.1f}, "#FF0000"},
          {{0.4f, 0.9f}, "#0000FF"},
          {{0.6f, 0.4f}, "#FF0000"},
          {{0.9f, 0.6f}, "#0000FF"}}},
        {"grey",
         [&](Painter& p) {
             // The picture turns grey first and is tinted afterwards. Red becomes a grey of about
             // 0.3 and blue one of about 0.11, and the green tint keeps just the middle channel:
             // 4C and 1C.
             p.picture(picture, place, all, {.color = {0, 1, 0}, .isGrey = true});
         },
         {{{0.2f, 0.5f}, "#004C00"}, {{0.8f, 0.5f}, "#001C00"}}},
    };
    for (const Case& one : cases) {
        drawing.how = one.how;
        stage.frames(1);
        for (auto& [point, color] : one.points) {
            INFO(one.name << " at " << point.x << ", " << point.y);
            // The points are shares of the view, and the view is 200 pixels wide and high.
            CHECK(graphics.read({point * 200.f, {1, 1}}).colorAt(0, 0).text() == color);
        }
    }
}

TEST_CASE("a mask hides what is below it beyond its area, its shape and the mask around it") {
    // One canvas unit is one pixel here, with the middle at 100, 100. The window covers 0 to 100
    // across and 50 to 150 upwards. The inner mask is a disc of radius 50 round the middle of the
    // screen, so half of it lies outside the window.
    Stage stage(R"-([
        {"name": "Camera", "Camera": {"size": 100, "background": "#000000"}},
        {"name": "Canvas", "Canvas": {"referenceSize": [200, 200]}, "children": [
          {"name": "window", "Box": {"position": [-50, 0], "size": [100, 100]}, "Mask": {}, "children": [
            {"name": "content", "Box": {"size": [200, 200]}, "Image": {"color": "#00FF00"}},
            {"name": "inner", "Box": {"position": [50, 0], "size": [100, 100]}, "Mask": {"cornerRadius": 50}, "children": [
              {"name": "disc", "Box": {"size": [200, 200]}, "Image": {"color": "#FF0000"}}]}]},
          {"name": "free", "Box": {"position": [0, 80], "size": [200, 20]}, "Image": {"color": "#0000FF"}}]}
    ])-",
                200, 200);
    CHECK(colorAt(stage, 10, 100) == "#00FF00");
    CHECK(colorAt(stage, 10, 40) == "#000000");  // below the window
    CHECK(colorAt(stage, 80, 100) == "#FF0000");
    CHECK(colorAt(stage, 55, 55) == "#00FF00");    // a corner of the disc
    CHECK(colorAt(stage, 120, 100) == "#000000");  // the disc's other half, right of the window
    // The blue bar is a sibling of the window and not below it, so no mask touches it.
    CHECK(colorAt(stage, 150, 180) == "#0000FF");
    auto& mask = *stage.object("window").get<Mask>();
    // The question is put in world coordinates, hence the way through the camera.
    CHECK(mask.shows(stage.the<Camera>().toWorld({80, 100})));
    CHECK_FALSE(mask.shows(stage.the<Camera>().toWorld({120, 100})));

    // A picture's clear parts hide as well.
    mask.shape = Picture::fromDrawing(
        R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><rect width="5" height="10"/></svg>)");
    // The shape is filled in its left half alone. Stretched over the window it ends at pixel 50,
    // so the point at 52, which the window showed before, is now black.
    stage.frames(1);
    CHECK(colorAt(stage, 10, 100) == "#00FF00");
    CHECK(colorAt(stage, 52, 60) == "#000000");
}

TEST_CASE("a camera draws into a picture that others show, and finds its way between screen and world") {
    Stage stage(R"-([
        {"name": "Main", "Camera": {"size": 1, "background": "#000000"}},
        {"name": "Far", "position": [100, 0], "Camera": {"size": 1, "textureSize": [64, 64], "background": "#FFFF00"}},
        {"name": "screen", "SpriteRenderer": {"pixelsPerUnit": 64}}])-",
                400, 200);
    Camera& far = *stage.object("Far").get<Camera>();
    // Far sees two by two units round x = 100, and this square fills the upper right quarter of
    // them. Main sees x from -2 to 2, so it meets the square only by way of the picture.
    addSprite(stage, "thing", {100.5f, 0.5f, 0}, "#FF00FF");
    // At 64 pixels to a unit the picture is one unit wide, which is the pixels 150 to 250 across
    // and 50 to 150 upwards on the main screen.
    stage.the<SpriteRenderer>().picture = far.picture();
    stage.frames(2);
    CHECK(colorAt(stage, 160, 60) == "#FFFF00");   // the lower left of the picture, 1 unit wide in the middle
    CHECK(colorAt(stage, 240, 140) == "#FF00FF");  // its upper right

    // A camera that is switched off leaves its picture as it last was, even though the square is
    // hidden in the meantime.
    far.setEnabled(false);
    stage.object("thing").hide();
    stage.frames(1);
    CHECK(colorAt(stage, 240, 140) == "#FF00FF");  // as it was
    int told = 0;
    far.onBeforeRender.connect([&] { ++told; });
    // Drawing on request works while the camera is switched off, and onBeforeRender is still told.
    far.render();
    CHECK(told == 1);
    CHECK(far.read().colorAt(60, 4).text() == "#FFFF00");

    Camera& camera = stage.the<Camera>();
    // Size 1 is half the height. The screen is twice as wide as high, so its upper right corner is
    // at 2, 1.
    CHECK(camera.toWorld({400, 200}) == Vec3(2, 1, 0));
    // With the right half of the screen the camera has a square view of 200 by 200 pixels. The
    // same corner is now at 1, 1, and the middle of the world moves to pixel 300, 100 whatever its
    // depth.
    camera.viewport = {{0.5f, 0}, {0.5f, 1}};
    CHECK(camera.toWorld({400, 200}) == Vec3(1, 1, 0));
    CHECK(camera.toScreen({0, 0, 5}) == Vec2(300, 100));
    stage.frames(1);
    // Just above and to the right of the picture's middle, where the square was to be seen until
    // Far was drawn again.
    CHECK(colorAt(stage, 300, 100) == "#FFFF00");
}

TEST_CASE("a picture that is missing or broken is named once, and the rest is drawn") {
    Stage stage(R"([{"name": "Camera", "Camera": {"size": 1}}, {"name": "s", "SpriteRenderer": {}}])", 200,
                200);
    // Empties the log, so that the counts below belong to this test.
    takeLogLines();
    CHECK(Picture::load("pictures/none.svg") == nullptr);
    auto lines = takeLogLines();
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].text.find("pictures/none.svg") != std::string::npos);

    auto& sprite = stage.the<SpriteRenderer>();
    // Here it is a group of the drawing that cannot be found, and the complaint must name the file
    // and the group.
    sprite.picture = Picture::load("pictures/mascots/wobbin.svg#tail");
    stage.frames(2);
    // A larger scale calls for the picture at another size. That and ten more frames must not
    // repeat the complaint.
    sprite.transform().setLocalScale(Vec3(3));
    stage.frames(10);
    lines = takeLogLines();
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].text.find("wobbin.svg#tail") != std::string::npos);

    const std::vector<std::uint8_t> nonsense{1, 2, 3};
    CHECK_THROWS_AS(decodeBitmap(nonsense), std::runtime_error);
    // A few bytes that claim 30,000 × 30,000 pixels.
    const std::vector<std::uint8_t> huge{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n', 0,    0, 0,    13,
                                         'I',  'H', 'D', 'R', 0,    0,    0x75, 0x30, 0,    0, 0x75, 0x30,
                                         8,    2,   0,   0,   0,    0xE9, 0x45, 0x6F, 0xED, 0, 0,    0,
                                         4,    'I', 'D', 'A', 'T',  0,    0,    0,    0};
    // The message must be about the size: the claim is what gets the picture refused, not the lack
    // of data behind it.
    CHECK_THROWS_WITH(decodeBitmap(huge), doctest::Contains("too large"));
}

TEST_CASE("pixels survive a PNG file, alpha too") {
    Bitmap bitmap(2, 1);
    // The values are whole bytes, such as 0.2 × 255 = 51 and 0.6 × 255 = 153, so rounding cannot
    // hide or cause a difference.
    bitmap.setColor(0, 0, {1, 0.2f, 0, 1});
    bitmap.setColor(1, 0, {0, 0.4f, 1, 0.6f});
    const Bitmap read = decodeBitmap(encodePng(bitmap, /*withAlpha=*/true));
    REQUIRE(read.width == 2);
    CHECK(read.pixels == bitmap.pixels);
}

TEST_CASE("a picture that pulses is not drawn anew each frame, and one at rest becomes sharp") {
    const std::string scene = R"([{"name": "Camera", "Camera": {"size": 1, "background": "#FFFFFF"}},
                                  {"name": "s", "SpriteRenderer": {"picture": "pictures/ui/star.svg"}}])";
    Bitmap settled, fresh;
    {
        // The inner block ends this stage before the second one is made; the bitmap declared
        // outside carries its pixels over.
        Stage stage(scene, 400, 400);
        const PictureStore& pictures = stage.engine.graphics.pictures;
        auto& place = stage.object("s").transform;
        const std::size_t once = pictures.bytes();
        for (int i = 0; i < 120; ++i) {
            // The scale swings between 0.8 and 1.2 and hardly ever repeats a size. A new drawing
            // kept for each of the 120 frames would soon go past four times the first amount.
            place.setLocalScale(Vec3(1 + 0.2f * std::sin(float(i) * 0.2f)));
            stage.frames(1);
        }
        CHECK(pictures.bytes() < 4 * once);
        place.setLocalScale(Vec3(1.3f));
        // The scale rests for twelve frames, which is time enough for the picture to be drawn
        // sharply at its final size.
        stage.frames(12);
        settled = stage.engine.graphics.read();
    }
    Stage stage("[]", 400, 400);
    auto root = SceneObject::makeSceneRoot("fresh");
    readScene(Json{{"objects", parseJson(scene, "fresh")}}, "fresh", *root);
    // Set before the scene opens, so the second stage never shows the star at another scale. Its
    // first frame is the measure for the one that came to rest.
    root->child("s")->transform.setLocalScale(Vec3(1.3f));
    stage.engine.world.openScene(std::move(root));
    stage.frames(1);
    fresh = stage.engine.graphics.read();
    CHECK(settled.pixels == fresh.pixels);
}

TEST_CASE("a frame in which little changes asks for no memory to be drawn") {
    Stage stage(gallery, 640, 360);
    fillGallery(stage);
    // Twenty frames let pictures and buffers be made that later draws can use again.
    stage.frames(20);
    stage.object("mascot").transform.rotate(3);
    stage.object("confetti").hide();
    // Takes in the turned mascot and the hidden confetti, so that whatever these changes need is
    // asked for before the count begins.
    stage.engine.graphics.draw();
    const long before = allocationCount();
    stage.engine.graphics.draw();
    // Counts every allocation in between, so between the two readings there must be nothing but
    // the draw.
    CHECK(allocationCount() - before == 0);
}

TEST_CASE("pictures are there when a scene is let in, and its objects have been left alone") {
    Stage stage(R"([{"name": "Camera", "Camera": {}}])", 640, 360);
    auto root = SceneObject::makeSceneRoot("next");
    readScene(Json{{"objects", parseJson(gallery, "next")}}, "next", *root);
    // The scene is not part of the world yet; its pictures are made while the old scene goes on.
    // The work is spread over frames, which is why it cannot be finished at once.
    Task<void> ready = stage.engine.graphics.prepare(*root);
    CHECK_FALSE(ready.isFinished());
    // At most thirty frames, so that a task that never ends makes the test fail instead of hang.
    for (int i = 0; i < 30 && !ready.isFinished(); ++i) stage.frames(1);
    REQUIRE(ready.isFinished());
    const std::size_t prepared = stage.engine.graphics.pictures.bytes();
    stage.engine.world.closeScene(*stage.engine.world.scenes().front());
    stage.engine.world.openScene(std::move(root));
    stage.frames(1);
    // Had prepare left out a picture or made it at the wrong size, the first frame would have had
    // to add it and the bytes would have grown.
    CHECK(stage.engine.graphics.pictures.bytes() == prepared);
}

TEST_CASE("a picture that two have asked for takes its room once") {
    Stage stage(R"([{"name": "Camera", "Camera": {}}])", 640, 360);
    Graphics& graphics = stage.engine.graphics;
    const auto addDrawing = [&]() -> SceneObject& {
        SceneObject& object = stage.engine.world.add("drawing");
        // Each call makes a picture of its own from the same text, so two objects do not share
        // one.
        object.add<SpriteRenderer>().picture = Picture::fromDrawing(square);
        return object;
    };
    addDrawing();
    stage.frames(1);
    const std::size_t once = graphics.pictures.bytes();
    SceneObject& second = addDrawing();
    // Both tasks ask for the same picture before either is finished. Together with the first
    // object's picture that makes two; a third share would mean that the work was kept twice.
    const Task<void> one = graphics.prepare(second), other = graphics.prepare(second);
    stage.frames(30);
    CHECK(one.isFinished());
    CHECK(other.isFinished());
    CHECK(graphics.pictures.bytes() == 2 * once);
}

TEST_CASE("the visible box of an object spans what is switched on below it") {
    Stage stage;
    auto& parent = addSprite(stage, "parent", {1, 1, 0}, "#FFFFFF");
    auto& child = addSprite(stage, "child", {0, 0, 0}, "#FFFFFF");
    child.object().setParent(&parent.object());
    // A position in the world, given after the child has its parent. The parent's own place at 1,
    // 1 therefore adds nothing, and the child's square ends at 3.5.
    child.transform().setPosition({3, 1, 0});
    CHECK(visibleBounds(parent.object())->max() == Vec3(3.5f, 1.5f, 0));
    CHECK(visibleBounds(parent.object(), Reach::ObjectAlone)->max() == Vec3(1.5f, 1.5f, 0));
    child.setEnabled(false);
    CHECK(visibleBounds(parent.object())->max() == Vec3(1.5f, 1.5f, 0));
    // With its one sprite switched off the child has nothing to show, and the result is empty
    // instead of a box of no size.
    CHECK_FALSE(visibleBounds(child.object()));
}

TEST_CASE("particles come in bursts and at a rate, fall, and end") {
    Stage stage(R"-([{"name": "Camera", "Camera": {}},
        {"name": "p", "ParticleEffect": {"playsAtStart": false, "duration": 1, "rate": 10, "most": 20,
         "bursts": [{"count": 5}, {"time": 0.5, "count": 100}], "lifetime": {"low": 2, "high": 2},
         "speed": {"low": 0, "high": 0}, "gravity": [0, -2]}}])-");
    auto& effect = stage.the<ParticleEffect>();
    CHECK_FALSE(effect.isPlaying());
    effect.play();
    // The burst at time 0 is there at once, without a frame in between.
    CHECK(effect.count() == 5);
    stage.seconds(0.45);
    // Ten a second give four whole particles in 0.45 seconds, on top of the first five.
    CHECK(effect.count() == 9);
    stage.seconds(0.1);
    // The burst of 100 at half a second is cut off at the most allowed, 20. None ends before two
    // seconds have passed, so there is no room for more during the one second of making.
    CHECK(effect.count() == 20);
    // Falling from rest for 0.55 seconds at 2 units per second squared covers ½ × 2 × 0.55², about
    // 0.3 units.
    CHECK(effect.worldBounds().min().y < -0.25f);
    stage.seconds(1.9);  // the last ones were made after half a second
    CHECK(effect.isPlaying());
    stage.seconds(0.2);
    CHECK_FALSE(effect.isPlaying());
}

TEST_CASE("lines keep their width in the world and meet at corners") {
    // 100 pixels to a world unit, the middle at 100, 100.
    Stage stage(R"-([{"name": "Camera", "Camera": {"size": 1, "background": "#FFFFFF"}},
        {"name": "line", "scale": 2, "LineStrip": {"startWidth": 0.2, "endWidth": 0.2, "startColor": "#FF000080",
         "endColor": "#FF000080", "points": [[-0.4, 0, 0], [0, 0, 0], [0, 0.4, 0]]}}])-",
                200, 200);
    // Red at half strength over white. Painted twice, the same place would be a deeper red, so
    // this colour also shows where pieces of the line overlap.
    const std::string red = "#FF7F7F";
    // The object's scale of 2 moves the points but not the width: the first stretch runs from
    // pixel 20 to 100 and is 20 pixels thick, not 40. So 8 pixels above its middle is red and 12
    // is not, and nothing reaches out beyond its start.
    CHECK(colorAt(stage, 25, 108) == red);
    CHECK(colorAt(stage, 25, 112) == "#FFFFFF");
    CHECK(colorAt(stage, 15, 100) == "#FFFFFF");
    CHECK(colorAt(stage, 108, 92) == red);  // the corner's tip, painted once
    CHECK(colorAt(stage, 95, 105) == red);
    CHECK(colorAt(stage, 92, 150) == red);
    auto& line = stage.the<LineStrip>();
    // The last point is at 0.4 × 2 = 0.8, and half the width comes on top.
    CHECK(line.worldBounds().max().y == doctest::Approx(0.9f));
}

TEST_CASE("a picture that shrinks from three pixels to one is drawn, and the frame ends") {
    Stage stage(R"([{"name": "Camera", "Camera": {}}, {"name": "Canvas", "Canvas": {}, "children": [
        {"name": "coin", "Box": {"size": [3, 3]}, "Image": {"picture": "pictures/ui/coin.svg"}}]}])",
                1920, 1080);
    stage.frames(1);
    const std::size_t before = graphics().pictures.bytes();
    // A third of three units is one. The picture has to be made again at the smaller size, which
    // is why the bytes must grow.
    stage.object("coin").transform.setLocalScale(Vec3(1 / 3.f));
    stage.frames(1);
    CHECK(graphics().pictures.bytes() > before);
}

TEST_CASE("a screen that is painted only where it changes looks like one that is painted whole") {
    Stage stage(R"([{"name": "Camera", "Camera": {}}, {"name": "Canvas", "Canvas": {}, "children": [
        {"template": "templates/mascots/canvas/pirla.json"},
        {"name": "frame", "Box": {"position": [-500, 0], "size": [300, 300]}, "Mask": {"cornerRadius": 60},
         "children": [{"name": "card", "Box": {"size": [400, 400]}, "RoundedBox": {"color": "#3FA9F080"}}]},
        {"name": "words", "Box": {"position": [500, 300], "size": [400, 100]}, "Label": {"text": "one"}}]}])",
                640, 360);
    // The changes add up: each one starts from the screen that the previous one left. They cover
    // moving, reshaping a mask, changing text, hiding, and a background that touches the whole
    // screen.
    const std::function<void()> changes[] = {
        [&] { stage.object("frame").get<Box>()->position.y += 150; },
        [&] { stage.the<Mask>().cornerRadius = 140; }, [&] { stage.the<Label>().text = "another"; },
        [&] { stage.object("card").hide(); }, [&] { stage.the<Camera>().background = Color::white(); }};
    for (const auto& change : changes) {
        // Two quiet frames first, so that the change is what the next frame has to paint.
        stage.frames(2);
        change();
        stage.frames(1);
        const Bitmap inParts = graphics().read();
        // The size is the same as before; the call is there to have the next draw paint the whole
        // screen, for comparison with the one painted in parts.
        graphics().resize(640, 360);
        graphics().draw();
        // The second pair of brackets hands CHECK a plain bool, so a failure does not print two
        // whole screens of pixels.
        CHECK((graphics().read().pixels == inParts.pixels));
    }
}

TEST_CASE("the last screen fades, and gives way in time even if nobody looks") {
    Stage stage(R"([{"name": "Camera", "Camera": {"background": "#FF0000"}}])", 40, 40);
    // The red screen has been drawn already. The fade lays that last frame over the blue that
    // comes now.
    stage.the<Camera>().background = Color(0, 0, 1);
    stage.engine.graphics.fadeAway(0.15f);
    stage.seconds(0.1);
    // Two thirds of the fade are over, so about a third of the red is left and blue has the larger
    // share. The limits are wide enough for a frame more or less.
    const Color between = stage.engine.graphics.read({{9, 9}, {1, 1}}).colorAt(0, 0);
    CHECK(between.r > 0.2f);
    CHECK(between.b > 0.5f);
    // Four updates add about 0.067 seconds without a frame being asked for. With the 0.1 before,
    // that is past 0.15, so the next frame must be pure blue.
    for (int i = 0; i < 4; ++i) stage.engine.update(1 / 60.);
    stage.frames(1);
    CHECK(colorAt(stage, 9, 9) == "#0000FF");
}
