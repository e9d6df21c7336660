#pragma once

#include "engine/ui/Graphic.h"
#include "notation/Types.h"

namespace Kelvaro::Notation {

/// Keeps what its object draws in one colour, as a ground for a notation.
class NotationSimpleCanvas final : public engine::Component {
public:
    Color backgroundColor{1, 1, 1, 1};

    void onStart() override { onFrame(); }
    void onFrame() override;

    FIELDS(backgroundColor)
};

/// Fills the upper half of its box, which shows where that is and which way up.
class NotationCanvasDebug final : public engine::Graphic {
public:
    void draw(engine::Painter& painter) override;
};

/// While it is dragged, a copy of its picture follows the pointer.
class NodeDrag final : public engine::Component {
public:
    bool dragOnSurfaces = true;  // on the plane of what is under the pointer; else on the canvas's

    void onBeginDrag(engine::PointerEvent& event) override;
    void onDrag(engine::PointerEvent& event) override;
    void onEndDrag(engine::PointerEvent& event) override;

    FIELDS(dragOnSurfaces)

private:
    Ref<SceneObject> icon_, plane_;
};

}  // namespace Kelvaro::Notation
