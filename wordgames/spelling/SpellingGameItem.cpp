#include "wordgames/spelling/SpellingGameItem.h"

#include "engine/animation/Tweens.h"
#include "engine/graphics/Camera.h"
#include "engine/input/PointerEvent.h"
#include "wordgames/behaviours/TweenDraggables.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SpellingGameItem);

void SpellingGameItem::onCreate() { manager = object().getAbove<SpellingGameManager>(); }

void SpellingGameItem::show(const GameplayObject& word) {
    textChar->text = word.word;
    spoken = word.readName;
    image->picture = word.displayImage;
    image->object().setActive(word.displayImage != nullptr);
}

float SpellingGameItem::distanceTo(Vec3 point) const { return distanceFromBox(object(), point); }

void SpellingGameItem::setAsDone() {
    isDone_ = true;
    foreGroundImage->color = doneColor;
    if (doneMark) doneMark->show();
}

// Movements

void SpellingGameItem::popIn(float delay) { popUp(*body, delay); }

void SpellingGameItem::hop(float delay) {
    tween(*body).delay(delay).moveToLocal({0, 36, 0}, 0.16f).moveToLocal(Vec3(0), 0.4f).ease(Ease::OutBounce);
}

void SpellingGameItem::wobble() {
    tween(*body).rotateTo(12, 0.06f).rotateTo(-12, 0.11f).rotateTo(8, 0.11f).rotateTo(0, 0.12f);
}

void SpellingGameItem::settleIn(SceneObject& place) {
    canDrag = get<TweenDraggables>()->canDrag = false;
    home_ = &place;
    flyHome();
}

void SpellingGameItem::flyHome() {
    object().setParent(home_.get());
    tween(*this).moveToLocal(Vec3(0), 0.35f).ease(Ease::OutCubic);
    tween(*this).scaleTo(1, 0.35f);  // its home may be in the middle of a squash
}

// Touches

void SpellingGameItem::itemButtonTap() { manager->selectCharItem(*this); }

void SpellingGameItem::respond() {
    get<TweenOnlyClick>()->ClickTween();
    manager->host->narrator->say(spoken);
}

void SpellingGameItem::onBeginDrag(PointerEvent& event) {
    if (!canDrag && !connect) return event.pass();
    initialPos = pointOnPlane(*event.camera, event.pressPosition, transform());
    if (!canDrag) return;
    tweens().stop(object());  // it may be caught on its way home
    home_ = object().parent();
    object().setParent(manager->dragLayer.get());
}

void SpellingGameItem::onDrag(PointerEvent& event) {
    const Vec3 point = event.pointOn(transform());
    if (canDrag) transform().setPosition(point);
    manager->mode().dragged(*this, point);
}

void SpellingGameItem::onEndDrag(PointerEvent& event) {
    constexpr float longestTap = 0.5f;  // world units: small fingers slip
    const Vec3 point = event.pointOn(transform());
    manager->mode().letGo(*this);
    if (!event.isCancelled) {
        if (glm::distance(point, initialPos) < longestTap)
            itemButtonTap();
        else
            manager->drop(*this, point);
    }
    if (canDrag && !object().isDoomed()) flyHome();
}

}  // namespace Kelvaro
