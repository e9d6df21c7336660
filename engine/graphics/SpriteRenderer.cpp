#include "engine/graphics/SpriteRenderer.h"

#include "engine/graphics/Graphics.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(SpriteRenderer);

Rect SpriteRenderer::area() const {
    const Vec2 size = picture ? picture->size() / pixelsPerUnit : Vec2(0);
    return {-pivot * size, size};
}

void SpriteRenderer::draw(Painter& painter) {
    if (!picture) return;
    const Vec2 pixels = area().size * Vec2(transform().scale()) * graphics().pixelsPerWorldUnit();
    painter.quad(picture->at(glm::abs(pixels)), transform().matrix(), area(), color);
}

Bounds SpriteRenderer::localBounds() const {
    const Rect rect = area();
    return Bounds::between(Vec3(rect.min, 0), Vec3(rect.max(), 0));
}

}  // namespace engine
