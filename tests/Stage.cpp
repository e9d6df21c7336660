/*
 * Runs an engine without a window, with a fixed date and a temporary data folder, and moves it on
 * by sixtieths of a second only when a test says so.
 */
#include "tests/Stage.h"

#include <fstream>

#include "engine/scene/SceneReader.h"

using namespace engine;

// `data` is declared before `engine`, so the folder exists when the engine gets its path and is
// removed only after the engine has gone.
Stage::Stage(const std::string& objects, int width, int height)
    : engine({.title = "Stage",
              .assetsFolder = KELVARO_ASSETS,
              .dataFolder = data.path,
              .width = width,
              .height = height,
              .hasWindow = false,
              .date = DateTime::parse("2024-05-01T08:30Z")}) {
    open(objects);
}

void Stage::open(const std::string& objects) {
    while (engine.world.scenes().size() > 1) engine.world.closeScene(*engine.world.scenes().front());
    auto root = SceneObject::makeSceneRoot("Stage");
    readScene(Json{{"objects", parseJson(objects, "Stage")}}, "Stage", *root);
    engine.world.openScene(std::move(root));
    frames(1);
}

void Stage::frames(int count) {
    for (int i = 0; i < count; ++i) engine.step(1 / 60.);
}

// Rounds to the nearest whole frame: 0.51 seconds are 30.6 frames, so 31 are run.
void Stage::seconds(double duration) { frames(int(duration * 60 + 0.5)); }

SceneObject& Stage::object(const std::string& name) {
    SceneObject* found = engine.world.findByName(name, /*inactiveToo=*/true);
    REQUIRE_MESSAGE(found, name);
    return *found;
}

void Stage::shot(const std::string& file) { writePng(engine.graphics.read(), file); }

std::string testFile(const std::string& path) {
    std::ifstream file(std::string(KELVARO_ASSETS "/../tests/") + path);
    REQUIRE_MESSAGE(file, path);
    return {std::istreambuf_iterator<char>(file), {}};
}
