#pragma once

#include "engine/graphics/Drawable.h"

namespace engine {

class Box;

/// Something to be seen in a box on a canvas.
class Graphic : public Drawable {
public:
    /// Whether a touch stops here. What only decorates lets it through.
    bool takesHits = true;

    Box& box() const;
    Rect area() const;
    Bounds localBounds() const override;

    MORE_FIELDS(Drawable, takesHits)
};

}  // namespace engine
