/*
 * Passes a child's taps and drags on to the scene. What is let go goes to the word book or to the
 * steps, by its action kind, and `putDown` then sends it home unless it is a word that found its
 * place. A number card is handed in by `onClick` instead.
 */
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

void JDragObject::onStart() { jScene = world().find<JScene>(); }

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

void JDragObject::onClick(PointerEvent&) {
    if (auto* touch = get<TweenDraggables>()) touch->ClickTween();
    if (isNumberCard() && mayAct()) handIn();
}

void JDragObject::lifted() {
    if (auto* touch = get<TweenDraggables>()) touch->PlaySound(touch->onBeginDragClip);
    jScene->userStartedDragging(*this);
}

void JDragObject::letGo(Vec3) {
    // Input may have closed since the thing was lifted. It then isn't handed in, so it neither
    // completes a step nor counts as a fault.
    const bool isRight = jScene->acceptsInput() && handIn();
    if (isRight && hideAfterCorrectDrag) object().hide();
    if (!isRight && hasComeBack() && spokenName && !jScene->narrator->isSaying(spokenName))
        playAudioClip();  // it was as good as tapped
}

void JDragObject::putDown() {
    // Anything but a placed word goes home, right or wrong; a placed word is still on its way to
    // its thing.
    if (!itemPlaced) returnToInitialPosition();
    jScene->userStoppedDragging();
}

void JDragObject::SetObjectPosition(Vec2 point) {
    const Vec3 now = transform().position();
    transform().setPosition({fixX ? now.x : point.x, fixY ? now.y : point.y, now.z});
}

void JDragObject::returnToInitialPosition() {
    // A tween left running, such as the one that took a word to its thing, would pull it away from
    // home again.
    tweens().stop(object());
    goHome();
}

void JDragObject::playAudioClip() {
    if (jScene && JUserManager::Instance->listenToInstructions) jScene->narrator->say(spokenName);
}

}  // namespace Kelvaro
