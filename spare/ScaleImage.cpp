/*
 * Sizes a sprite to a share of a canvas's height, and a box to twice the canvas.
 */
#include "spare/ScaleImage.h"

#include "engine/graphics/SpriteRenderer.h"

namespace Kelvaro {

REGISTER(ScaleImage);

void ScaleImage::fitImage() {
    const auto* sprite = get<engine::SpriteRenderer>();
    if (!sprite || !sprite->picture) return;
    const engine::Vec2 screen = canvas->area().size;
    BoundingBox->setSize(screen * 2.f);
    // A canvas 1000 high, a share of 0.8 and a sprite 500 high give 1.6.
    const float scale = screen.y * scaleDownBy / sprite->localBounds().size().y;
    transform().setLocalScale({scale, scale, 1});
}

}  // namespace Kelvaro
