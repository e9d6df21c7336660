/*
 * Collects the enabled colliders under a point, those enabled last first, and sorts them by depth;
 * the stable sort keeps that order among equals.
 */
#include "engine/input/Colliders.h"

#include <algorithm>

#include "engine/graphics/Drawable.h"
#include "engine/scene/SceneObject.h"

namespace engine {

std::vector<BoxCollider*> Colliders::at(Vec2 worldPoint) const {
    std::vector<BoxCollider*> found;
    for (auto collider = all_.rbegin(); collider != all_.rend(); ++collider)
        if ((*collider)->containsWorld(worldPoint)) found.push_back(*collider);
    // As the pictures lie over each other.
    auto depth = [](const BoxCollider* collider) {
        const auto* drawable = collider->get<Drawable>();
        // The smaller pair is nearer: sorting order 5 becomes -5 and comes before 2, which becomes
        // -2; z decides between equals.
        return std::pair(drawable ? -drawable->sortingOrder : 0, collider->transform().position().z);
    };
    std::stable_sort(found.begin(), found.end(),
                     [&](BoxCollider* a, BoxCollider* b) { return depth(a) < depth(b); });
    return found;
}

}  // namespace engine
