#pragma once

#include <array>

#include "engine/scene/Component.h"

namespace engine {

/// The rectangle of an object on a canvas, in canvas units, y up.
///
/// The anchors are points of the parent's rectangle, from 0 to 1. Where both are the same the box
/// has its `size` and stands with its pivot at `position` from there; where they differ it
/// stretches between them, and `size` is what it has beyond that (negative: margins).
/// Whoever moves the object's transform instead, a tween or a drag, changes `position` with it.
class Box : public Component {
public:
    Vec2 anchorMin{0.5f}, anchorMax{0.5f};
    Vec2 pivot{0.5f};
    Vec2 position{0};
    Vec2 size{100};

    /// As laid out last, in the object's own space.
    const Rect& area() const { return area_; }
    /// The corners in the world: lower left, upper left, upper right, lower right.
    std::array<Vec3, 4> worldCorners() const;
    Bounds worldBounds() const;

    // What the canvas groups above make of it, as laid out last.

    float alpha() const { return alpha_; }
    bool isInteractable() const { return isInteractable_; }
    bool takesHits() const { return takesHits_; }

    /// Has that size from now on, and stays where it stands.
    void setSize(Vec2 newSize);
    /// Takes its place in the parent's rectangle.
    void place(const Rect& parentArea);
    /// Places the boxes below, layout groups included. Canvases do so each frame; call it to read
    /// measures in the frame in which something changed.
    void layOut();

    FIELDS(anchorMin, anchorMax, pivot, position, size)

private:
    Rect area_{{-50, -50}, {100, 100}};
    Vec2 placedAt_{0};
    bool isPlaced_ = false;
    float alpha_ = 1;
    bool isInteractable_ = true, takesHits_ = true;
};

}  // namespace engine
