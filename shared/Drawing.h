#pragma once

#include "engine/core/Geometry.h"

namespace engine {
class Painter;
}

namespace Kelvaro::Util {

/// Straight lines for a `Drawable` that draws itself anew each frame, such as a display of measures.
struct Drawing {
    /// `place` takes points and width to the world.
    static void DrawLine(engine::Painter& painter, const engine::Mat4& place, engine::Vec2 pointA,
                         engine::Vec2 pointB, const engine::Color& color = {}, float width = 1);
    /// From its lower left corner to the opposite one.
    static void DrawLine(engine::Painter& painter, const engine::Mat4& place, const engine::Rect& rect,
                         const engine::Color& color = {}, float width = 1) {
        DrawLine(painter, place, rect.min, rect.max(), color, width);
    }
};

}  // namespace Kelvaro::Util
