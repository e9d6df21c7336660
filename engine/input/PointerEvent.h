#pragma once

#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

namespace engine {

class Camera;
class SceneObject;
class Transform;

/// What a finger or the mouse does to an object. Screen points are in pixels from the lower left
/// corner.
struct PointerEvent {
    int pointer = 0;  // 0 is the mouse, or a pen
    bool isFinger = false;
    Vec2 position{0};
    Vec2 movement{0};       // since the frame before
    std::vector<Vec2> way;  // the same, place by place: a slow computer's frame may hold a whole curve
    Vec2 pressPosition{0};
    Vec2 wheel{0};             // steps, in onScroll
    bool isCancelled = false;  // the system took the finger away, or what it held was hidden
    Ref<Camera> camera;        // through which it was touched

    Ref<SceneObject> pressed;  // what the finger came down on
    Ref<SceneObject> dragged;  // what it drags
    Ref<SceneObject> target;   // what lies under it now, beneath the dragged thing

    /// Whether `dragged` is let go somewhere in the end. Off, from onBeginDrag on, for a list that only
    /// scrolls or a knob that only slides: nothing is dropped then, and nothing else entered.
    bool isCarrying = true;

    /// Where the pointer meets the plane of a flat object, its x and y; in the world.
    Vec3 pointOn(const Transform& plane) const;

    /// "Not for me": the next one above that takes part in this kind of touch hears it instead. A
    /// tile that may not be dragged lets the list around it scroll.
    void pass() { isPassed = true; }
    bool isPassed = false;
};

/// Where the screen point meets the plane of a flat object.
Vec3 pointOnPlane(const Camera& camera, Vec2 screen, const Transform& plane);

}  // namespace engine
