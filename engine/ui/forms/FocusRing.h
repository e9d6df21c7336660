#pragma once

#include "engine/graphics/shapes/RoundedBox.h"

namespace engine {

/// An outline around the control on its object or above it, seen while that has the keyboard and the
/// person gets about by it.
class FocusRing : public RoundedBox {
public:
    void onLateFrame() override;
    void draw(Painter& painter) override;

private:
    bool isSeen_ = false;
};

}  // namespace engine
