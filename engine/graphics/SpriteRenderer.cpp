/*
 * Draws a picture as a rectangle in the object's space, in one of three ways. The same rectangle
 * gives the bounds, so the two agree.
 */
#include "engine/graphics/SpriteRenderer.h"

#include "engine/scene/Transform.h"

namespace engine {

REGISTER(SpriteRenderer);

Rect SpriteRenderer::area() const {
    if (!picture) return {};
    // Drawn simply, 200 by 100 at 100 to the unit covers 2 by 1.
    const Vec2 whole = drawMode == DrawMode::Simple ? picture->size() / pixelsPerUnit : size;
    return {-pivot * whole, whole};
}

void SpriteRenderer::draw(Painter& painter) {
    if (!picture) return;
    // May run twice, the second time for the emission, so both passes get the flips.
    drawWithLight([&](PictureLook look) {
        look.flipX = flipX;
        look.flipY = flipY;
        const Mat4& place = transform().matrix();
        switch (drawMode) {
            case DrawMode::Simple:
                return painter.picture(picture, place, area(), look);
            case DrawMode::Sliced:
                return painter.sliced(picture, place, area(), 1 / pixelsPerUnit, look);
            case DrawMode::Tiled:
                return painter.tiled(picture, place, area(), picture->size() / pixelsPerUnit, look);
        }
    });
}

Bounds SpriteRenderer::localBounds() const { return Bounds::of(area()); }

}  // namespace engine
