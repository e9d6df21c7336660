#pragma once

#include <optional>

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
    /// While its scene is still on its way in: asks for the pictures that it will show, so that they
    /// are drawn in the background. Nothing has been created yet. Mostly the same as `draw`.
    virtual void rehearse(Painter& /*painter*/) {}
    /// In the object's own space.
    virtual Bounds localBounds() const = 0;
    /// The axis-aligned box around it in the world.
    virtual Bounds worldBounds() const;

    FIELDS(color, sortingOrder)
};

enum class Reach { ObjectAlone, WithChildren };

/// The box in the world around what is to be seen of an object; none where there is nothing.
std::optional<Bounds> visibleBounds(const SceneObject& object, Reach reach = Reach::WithChildren);

}  // namespace engine
