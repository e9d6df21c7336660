#pragma once

#include "engine/scene/Component.h"

namespace engine {

/// Looks at the world straight on, without perspective.
class Camera : public Component {
public:
    float size = 5;  // half the visible height, in world units
    Color background = {0.93f, 0.95f, 0.97f, 1};
    int order = 0;       // cameras of lower order draw first
    bool clears = true;  // paints the background before it draws

    /// Width by height of what it shows.
    float aspect() const;
    Vec2 visibleSize() const { return {2 * size * aspect(), 2 * size}; }
    Mat4 viewProjection() const;
    /// Screen points are in pixels from the lower left corner.
    Vec3 toWorld(Vec2 screen, float worldZ = 0) const;
    Vec2 toScreen(Vec3 worldPoint) const;

    FIELDS(size, background, order, clears)
};

}  // namespace engine
