#pragma once

#include <vector>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

/// Colours that run into one another.
class Gradient : public engine::ContentAsset {
public:
    enum class Kind {
        Linear,      // from left to right, at even distances
        FourCorner,  // lower left, upper left, upper right, lower right
        Radial,      // from the middle to the edges
    };
    Kind kind = Kind::Linear;
    std::vector<engine::Color> colors;

    /// Across and up, from 0 to 1.
    engine::Color at(engine::Vec2 point) const;

    FIELDS(kind, colors)

private:
    engine::Color along(float share) const;
};

}  // namespace Kelvaro
