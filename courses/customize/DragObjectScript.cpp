#include "courses/customize/DragObjectScript.h"

#include <cmath>

#include "app/GameManagerScript.h"
#include "courses/musicians/CharacterScript.h"
#include "courses/musicians/ItemScript.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Colliders.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(DragObjectScript);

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
    const Pointer& finger = input().primary();
    const Vec2 point = graphics().mainCamera()->toWorld(finger.position);
    if (finger.wentDown && canBeTakenAt(point)) {
        mouseIsOverObject = true;
        grabbedAt_ = lastMousePosition_ = point;
    }
    if (!mouseIsOverObject) return glide();
    if (finger.isDown) return hold(point);
    if (userStartedDraggingObject && !finger.wasCancelled) dropAt(point);
    letGo();
}

bool DragObjectScript::checkIfPositionIsInsideObject(Vec2 point) const {
    if (const auto* collider = get<BoxCollider>()) return collider->containsWorld(point);
    const Vec2 distance = glm::abs(point - Vec2(transform().position())),
               reach = Vec2(transform().scale()) / 0.75f;
    return distance.y < reach.y && (fullWidthSlider || distance.x < reach.x);
}

bool DragObjectScript::canBeTakenAt(Vec2 point) const {
    if (!onlyDragOnMouseOver) return true;
    if (const auto* item = get<ItemScript>(); item && item->itemIsLocked) return false;
    if (!checkIfPositionIsInsideObject(point)) return false;
    // Of two items that overlap only one comes along.
    const auto isHeldItem = [](const auto* other) {
        return other->dropItemOntoCharacter && other->mouseIsOverObject;
    };
    return !dropItemOntoCharacter || std::ranges::none_of(world().findAll<DragObjectScript>(), isHeldItem);
}

void DragObjectScript::hold(Vec2 point) {
    constexpr float liftingWay = 0.05f;  // up or down; sideways belongs to the slider that it lies in
    const Vec2 axes(horizontalDragDisabled ? 0
                    : invertHorizontalDrag ? -1
                                           : 1,
                    verticalDragDisabled ? 0
                    : invertVerticalDrag ? -1
                                         : 1);
    if (dropItemOntoCharacter && !userStartedDraggingObject) {
        if (std::abs(axes.y * (point.y - grabbedAt_.y)) >= liftingWay)
            lift();
        else if (object().parent() && object().parent()->get<DragObjectScript>())
            lastMousePosition_.x = point.x;
        if (!userStartedDraggingObject) return;
    }
    const Vec2 way = axes * (point - std::exchange(lastMousePosition_, point));
    if (fullWidthSlider) currentForce = forceMultiplier * way.x;
    moveBy(way);
}

void DragObjectScript::lift() {
    userStartedDraggingObject = true;
    dragStartLocalPosition_ = objectToMove->transform.localPosition();
    setSliderEnabled(false);
    onLifted();
}

void DragObjectScript::dropAt(Vec2 point) {
    for (const BoxCollider* below : colliders().at(point)) {
        auto* musician = below->get<CharacterScript>();
        if (!musician || below->object().tag != "Character") continue;
        if (!musician->monsterOverride) musician->changeCharacterObject(object());
        return;
    }
}

void DragObjectScript::letGo() {
    mouseIsOverObject = false;
    if (!std::exchange(userStartedDraggingObject, false)) return;
    objectToMove->transform.setLocalPosition(dragStartLocalPosition_);
    setSliderEnabled(true);
    onDropped();
}

void DragObjectScript::glide() {
    moveBy({currentForce, 0});
    currentForce = std::abs(currentForce) < forceDiminisher
                       ? 0
                       : currentForce - std::copysign(forceDiminisher, currentForce);
}

void DragObjectScript::moveBy(Vec2 way) {
    const Vec3 now = objectToMove->transform.position();
    Vec2 place = Vec2(now) + way;
    if (useConstrains) place = glm::clamp(place, Vec2(minX, minY), Vec2(maxX, maxY));
    if (place != Vec2(now)) objectToMove->transform.setPosition({place, now.z});
}

void DragObjectScript::setSliderEnabled(bool isEnabled) {
    if (auto* slider = object().parent() ? object().parent()->get<DragObjectScript>() : nullptr)
        slider->setEnabled(isEnabled);
}

}  // namespace Kelvaro
