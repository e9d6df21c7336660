/*
 * Gives a box a fixed ratio of width to height before it is placed. Without a positive ratio, from
 * aspect or the graphic, the box stays as it is.
 */
#include "engine/ui/KeepAspect.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"
#include "engine/ui/Graphic.h"

namespace engine {

REGISTER(KeepAspect);

void KeepAspect::shape(Box& own, const Rect& parentArea) {
    float ratio = aspect;
    if (const auto* graphic = get<Graphic>(); ratio <= 0 && graphic) {
        const Vec2 natural = graphic->preferredSize();
        ratio = natural.y > 0 ? natural.x / natural.y : 0;
    }
    if (ratio <= 0) return;
    // A box's size counts on top of what its anchors stretch. In a parent 400 wide with anchors 0
    // and 1, a full width of 300 is stored as -100.
    const Vec2 room = parentArea.size, stretched = room * (own.anchorMax - own.anchorMin);
    Vec2 full = own.size + stretched;
    switch (by) {
        case By::Width:
            full.y = full.x / ratio;
            break;
        case By::Height:
            full.x = full.y * ratio;
            break;
        case By::Inside:
            // In a room of 400 by 300, ratio 2 gives 400 by 200 here, and 600 by 300 for Cover.
            full.y = std::min(room.y, room.x / ratio), full.x = full.y * ratio;
            break;
        case By::Cover:
            full.y = std::max(room.y, room.x / ratio), full.x = full.y * ratio;
            break;
    }
    own.size = full - stretched;
}

}  // namespace engine
