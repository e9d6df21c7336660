#pragma once

#include "engine/ui/Layout.h"

namespace engine {

/// Makes its box as large as what it holds: a layout group's children, a text or a picture.
class FitContent : public Layout {
public:
    bool fitsWidth = true, fitsHeight = true;
    Vec2 leastSize{0};

    bool fit(Box& own) override;

    FIELDS(fitsWidth, fitsHeight, leastSize)
};

}  // namespace engine
