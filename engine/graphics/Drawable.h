#pragma once

#include "engine/scene/Component.h"

namespace engine {

class Painter;

/// Something to be seen. Drawn in this order: lower `sortingOrder` first; the world before the
/// canvases of the same order; what is farther away (larger z) before what is nearer; else as in
/// the tree.
class Drawable : public Component {
public:
    Color color;
    int sortingOrder = 0;  // on a canvas the canvas's own counts

    virtual void draw(Painter& painter) = 0;
    /// In the object's own space.
    virtual Bounds localBounds() const = 0;
    /// The axis-aligned box around it in the world.
    Bounds worldBounds() const;

    FIELDS(color, sortingOrder)
};

}  // namespace engine
