#include "challenges/steps/JDragObject.h"

#include "challenges/picture/JScene.h"
#include "engine/animation/Tweens.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "wordgames/behaviours/TweenDraggables.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JDragObject);

/// A tap on it says the name of a thing that is otherwise dragged.
class ListenToAudio : public Component {
public:
    Ref<JDragObject> jDragObject;

    void onClick(PointerEvent&) override { jDragObject->playAudioClip(); }

    FIELDS(jDragObject)
};
REGISTER(ListenToAudio);

void JDragObject::onStart() {
    jScene = world().find<JScene>();
    home_ = object().parent();
    initialPosition = Vec3(get<Box>()->position, 0);  // its shelf may not be laid out yet
    initialScale = transform().localScale();
    initialAngle = transform().localAngle();
}

Drop JDragObject::asDrop() const {
    return {jActionKind, jSecActionKind, originalSprite, Vec2(transform().position())};
}

bool JDragObject::mayAct() const {
    return jScene && draggable && jScene->acceptsInput() && !jScene->objectIsBeingDragged;
}

bool JDragObject::handIn() {
    if (jActionKind == JActions::WordBookItem)
        return jScene->wordbook->checkForCorrectWordbookChallengeStep(*this);
    return jScene->steps->checkForCorrectChallengeStep(*this);
}

void JDragObject::onPointerUp(PointerEvent& event) {
    if (dragging || event.isCancelled) return;
    if (auto* touch = get<TweenDraggables>()) touch->ClickTween();
    if (isNumberCard() && mayAct()) handIn();
}

void JDragObject::onBeginDrag(PointerEvent& event) {
    if (dragging || isNumberCard() || !mayAct()) return;
    dragging = true;
    onDrag(event);
    if (auto* touch = get<TweenDraggables>()) touch->PlaySound(touch->onBeginDragClip);
    jScene->userStartedDragging(*this);
}

void JDragObject::onDrag(PointerEvent& event) { finger_ = Vec2(event.pointOn(transform())); }

/// After the tweens: the shelf slides away from under it.
void JDragObject::onLateFrame() {
    if (dragging) SetObjectPosition(finger_);
}

void JDragObject::onEndDrag(PointerEvent& event) {
    if (!std::exchange(dragging, false)) return;
    onDrag(event);
    SetObjectPosition(finger_);
    const bool isRight = !event.isCancelled && jScene->acceptsInput() && handIn();
    if (!itemPlaced) returnToInitialPosition();
    if (isRight && hideAfterCorrectDrag) object().hide();
    jScene->userStoppedDragging();
}

void JDragObject::SetObjectPosition(Vec2 point) {
    const Vec3 now = transform().position();
    transform().setPosition({fixX ? now.x : point.x, fixY ? now.y : point.y, now.z});
}

void JDragObject::returnToInitialPosition() {
    tweens().stop(object());
    if (object().parent() != home_.get()) object().setParent(home_.get());
    transform().setLocalPosition(initialPosition);
    transform().setLocalScale(initialScale);
    transform().setLocalAngle(initialAngle);
}

void JDragObject::playAudioClip() {
    if (jScene && JUserManager::Instance->listenToInstructions) jScene->narrator->say(spokenName);
}

}  // namespace Kelvaro
