#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

/// Dots that run in a circle for as long as something takes.
class Spinner : public Graphic {
public:
    float period = 1;  // seconds for one round

    void draw(Painter& painter) override;

    MORE_FIELDS(Graphic, period)
};

}  // namespace engine
