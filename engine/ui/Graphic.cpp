#include "engine/ui/Graphic.h"

#include "engine/ui/Box.h"

namespace engine {

Box& Graphic::box() const { return object().getOrAdd<Box>(); }
Rect Graphic::area() const { return box().area(); }

Color Graphic::shownColor() const {
    const Color shown = color * tint;
    return shown.withAlpha(shown.a * box().alpha());
}

Bounds Graphic::localBounds() const {
    const Rect rect = area();
    return Bounds::between(Vec3(rect.min, 0), Vec3(rect.max(), 0));
}

}  // namespace engine
