/*
 * Keeps enabled colliders in the shared list and answers where they lie, with area() as the one
 * source for both the point test and the world bounds.
 */
#include "engine/input/Collider.h"

#include "engine/graphics/Drawable.h"
#include "engine/input/Colliders.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER(BoxCollider);

void BoxCollider::onEnable() { colliders().all_.push_back(this); }
void BoxCollider::onDisable() { std::erase(colliders().all_, this); }

bool BoxCollider::containsWorld(Vec2 worldPoint) const {
    // The point takes on the object's own z.
    return area().contains(Vec2(transform().toLocal(Vec3(worldPoint, transform().position().z))));
}

Bounds BoxCollider::worldBounds() const { return transform().toWorld(Bounds::of(area())); }

Rect BoxCollider::area() const {
    // Without a size, `center` shifts the picture's rectangle instead of naming its middle.
    if (size != Vec2(0)) return {center - size * 0.5f, size};
    const auto* drawable = get<Drawable>();
    const Bounds picture = drawable ? drawable->localBounds() : Bounds();
    return {Vec2(picture.min()) + center, Vec2(picture.size())};
}

void BoxCollider::cover(const Bounds& worldBox) {
    center = Vec2(transform().toLocal(worldBox.center));
    // A mirrored object has a negative scale, but a size must not be negative.
    size = glm::abs(Vec2(worldBox.size()) / Vec2(transform().scale()));
}

}  // namespace engine
