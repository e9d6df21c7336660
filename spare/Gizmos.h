#pragma once

#include <vector>

#include "engine/graphics/Drawable.h"
#include "notation/Types.h"

namespace Kelvaro::Notation {

/// Dots, lines and frames that a developer lays over a scene. Places are in the world.
class Gizmos : public engine::Drawable {
public:
    struct Mark {
        Bounds place;
        Color color;
        bool isRound = false, isFilled = true;
    };
    using Marks = std::vector<Mark>;

    virtual Marks marks() const = 0;

    void draw(engine::Painter& painter) override;
    Bounds localBounds() const override { return {}; }
};

/// On the last child of a `NotationController`: its ticks, the path of its ball, and its hit window.
class NotationGizmos final : public Gizmos {
public:
    bool showsView = true, showsHitWindow = true;

    Marks marks() const override;

    MORE_FIELDS(Drawable, showsView, showsHitWindow)
};

/// How much room the object above takes.
class BoundsGizmos final : public Gizmos {
public:
    Marks marks() const override;
};

}  // namespace Kelvaro::Notation
