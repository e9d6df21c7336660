/*
 * Passes what a finger does with an item on to the SpellingGameManager above it, and plays the
 * item's movements. Taps go to selectCharItem and the point where a drag ends goes to drop, while
 * the mode hears of the drag itself. What counts as right is decided there, not here.
 */
#include "wordgames/spelling/SpellingGameItem.h"

#include "engine/animation/Tween.h"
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
    // Both flags must go, this item's own and the one in TweenDraggables, or the tile could still
    // be moved from its new place.
    canDrag = get<TweenDraggables>()->canDrag = false;
    Carried::settleIn(place);
}

// Touches

void SpellingGameItem::itemButtonTap() { manager->selectCharItem(*this); }

void SpellingGameItem::respond() {
    get<TweenOnlyClick>()->ClickTween();
    manager->host->narrator->say(spoken);
}

SceneObject* SpellingGameItem::layer() const { return canDrag ? manager->dragLayer.get() : nullptr; }

void SpellingGameItem::follow(Vec3 point) {
    // An item that only connects stays where it is, but the mode still gets the point.
    if (canDrag) Carried::follow(point);
    manager->mode().dragged(*this, point);
}

void SpellingGameItem::letGo(Vec3 point) { manager->drop(*this, point); }

void SpellingGameItem::putDown() {
    manager->mode().letGo(*this);
    Carried::putDown();
}

}  // namespace Kelvaro
