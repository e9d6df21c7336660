#pragma once

#include "engine/ui/Layout.h"

namespace engine {

/// Gives its box the part of the screen that no notch or round corner covers. It stands directly
/// below a canvas; backgrounds stand beside it.
class SafeArea : public Layout {
public:
    void shape(Box& own, const Rect& parentArea) override;
};

}  // namespace engine
