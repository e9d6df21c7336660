/*
 * Gives a gradient's colour at a point of the unit square. Linear and radial ones turn the point
 * into a place along the stops; the other kind blends four corners.
 */
#include "engine/graphics/pictures/Gradient.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

Color along(const std::vector<GradientStop>& stops, float place) {
    if (stops.empty()) return {};
    auto next = std::find_if(stops.begin(), stops.end(), [&](auto& stop) { return stop.place > place; });
    if (next == stops.begin()) return next->color;
    const GradientStop& before = *(next - 1);
    if (next == stops.end()) return before.color;
    // `before.place` is at most `place` and the next one is above it, so the divisor is never
    // zero, even where stops share a place.
    return mix(before.color, next->color, (place - before.place) / (next->place - before.place));
}

}  // namespace

Color Gradient::at(Vec2 point) const {
    const Vec2 fromMiddle = point - 0.5f;
    switch (kind) {
        case Kind::Linear: {
            // So long that the first and the last colour lie in the corners.
            const Vec2 way{std::cos(glm::radians(angle)), std::sin(glm::radians(angle))};
            return along(stops, 0.5f + glm::dot(fromMiddle, way) / (std::abs(way.x) + std::abs(way.y)));
        }
        case Kind::Radial:
            // Reaches 1 at the middle of each side; the corners beyond keep the last colour.
            return along(stops, 2 * glm::length(fromMiddle));
        case Kind::Corners:
            return mix(mix(corners[0], corners[3], point.x), mix(corners[1], corners[2], point.x), point.y);
    }
    return {};
}

}  // namespace engine
