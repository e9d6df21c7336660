/*
 * Hands the painter its area, its own look and a tint whose alpha is multiplied by the box's.
 */
#include "engine/graphics/shapes/RoundedBox.h"

#include "engine/graphics/Painter.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(RoundedBox);

void RoundedBox::draw(Painter& painter) {
    painter.box(transform().matrix(), area(), color, *this, tint.withAlpha(tint.a * box().alpha()));
}

}  // namespace engine
