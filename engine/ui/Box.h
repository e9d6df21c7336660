#pragma once

#include <array>

#include "engine/scene/Component.h"

namespace engine {

class Camera;

/// The rectangle of an object on a canvas, in canvas units, y up.
///
/// The anchors are points of the parent's rectangle, from 0 to 1. Where both are the same the box
/// has its `size` and stands with its pivot at `position` from there; where they differ it
/// stretches between them, and `size` is what it has beyond that (negative: margins).
/// Whoever moves the object's transform instead, a tween or a drag, changes `position` with it.
///
/// On a canvas each object that shows something has a box; one without is a point, and what is
/// below it stands around that.
class Box final : public Component {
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
    /// A point of the screen in the object's own space, through the camera that was touched.
    Vec2 toLocal(Vec2 screen, const Camera& camera) const;

    /// Gives it that width and height whatever its anchors are, at once.
    void setSize(Vec2 newSize);
    void setWidth(float width) { setSize({width, area_.size.y}); }
    void setHeight(float height) { setSize({area_.size.x, height}); }
    /// Stands in that part of the parent's rectangle from now on, as layout groups have it.
    void placeAt(const Rect& place, const Rect& parentArea);

    // What the canvas groups above make of it, as laid out last.

    float alpha() const { return above_.alpha; }
    bool isInteractable() const { return above_.isInteractable; }
    bool takesHits() const { return above_.takesHits; }

    /// Places all that is below, layout groups included. Canvases do so each frame; call it to read
    /// measures in the frame in which something changed.
    void layOut();

    /// Where the layout has put it last, in the parent's space. A copy goes on from there.
    Vec2 placedAt{0};

    FIELDS(anchorMin, anchorMax, pivot, position, size, placedAt)

private:
    /// What an object takes from those above it.
    struct Above {
        float alpha = 1;
        bool isInteractable = true, takesHits = true;
    };

    static bool layOut(SceneObject& object, const Rect& parentArea, const Above& above);
    static Box* of(SceneObject& object);
    bool layOutBelow();
    void join(const Above& above);
    void place(const Rect& parentArea);
    void followTransform(Vec2 anchor);

    Rect area_{{-50, -50}, {100, 100}};
    Vec2 stretched_{0};  // how much of its size comes from the anchors
    int placedIn_ = 0;   // the parent's id then
    Above above_;
};

}  // namespace engine
