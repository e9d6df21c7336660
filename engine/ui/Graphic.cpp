/*
 * Takes a graphic's area, bounds and fading from the box of its object.
 */
#include "engine/ui/Graphic.h"

#include "engine/ui/Box.h"

namespace engine {

// Adds the box if it is missing, so even asking for the area can change the object.
Box& Graphic::box() const { return object().getOrAdd<Box>(); }
Rect Graphic::area() const { return box().area(); }

Color Graphic::shownColor() const {
    const Color shown = color * tint;
    return shown.withAlpha(shown.a * box().alpha());
}

Bounds Graphic::localBounds() const { return Bounds::of(area()); }

}  // namespace engine
