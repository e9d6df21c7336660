#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

/// Where an object in the world can be touched, flat in its own x and y.
class Collider : public Component {
public:
    /// Searches may ask for one layer only.
    std::string layer;

    /// In the object's own space.
    virtual bool contains(Vec2 point) const = 0;
    /// How far along the way from one point to another it begins, from 0 to 1; none: not at all.
    virtual std::optional<float> meets(Vec2 from, Vec2 to) const = 0;
    virtual Rect area() const = 0;

    /// Where it is in the world, its depth left aside.
    bool containsWorld(Vec2 worldPoint) const;
    Bounds worldBounds() const;

    void onEnable() override;
    void onDisable() override;

    FIELDS(layer)
};

/// A rectangle. Without a size it is that of the object's picture or box.
class BoxCollider : public Collider {
public:
    Vec2 center{0};
    Vec2 size{0};

    bool contains(Vec2 point) const override { return area().contains(point); }
    std::optional<float> meets(Vec2 from, Vec2 to) const override;
    Rect area() const override;
    /// Takes the place of a box in the world.
    void cover(const Bounds& worldBox);

    MORE_FIELDS(Collider, center, size)
};

class CircleCollider : public Collider {
public:
    Vec2 center{0};
    float radius = 0.5f;

    bool contains(Vec2 point) const override { return glm::distance(point, center) <= radius; }
    std::optional<float> meets(Vec2 from, Vec2 to) const override;
    Rect area() const override { return {center - radius, Vec2(2 * radius)}; }

    MORE_FIELDS(Collider, center, radius)
};

/// Any shape; its corners in order.
class PolygonCollider : public Collider {
public:
    std::vector<Vec2> points;

    bool contains(Vec2 point) const override;
    std::optional<float> meets(Vec2 from, Vec2 to) const override;
    Rect area() const override;

    MORE_FIELDS(Collider, points)
};

}  // namespace engine
