#pragma once

#include <span>
#include <vector>

#include "notation/Types.h"

namespace Kelvaro::Notation {

/// Straight from key to key, and level before the first and after the last.
struct LinearCurve {
    struct Key {
        double time;
        float value;
    };

    std::vector<Key> keys;  // by time

    /// False, and nothing changes, where that time has a key already.
    bool add(double time, float value);
    /// 0 without keys.
    float evaluate(double time) const;
};

/// Which points of a line to keep so that it strays no further than `tolerance` (Ramer, Douglas and Peucker).
std::vector<int> simplifiedLine(std::span<const Vec2> points, float tolerance);

}  // namespace Kelvaro::Notation
