#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Service.h"
#include "engine/input/Collider.h"

namespace engine {

struct RayHit {
    Collider* collider;
    Vec2 point;      // where the ray enters it, in the world
    float distance;  // from its start
};

/// All colliders that are switched on.
class Colliders : public Service<Colliders> {
public:
    /// Those at a point of the world, nearest to the viewer first. No layer: any.
    std::vector<Collider*> at(Vec2 worldPoint, std::string_view layer = {}) const;
    Collider* topmostAt(Vec2 worldPoint, std::string_view layer = {}) const;
    /// Those that a ray of that length crosses, in its order; those that it starts in come first.
    std::vector<RayHit> along(Vec2 from, Vec2 direction, float length, std::string_view layer = {}) const;

private:
    friend class Collider;
    std::vector<Collider*> all_;
};

inline Colliders& colliders() { return Colliders::current(); }

}  // namespace engine
