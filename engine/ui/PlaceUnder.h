#pragma once

#include <compare>
#include <optional>
#include <ranges>

#include "engine/scene/SceneObject.h"

namespace engine {

/// How a point of the world lies to the box of an object, or to its collider: in the object's own units, 0
/// within it. The least is the nearest.
struct Nearness {
    float beside = 0, fromMiddle = 0;
    auto operator<=>(const Nearness&) const = default;
};
Nearness nearnessOf(const SceneObject& place, Vec3 point);

/// For which of several places a thing counts whose middle lies at that point of the world: the one on which
/// it lies, of two the one whose middle is nearer; else the nearest one within reach. `objectOf` gives the
/// place of each, or none.
template <std::ranges::input_range Places, class ObjectOf>
std::optional<std::ranges::range_value_t<Places>> placeUnder(Vec3 point, Places&& places, ObjectOf objectOf,
                                                             float reach = 0) {
    std::optional<std::ranges::range_value_t<Places>> found;
    Nearness nearest{reach, std::numeric_limits<float>::max()};
    for (const auto& each : places) {
        const SceneObject* object = objectOf(each);
        if (!object) continue;
        const Nearness nearness = nearnessOf(*object, point);
        if (nearness > nearest) continue;
        nearest = nearness;
        found = each;
    }
    return found;
}

}  // namespace engine
