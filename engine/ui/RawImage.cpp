/*
 * Draws a camera's picture, or its own without a camera, across the box.
 */
#include "engine/ui/RawImage.h"

#include "engine/graphics/Painter.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(RawImage);

void RawImage::draw(Painter& painter) {
    const auto shown = camera ? camera->picture() : picture;
    // A camera that has no picture shows nothing; the own picture doesn't step in.
    if (shown) painter.picture(shown, transform().matrix(), area(), {.color = shownColor()});
}

}  // namespace engine
