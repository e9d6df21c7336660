/*
 * Lets a finger move an object, either as a slider that glides on when released or as an item that
 * is dropped onto a musician. Each frame `onFrame` looks for a finger that takes hold, then calls
 * `hold` while it is down, `drop` and `letGo` when it ends, or `glide` when nothing is held.
 * `mouseIsOverObject` means held, and `userStartedDraggingObject` means that an item has also been
 * lifted. An item lying directly in a slider switches that slider off while it is lifted.
 */
#include "courses/customize/DragObjectScript.h"

#include <cmath>

#include "app/GameManagerScript.h"
#include "courses/musicians/CharacterScript.h"
#include "courses/musicians/ItemScript.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Collider.h"
#include "engine/scene/World.h"
#include "engine/ui/PlaceUnder.h"

namespace Kelvaro {

using namespace engine;

REGISTER(DragObjectScript);

namespace {

// In world units, as are the distances compared with it, such as `liftingWay`.
Vec2 pointOf(const Pointer& finger) { return graphics().mainCamera()->toWorld(finger.position); }

}  // namespace

void DragObjectScript::onStart() {
    using enum SharedUtil::LevelTypeEnum;
    if (!objectToMove) objectToMove = &object();
    // The kind of level stays set after a game has ended, and must not lame the customise screen then.
    if (fullWidthSlider) return;
    const auto game = GameManagerScript::instance;
    if (game && (game->selectedSkillGametype == typePianoLS || game->selectedSkillGametype == typePiano))
        setEnabled(false);
}

void DragObjectScript::onFrame() {
    for (const Pointer& finger : input().pointers()) {
        // Until an item is lifted, another finger may take over the hold. Both points then start
        // anew at that finger, so the object doesn't jump.
        if (!finger.wentDown || !canBeTakenBy(finger)) continue;
        mouseIsOverObject = true;
        heldBy_ = finger.id;
        grabbedAt_ = lastMousePosition_ = pointOf(finger);
    }
    if (!mouseIsOverObject) return glide();
    const auto& fingers = input().pointers();
    const auto holder = std::ranges::find(fingers, heldBy_, &Pointer::id);
    if (holder != fingers.end() && holder->isDown) return hold(pointOf(*holder));
    // `drop` must run before `letGo`, which puts the object back and clears the flag. A finger
    // that was cancelled or is no longer listed drops nothing, but the item still returns.
    if (userStartedDraggingObject && holder != fingers.end() && !holder->wasCancelled) drop();
    letGo();
}

// Without a collider the object's scale decides: a scale of 1.5 reaches 1.5 / 0.75 = 2 units to
// either side of its centre. A `fullWidthSlider` then looks at the height alone.
bool DragObjectScript::checkIfPositionIsInsideObject(Vec2 point) const {
    if (const auto* collider = get<BoxCollider>()) return collider->containsWorld(point);
    const Vec2 distance = glm::abs(point - Vec2(transform().position())),
               reach = Vec2(transform().scale()) / 0.75f;
    return distance.y < reach.y && (fullWidthSlider || distance.x < reach.x);
}

bool DragObjectScript::canBeTakenBy(const Pointer& finger) const {
    if (userStartedDraggingObject) return false;
    // Without `onlyDragOnMouseOver` a finger anywhere will do, and neither the lock nor
    // overlapping items are looked at.
    if (!onlyDragOnMouseOver) return true;
    if (const auto* item = get<ItemScript>(); item && item->itemIsLocked) return false;
    if (!checkIfPositionIsInsideObject(pointOf(finger))) return false;
    // Of two items that overlap only one comes along, and only one is on its way at a time.
    const auto isInTheWay = [&](const auto* other) {
        return other != this && other->dropItemOntoCharacter && other->mouseIsOverObject &&
               (other->heldBy_ == finger.id || other->userStartedDraggingObject);
    };
    return !dropItemOntoCharacter || std::ranges::none_of(world().findAll<DragObjectScript>(), isInTheWay);
}

void DragObjectScript::hold(Vec2 point) {
    constexpr float liftingWay = 0.05f;  // up or down; sideways belongs to the slider that it lies in
    const Vec2 axes(horizontalDragDisabled ? 0
                    : invertHorizontalDrag ? -1
                                           : 1,
                    verticalDragDisabled ? 0
                    : invertVerticalDrag ? -1
                                         : 1);
    // An item stays put until the finger has gone 0.05 up or down from where it took hold. Taken
    // at y 1.00, it is lifted at 1.06 and moved by the whole 0.06 in the same frame, as the last y
    // was left alone. With `verticalDragDisabled` the way counts as 0 and it is never lifted.
    if (dropItemOntoCharacter && !userStartedDraggingObject) {
        if (std::abs(axes.y * (point.y - grabbedAt_.y)) >= liftingWay)
            lift();
        else if (object().parent() && object().parent()->get<DragObjectScript>())
            lastMousePosition_.x = point.x;
        if (!userStartedDraggingObject) return;
    }
    const Vec2 way = axes * (point - std::exchange(lastMousePosition_, point));
    // Replaced at each step, so only the last one decides how far it glides; a finger that rests
    // before letting go leaves 0.
    if (fullWidthSlider) currentForce = forceMultiplier * way.x;
    moveBy(way);
}

void DragObjectScript::lift() {
    userStartedDraggingObject = true;
    // Kept before the first move, for `letGo` to go back to.
    dragStartLocalPosition_ = objectToMove->transform.localPosition();
    setSliderEnabled(false);
    onLifted();
}

/// Where its picture lies, at whichever edge the finger has it.
void DragObjectScript::drop() {
    constexpr float reach = 0.5f;  // world units
    auto musicians = world().findAll<CharacterScript>();
    std::erase_if(musicians, [](const auto* musician) {
        return musician->object().tag != "Character" || !musician->template get<BoxCollider>();
    });
    // Looks from the place of the moved object, not of the finger. A musician with
    // `monsterOverride` takes nothing.
    const auto musician = placeUnder(
        objectToMove->transform.position(), musicians, [](auto* each) { return &each->object(); }, reach);
    if (musician && !(*musician)->monsterOverride) (*musician)->changeCharacterObject(object());
}

void DragObjectScript::letGo() {
    mouseIsOverObject = false;
    // A hold that never became a lift ends here, with no place to restore and no `onDropped`.
    if (!std::exchange(userStartedDraggingObject, false)) return;
    objectToMove->transform.setLocalPosition(dragStartLocalPosition_);
    setSliderEnabled(true);
    onDropped();
}

// Moves first, then slows down by a fixed amount: a force of 0.5 with a diminisher of 0.2 moves it
// by 0.5, 0.3 and 0.1, then rests. What is smaller than the diminisher becomes 0, so it can't
// swing back.
void DragObjectScript::glide() {
    moveBy({currentForce, 0});
    currentForce = std::abs(currentForce) < forceDiminisher
                       ? 0
                       : currentForce - std::copysign(forceDiminisher, currentForce);
}

void DragObjectScript::moveBy(Vec2 way) {
    const Vec3 now = objectToMove->transform.position();
    Vec2 place = Vec2(now) + way;
    // `glide` comes through here with a way of 0 too, so a constrained object that rests outside
    // its limits is brought back inside.
    if (useConstrains) place = glm::clamp(place, Vec2(minX, minY), Vec2(maxX, maxY));
    if (place != Vec2(now)) objectToMove->transform.setPosition({place, now.z});
}

// Only the direct parent is looked at; without a slider there, nothing happens. `lift` and `letGo`
// call it as a pair.
void DragObjectScript::setSliderEnabled(bool isEnabled) {
    if (auto* slider = object().parent() ? object().parent()->get<DragObjectScript>() : nullptr)
        slider->setEnabled(isEnabled);
}

}  // namespace Kelvaro
