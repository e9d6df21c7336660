#pragma once

#include "engine/scene/Component.h"

namespace engine {

/// What a box tells the layout group around it. Without one it has the size that it has.
class LayoutItem final : public Component {
public:
    /// In place of the box's own width or height; 0: its own.
    Vec2 size{0};
    /// Its share of the room that a row or column has left over; 0: none.
    float grow = 0;
    /// Stands where it likes, as a backdrop does.
    bool isIgnored = false;

    FIELDS(size, grow, isIgnored)
};

}  // namespace engine
