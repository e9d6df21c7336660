#pragma once

#include <optional>

#include "engine/core/Describe.h"

namespace engine {

/// A rectangle with round corners. Lengths are in the space that it stands in.
struct BoxLook {
    bool isFilled = true;
    float cornerRadius = 24;
    std::optional<Color> lowerColor;  // the colour fades to this one towards the bottom
    float borderWidth = 0;            // within the rectangle
    Color borderColor;
    Color shadowColor = {0, 0, 0, 0};  // clear: there is none
    Vec2 shadowOffset{0, -6};
    float shadowBlur = 12;  // how far it fades on each side of its edge

    FIELDS(isFilled, cornerRadius, lowerColor, borderWidth, borderColor, shadowColor, shadowOffset,
           shadowBlur)
};

}  // namespace engine
