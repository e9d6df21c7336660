#pragma once

#include "engine/graphics/Drawable.h"

namespace engine {

class Box;

/// Something to be seen in a box on a canvas.
class Graphic : public Drawable {
public:
    /// Whether a touch stops here. What only decorates lets it through.
    bool takesHits = true;
    /// Multiplies `color`. Controls show their state with it, cross-fades come and go by it.
    Color tint;

    Box& box() const;
    Rect area() const;
    /// What it would like its box to be; 0: it has no wish. A text may be given a width to wrap at.
    virtual Vec2 preferredSize(float /*width*/ = 0) const { return Vec2(0); }
    /// What `draw` has to use: with the tint, and the alpha of the canvas groups above.
    Color shownColor() const;
    Bounds localBounds() const override;

    MORE_FIELDS(Drawable, takesHits)
};

}  // namespace engine
