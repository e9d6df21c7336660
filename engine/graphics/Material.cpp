/*
 * Loads materials from JSON files, shared by path through the assets, and turns them into the look
 * that the painter draws pictures with.
 */
#include "engine/graphics/Material.h"

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

namespace engine {

std::shared_ptr<Material> Material::load(const std::string& path) {
    return assets().shared<Material>(path, [&]() -> std::shared_ptr<Material> {
        // Only a `ReadError` becomes a logged line and a null result; other exceptions leave this
        // function.
        try {
            auto material = std::make_shared<Material>();
            Reader reader(path);
            readField(assets().json(path), *material, reader);
            material->path_ = path;
            material->name = std::filesystem::path(path).stem();
            return material;
        } catch (const ReadError& error) {
            logError("The material {0} can't be used: {1}", path, error.what());
            return nullptr;
        }
    });
}

PictureLook Material::look(const Color& tint) const {
    return {.color = color * tint, .isGrey = isGrey, .blend = glows ? Blend::Additive : Blend::Normal};
}

}  // namespace engine
