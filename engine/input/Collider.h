#pragma once

#include "engine/scene/Component.h"

namespace engine {

/// Where an object in the world can be touched: a rectangle, flat in its own x and y. Without a size it
/// is that of the object's picture or box.
class BoxCollider final : public Component {
public:
    Vec2 center{0};
    Vec2 size{0};

    /// In the object's own space.
    Rect area() const;
    /// Where it is in the world, its depth left aside.
    bool containsWorld(Vec2 worldPoint) const;
    Bounds worldBounds() const;
    /// Takes the place of a box in the world.
    void cover(const Bounds& worldBox);

    void onEnable() override;
    void onDisable() override;

    FIELDS(center, size)
};

}  // namespace engine
