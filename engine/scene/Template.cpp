/*
 * Turns a JSON asset into object trees: load() keeps the parsed file with its path, and each
 * make() reads a new tree from it for the world to adopt.
 */
#include "engine/scene/Template.h"

#include "engine/assets/Assets.h"
#include "engine/scene/SceneReader.h"
#include "engine/scene/World.h"

namespace engine {

std::shared_ptr<Template> Template::load(const std::string& path) {
    if (!assets().find(path)) return nullptr;
    return assets().shared<Template>(path, [&] {
        auto loaded = std::make_shared<Template>();
        loaded->path_ = path;
        loaded->file_ = assets().json(path);
        return loaded;
    });
}

SceneObject& Template::make(SceneObject* parent) const {
    return world().adopt(readTemplate(file_, path_), parent);
}

}  // namespace engine
