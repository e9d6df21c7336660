#pragma once

#include "engine/core/Geometry.h"

namespace engine {

class Camera;
class SceneObject;

/// What lies under a point of the screen.
struct Hit {
    SceneObject* object = nullptr;  // none: nothing
    Camera* camera = nullptr;       // through which it is seen
    bool isOnCanvas = false;
};

struct HitOptions {
    /// This object and all below it are looked through.
    const SceneObject* except = nullptr;
    /// Things that can be tapped are at least twice as wide and high as this, in pixels, unless the
    /// finger meets another one. Small pictures suit small fingers that way.
    float reach = 0;
};

/// The topmost thing that takes hits: on the canvases first, then a collider in the world.
Hit hitTest(Vec2 screen, const HitOptions& options = {});

/// Nothing lies over its middle that would catch a finger there.
bool isInReach(const SceneObject& object);

}  // namespace engine
