#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// From its anchors, so that it holds on a screen of any shape.
inline void MoveObject(const engine::Box& box, engine::Vec2 position, float seconds) {
    engine::tween(box).moveToAnchored(position, seconds);
}

}  // namespace Kelvaro
