#pragma once

#include <memory>

#include "engine/graphics/SpriteRenderer.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Whatever shows a picture, in the world or on a canvas, so that one loop serves both. Where its
/// holder is gone, all reads as none and nothing is written.
class GHSpriteOwner {
public:
    enum class GHSpriteOwnerType { Undefined = 0, SpriteRenderer = 1, Image = 2 };

    GHSpriteOwner() = default;
    explicit GHSpriteOwner(engine::SpriteRenderer& holder)
        : ownerType(GHSpriteOwnerType::SpriteRenderer), spriteRenderer(&holder) {}
    explicit GHSpriteOwner(engine::Image& holder) : ownerType(GHSpriteOwnerType::Image), image(&holder) {}

    GHSpriteOwnerType ownerType = GHSpriteOwnerType::Undefined;
    engine::Ref<engine::SpriteRenderer> spriteRenderer;
    engine::Ref<engine::Image> image;

    bool IsValidObject() const { return spriteRenderer || image; }
    std::shared_ptr<engine::Picture> sprite() const;
    /// None is the ordinary one.
    std::shared_ptr<engine::Material> material() const;
    void setMaterial(std::shared_ptr<engine::Material> newMaterial) const;
    bool HasMaterial(const std::shared_ptr<engine::Material>& wanted) const {
        return IsValidObject() && material() == wanted;
    }
};

}  // namespace Kelvaro
