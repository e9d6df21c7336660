/*
 * Draws a graphic's text through TextElement, at its transform's matrix.
 */
#include "engine/text/Label.h"

#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Label);

void Label::draw(Painter& painter) { drawText(painter, transform().matrix(), shownColor()); }

}  // namespace engine
