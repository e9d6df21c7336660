/*
 * Turns the local bounds of drawables into world space and joins them for one object, alone or
 * with everything active below it.
 */
#include "engine/graphics/Drawable.h"

#include "engine/scene/Transform.h"

namespace engine {

Bounds Drawable::worldBounds() const { return transform().toWorld(localBounds()); }

std::optional<Bounds> visibleBounds(const SceneObject& object, Reach reach) {
    // Stays empty until the first enabled drawable gives its box, so an object that shows nothing
    // yields none, and no made-up starting box widens the result.
    std::optional<Bounds> bounds;
    object.walk([&](SceneObject& part) {
        if (!part.isActiveInTree()) return false;
        for (auto& component : part.components()) {
            const auto* drawable = dynamic_cast<const Drawable*>(component.get());
            if (!drawable || !drawable->isActiveAndEnabled()) continue;
            if (bounds)
                bounds->enclose(drawable->worldBounds());
            else
                bounds = drawable->worldBounds();
        }
        return reach == Reach::WithChildren;
    });
    return bounds;
}

}  // namespace engine
