#pragma once

#include <array>
#include <vector>

#include "engine/core/Describe.h"

namespace engine {

struct GradientStop {
    float place = 0;  // from 0 to 1
    Color color;
    FIELDS(place, color)
};

/// Colours that run into each other; see `Picture::fromGradient`.
struct Gradient {
    enum class Kind {
        Linear,
        Corners,  // between the colours of four corners
        Radial,   // from the middle outwards
    };

    Kind kind = Kind::Linear;
    std::vector<GradientStop> stops;  // by place; for linear and radial ones
    float angle = 0;                  // of a linear one, in degrees: 0 to the right, 90 up
    std::array<Color, 4> corners;     // lower left, upper left, upper right, lower right

    /// From (0, 0) at the lower left to (1, 1).
    Color at(Vec2 point) const;

    FIELDS(kind, stops, angle, corners)
};

}  // namespace engine
