/*
 * Gives sprites and interface images a grey material or takes it away, by walking all renderers on
 * and below a root. GHSpriteOwner wraps both kinds, so that one loop serves them. Tints are reset
 * apart from this, as they are colours and not materials.
 */
#include "challenges/picture/BlackAndWhite.h"

#include <filesystem>

#include "app/helpers/GHSpriteOwner.h"

namespace Kelvaro {

using namespace engine;

namespace {

std::vector<GHSpriteOwner> spriteOwnersBelow(SceneObject* root) {
    std::vector<GHSpriteOwner> owners;
    if (!root) return owners;
    for (auto* renderer : root->getAll<SpriteRenderer>(/*inactiveToo=*/true)) owners.emplace_back(*renderer);
    for (auto* image : root->getAll<Image>(/*inactiveToo=*/true)) owners.emplace_back(*image);
    return owners;
}

// Judged by the folder alone: a picture in "Scene3_spritesheet_4k" passes, one in "Scene3"
// doesn't. A path without a folder passes too.
bool isOfSceneSheet(const Picture& picture) {
    const std::string sheet = std::filesystem::path(picture.path()).parent_path().filename();
    return sheet.empty() || (sheet.starts_with("Scene") && sheet.ends_with("_spritesheet_4k"));
}

}  // namespace

void convertToBlackAndWhite(SceneObject* root) {
    const auto blackAndWhite = Material::load("materials/Fablink_SpriteUnlitBW_Graph.json");
    for (const GHSpriteOwner& owner : spriteOwnersBelow(root)) {
        if (!owner.sprite()) continue;
        // When this runs again after pictures were swapped, a renderer that now shows something
        // from elsewhere loses the grey material. Other materials stay.
        if (isOfSceneSheet(*owner.sprite()))
            owner.setMaterial(blackAndWhite);
        else if (owner.HasMaterial(blackAndWhite))
            owner.setMaterial(nullptr);
    }
}

void restoreColors(SceneObject* root) {
    for (const GHSpriteOwner& owner : spriteOwnersBelow(root)) {
        owner.setMaterial(nullptr);
        if (owner.image) owner.image->overridePicture = nullptr;
    }
}

void clearTints(SceneObject* root) {
    if (!root) return;
    for (const auto& group : root->children())
        for (const auto& region : group->children())
            if (auto* drawn = region->get<Drawable>()) drawn->color = Color::white();
}

}  // namespace Kelvaro
