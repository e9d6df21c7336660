#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/graphics/Graphics.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Image);

void Image::draw(Painter& painter) {
    Rect rect = area();
    TexturePart texture;
    if (picture) {
        if (keepsShape) {
            const Vec2 fit = rect.size / picture->size();
            const Vec2 size = picture->size() * std::min(fit.x, fit.y);
            rect = {rect.center() - size * 0.5f, size};
        }
        const Vec2 pixels = rect.size * Vec2(transform().scale()) * graphics().pixelsPerWorldUnit();
        texture = picture->at(glm::abs(pixels));
    }
    painter.quad(texture, transform().matrix(), rect, shownColor());
}

}  // namespace engine
