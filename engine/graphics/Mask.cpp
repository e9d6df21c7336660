/*
 * Works out one area in the object's own space, and clips drawing or tests points against it.
 */
#include "engine/graphics/Mask.h"

#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(Mask);

// With both on one object, the box wins over the sprite.
Rect Mask::area() const {
    if (const Box* box = get<Box>()) return box->area();
    if (const auto* sprite = get<SpriteRenderer>()) return sprite->area();
    return ownArea;
}

bool Mask::shows(Vec3 worldPoint) const { return area().contains(Vec2(transform().toLocal(worldPoint))); }

Clip Mask::clip(Painter& painter, const Clip* outer) const {
    return painter.clipTo(transform().matrix(), area(), cornerRadius, shape, outer);
}

}  // namespace engine
