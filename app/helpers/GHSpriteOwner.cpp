/*
 * Gives one way to reach the picture and material of either a sprite renderer or a UI image, and
 * null where there is neither.
 */
#include "app/helpers/GHSpriteOwner.h"

#include "engine/ui/ImageMaterial.h"

namespace Kelvaro {

using namespace engine;

std::shared_ptr<Picture> GHSpriteOwner::sprite() const {
    if (spriteRenderer) return spriteRenderer->picture;
    return image ? image->picture : nullptr;
}

std::shared_ptr<Material> GHSpriteOwner::material() const {
    if (spriteRenderer) return spriteRenderer->material;
    // An image's material sits in a separate `ImageMaterial` component, which may be absent.
    const auto* worn = image ? image->get<ImageMaterial>() : nullptr;
    return worn ? worn->material : nullptr;
}

// Unlike the getter, this adds an `ImageMaterial` to an image that has none. Without a valid
// object it changes nothing.
void GHSpriteOwner::setMaterial(std::shared_ptr<Material> newMaterial) const {
    if (!IsValidObject()) return;
    (image ? image->object().getOrAdd<ImageMaterial>().material : spriteRenderer->material) =
        std::move(newMaterial);
}

}  // namespace Kelvaro
