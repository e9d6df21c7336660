#pragma once

#include "engine/core/Event.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Lets a finger move something in the world: a slider that glides on when it is flicked, or an item that is
/// lifted, dropped on a musician, and returns to its place. The latest finger on it has it, so a thumb that
/// only holds the tablet keeps nothing from the other hand.
///
///     "DragObjectScript": { "onlyDragOnMouseOver": true, "dropItemOntoCharacter": true }
class DragObjectScript : public engine::Component {
public:
    bool fullWidthSlider = false;  // reaches across the whole screen, and glides
    bool onlyDragOnMouseOver = false;
    bool dropItemOntoCharacter = false;
    engine::Ref<engine::SceneObject> objectToMove;  // none: its own
    bool invertHorizontalDrag = false, invertVerticalDrag = false;
    bool horizontalDragDisabled = false, verticalDragDisabled = false;
    bool useConstrains = false;
    float minX = 0, maxX = 100, minY = 0, maxY = 100;
    float forceMultiplier = 1;
    float forceDiminisher = 0.01f;  // what the glide loses in a frame

    bool mouseIsOverObject = false;          // the finger has hold of it
    bool userStartedDraggingObject = false;  // the item is lifted
    float currentForce = 0;                  // the glide, in world units a frame

    engine::Event<> onLifted, onDropped;

    /// Within its collider; without one, within 4/3 of its scale from its middle.
    bool checkIfPositionIsInsideObject(engine::Vec2 point) const;

    void onEnable() override { currentForce = 0; }
    void onStart() override;
    void onFrame() override;
    void onDisable() override { letGo(); }

    FIELDS(fullWidthSlider, onlyDragOnMouseOver, dropItemOntoCharacter, objectToMove, invertHorizontalDrag,
           invertVerticalDrag, horizontalDragDisabled, verticalDragDisabled, useConstrains, minX, maxX, minY,
           maxY, forceMultiplier, forceDiminisher, onLifted, onDropped)

private:
    bool canBeTakenBy(const engine::Pointer& finger) const;
    void hold(engine::Vec2 point);
    void lift();
    void drop();
    void letGo();
    void glide();
    void moveBy(engine::Vec2 way);
    void setSliderEnabled(bool isEnabled);

    int heldBy_ = 0;  // that pointer, while `mouseIsOverObject`
    engine::Vec2 grabbedAt_{0}, lastMousePosition_{0};
    engine::Vec3 dragStartLocalPosition_{0};
};

}  // namespace Kelvaro
