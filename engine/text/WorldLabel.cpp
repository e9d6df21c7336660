#include "engine/text/WorldLabel.h"

#include "engine/scene/Transform.h"

namespace engine {

REGISTER(WorldLabel);

WorldLabel::WorldLabel() {
    fontSize = 0.4f;
    smallestSize = 0.18f;
    largestSize = 0.72f;
}

void WorldLabel::draw(Painter& painter) { drawText(painter, transform().matrix(), color); }

Bounds WorldLabel::localBounds() const {
    // What is laid out is a memory of what the fields say, so it may be brought up to date here.
    return Bounds::of(const_cast<WorldLabel*>(this)->layout().bounds());
}

}  // namespace engine
