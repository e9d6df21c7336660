#include "engine/graphics/Drawable.h"

#include "engine/scene/Transform.h"

namespace engine {

Bounds Drawable::worldBounds() const {
    const Bounds local = localBounds();
    const Vec3 low = local.min(), high = local.max();
    Bounds world{transform().toWorld(low), Vec3(0)};
    for (int corner = 1; corner < 8; ++corner)
        world.enclose(transform().toWorld(
            {corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z}));
    return world;
}

std::optional<Bounds> visibleBounds(const SceneObject& object, Reach reach) {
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
