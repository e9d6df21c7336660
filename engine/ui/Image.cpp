#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/graphics/Painter.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Image);

void Image::draw(Painter& painter) {
    Rect rect = area();
    if (picture && keepsShape) {
        const Vec2 fit = rect.size / picture->size();
        const Vec2 size = picture->size() * std::min(fit.x, fit.y);
        rect = {rect.center() - size * 0.5f, size};
    }
    painter.picture(picture, transform().matrix(), rect, {.color = shownColor()});
}

}  // namespace engine
