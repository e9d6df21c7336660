#include "engine/input/Colliders.h"

#include <algorithm>

#include "engine/graphics/Drawable.h"
#include "engine/scene/SceneObject.h"

namespace engine {

std::vector<Collider*> Colliders::at(Vec2 worldPoint, std::string_view layer) const {
    std::vector<Collider*> found;
    for (auto collider = all_.rbegin(); collider != all_.rend(); ++collider)
        if ((layer.empty() || (*collider)->layer == layer) && (*collider)->containsWorld(worldPoint))
            found.push_back(*collider);
    // As the pictures lie over each other.
    auto depth = [](const Collider* collider) {
        const auto* drawable = collider->get<Drawable>();
        return std::pair(drawable ? -drawable->sortingOrder : 0, collider->transform().position().z);
    };
    std::stable_sort(found.begin(), found.end(),
                     [&](Collider* a, Collider* b) { return depth(a) < depth(b); });
    return found;
}

Collider* Colliders::topmostAt(Vec2 worldPoint, std::string_view layer) const {
    const auto found = at(worldPoint, layer);
    return found.empty() ? nullptr : found.front();
}

std::vector<RayHit> Colliders::along(Vec2 from, Vec2 direction, float length, std::string_view layer) const {
    const Vec2 to = direction == Vec2(0) ? from : from + glm::normalize(direction) * length;
    std::vector<RayHit> hits;
    for (Collider* collider : all_) {
        if (!layer.empty() && collider->layer != layer) continue;
        const Transform& place = collider->transform();
        const float depth = place.position().z;
        const auto share =
            collider->meets(Vec2(place.toLocal(Vec3(from, depth))), Vec2(place.toLocal(Vec3(to, depth))));
        if (share) hits.push_back({collider, glm::mix(from, to, *share), *share * glm::distance(from, to)});
    }
    std::stable_sort(hits.begin(), hits.end(),
                     [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
    return hits;
}

}  // namespace engine
