/*
 * Draws a line as a rectangle without a picture, turned about its first point.
 */
#include "shared/Drawing.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/Painter.h"

namespace Kelvaro::Util {

using engine::Vec2;
using engine::Vec3;

void Drawing::DrawLine(engine::Painter& painter, const engine::Mat4& place, Vec2 pointA, Vec2 pointB,
                       const engine::Color& color, float width) {
    const Vec2 way = pointB - pointA;
    const auto alongLine =
        glm::rotate(glm::translate(place, Vec3(pointA, 0)), std::atan2(way.y, way.x), {0, 0, 1});
    // From (0, 0) to (3, 4) with width 2, it is 5 long and reaches 1 to each side.
    painter.picture(nullptr, alongLine, {{0, -width / 2}, {glm::length(way), width}}, {.color = color});
}

}  // namespace Kelvaro::Util
