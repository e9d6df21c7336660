#include "engine/ui/Graphic.h"

#include "engine/ui/Box.h"

namespace engine {

Box& Graphic::box() const { return object().getOrAdd<Box>(); }
Rect Graphic::area() const { return box().area(); }

Bounds Graphic::localBounds() const {
    const Rect rect = area();
    return Bounds::between(Vec3(rect.min, 0), Vec3(rect.max(), 0));
}

}  // namespace engine
