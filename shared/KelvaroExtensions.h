#pragma once

#include <optional>

#include "engine/core/Geometry.h"

namespace Kelvaro {

/// For gathering the box around many things.
struct KelvaroExtensions {
    static bool IsSizeZero(const engine::Bounds& box) { return box.extents == engine::Vec3(0); }

    /// A box without size counts as none.
    static void EncapsulateBounds(engine::Bounds& box, const engine::Bounds& other) {
        if (IsSizeZero(box))
            box = other;
        else if (!IsSizeZero(other))
            box.enclose(other);
    }
    static void EncapsulateBounds(std::optional<engine::Bounds>& box,
                                  const std::optional<engine::Bounds>& other) {
        if (!box)
            box = other;
        else if (other)
            box->enclose(*other);
    }
};

}  // namespace Kelvaro
