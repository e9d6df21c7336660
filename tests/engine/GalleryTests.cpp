/*
 * Draws the gallery scene twice at each of four screen sizes and compares the pixels, then checks
 * that nothing worse than information was logged.
 */
#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/graphics/shapes/MeshRenderer.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

std::shared_ptr<const Mesh> makeDiamond() {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-0.5f, 0, 0}, {0, 0.8f, 0}, {0.5f, 0, 0}, {0, -0.8f, 0}};
    // Both triangles share the line from the left corner to the right one.
    mesh->triangles = {0, 1, 2, 0, 2, 3};
    return mesh;
}

/// Every kind of thing that can be on a screen, all of it moving.
Bitmap showGallery(int width, int height) {
    Stage stage(testFile("engine/Gallery.json"), width, height);
    stage.object("mesh").add<MeshRenderer>().setMesh(makeDiamond());
    tween(stage.object("star")).rotateBy(180, 1).back().forever();
    tween(stage.object("mesh")).colorTo({0.5f, 0.2f, 1, 1}, 0.5f);
    // By now the colour has arrived, while the star is still turning.
    stage.seconds(0.7);
    stage.shot(fmt::format("gallery-{}x{}.png", width, height));
    return stage.engine.graphics.read();
}

}  // namespace

TEST_CASE("a screen full of everything is the same every time, in any shape, and raises no complaint") {
    // Empties the log, so that lines of earlier tests are not counted here.
    takeLogLines();
    for (auto [width, height] : {std::pair(1920, 1080), {1280, 720}, {1024, 768}, {720, 1280}})
        CHECK(showGallery(width, height).pixels == showGallery(width, height).pixels);
    for (const LogLine& line : takeLogLines()) CHECK_MESSAGE(line.level == LogLevel::Info, line.text);
}
