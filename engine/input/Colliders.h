#pragma once

#include <vector>

#include "engine/core/Service.h"
#include "engine/input/Collider.h"

namespace engine {

/// All colliders that are switched on.
class Colliders : public Service<Colliders> {
public:
    /// Those at a point of the world, nearest to the viewer first.
    std::vector<BoxCollider*> at(Vec2 worldPoint) const;

private:
    friend class BoxCollider;
    std::vector<BoxCollider*> all_;
};

inline Colliders& colliders() { return Colliders::current(); }

}  // namespace engine
