#include "engine/ui/Box.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace engine {

REGISTER(Box);

std::array<Vec3, 4> Box::worldCorners() const {
    const Vec2 low = area_.min, high = area_.max();
    return {transform().toWorld(Vec3(low, 0)), transform().toWorld({low.x, high.y, 0}),
            transform().toWorld(Vec3(high, 0)), transform().toWorld({high.x, low.y, 0})};
}

Bounds Box::worldBounds() const {
    const auto corners = worldCorners();
    Bounds bounds{corners[0], Vec3(0)};
    for (const Vec3& corner : corners) bounds.enclose(corner);
    return bounds;
}

void Box::setSize(Vec2 newSize) {
    size = newSize;
    area_ = {-pivot * newSize, newSize};
}

void Box::place(const Rect& parentArea) {
    const Vec3 local = transform().localPosition();
    if (isPlaced_) position += Vec2(local) - placedAt_;

    const Vec2 low = parentArea.min + parentArea.size * anchorMin;
    const Vec2 high = parentArea.min + parentArea.size * anchorMax;
    const Vec2 full = glm::max(high - low + size, Vec2(0));
    area_ = {-pivot * full, full};
    placedAt_ = glm::mix(low, high, pivot) + position;
    isPlaced_ = true;
    if (Vec2(local) != placedAt_) transform().setLocalPosition(Vec3(placedAt_, local.z));
}

void Box::layOut() {
    for (auto& child : object().children()) {
        Box* box = child->get<Box>();
        if (!box && child->get<Graphic>()) box = &child->add<Box>();
        if (!box) continue;
        box->place(area_);
        box->layOut();
    }
}

}  // namespace engine
