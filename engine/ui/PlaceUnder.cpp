/*
 * Measures a point against an object's collider, or else its box, for placeUnder to compare; the
 * object needs one of the two.
 */
#include "engine/ui/PlaceUnder.h"

#include "engine/input/Collider.h"
#include "engine/ui/Box.h"

namespace engine {

Nearness nearnessOf(const SceneObject& place, Vec3 point) {
    const auto* collider = place.get<BoxCollider>();
    const Rect area = collider ? collider->area() : place.get<Box>()->area();
    const Vec2 local(place.transform.toLocal(point));
    // Clamping leaves a point inside the area where it is, which makes its distance 0.
    return {glm::distance(local, glm::clamp(local, area.min, area.max())),
            glm::distance(local, area.center())};
}

}  // namespace engine
