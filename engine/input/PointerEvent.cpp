/*
 * Follows the camera's z axis from a screen point to the plane of a flat object; without a camera,
 * the screen position stands in.
 */
#include "engine/input/PointerEvent.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"

namespace engine {

Vec3 PointerEvent::pointOn(const Transform& plane) const {
    return camera ? pointOnPlane(*camera, position, plane) : Vec3(position, 0);
}

Vec3 pointOnPlane(const Camera& camera, Vec2 screen, const Transform& plane) {
    const Vec3 from = camera.toWorld(screen);
    const Vec3 along = camera.transform().rotation() * Vec3(0, 0, 1);
    const Vec3 normal = plane.rotation() * Vec3(0, 0, 1);
    const float slope = glm::dot(along, normal);
    if (std::abs(slope) < 1e-6f) return from;  // seen from its edge
    // From 6 off the plane at slope 0.5, the way along the view is 6 / 0.5 = 12.
    return from + along * (glm::dot(plane.position() - from, normal) / slope);
}

}  // namespace engine
