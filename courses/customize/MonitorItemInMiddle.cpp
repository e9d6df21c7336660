/*
 * Finds in each frame the unlocked item nearest to world x 0 and, when that is a new one, gives it
 * to the current musician. `setMiddleCharacter` has to come first: until then
 * `objectClosestToMiddle` is empty and `onFrame` does nothing. An accessory is at first only tried
 * on; `keep` saves it when the slider has come to rest, when another musician takes the middle or
 * when the component is disabled.
 */
#include "courses/customize/MonitorItemInMiddle.h"

#include <cmath>

#include "courses/customize/DragObjectScript.h"
#include "courses/musicians/ItemScript.h"
#include "courses/outfit/Outfit.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/input/PointerEvent.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MonitorItemInMiddle);

void MonitorItemInMiddle::setMiddleCharacter(CharacterScript& musician) {
    // Has to run before `middleCharacter` is replaced, or what the last musician tried on would be
    // saved for the new one.
    keep();
    middleCharacter = &musician;
    // Child 0 stands in when no item of the slider matches what the musician has.
    SceneObject* own = object().child(0);
    for (const auto& item : object().children())
        if (isInUse(*item)) own = item.get();
    mark(*own);
    // It may wear what isn't on this slider, and "none" takes that off.
    own->get<Drawable>()->setEnabled(!isInUse(*own));
    // Moves the whole slider by the item's distance from x 0: with the slider at 2 and the item at
    // 5, the slider goes to -3 and the item to 0.
    transform().setPosition(transform().position() - Vec3(own->transform.position().x, 0, 0));
    slideTo(*own, 0);
}

int MonitorItemInMiddle::itemNrOf(const SceneObject& item) const {
    // With `firstItemNr` 7, child 0 is number 0 (none), child 1 is 7 and child 2 is 8. The order
    // of the children therefore decides what is worn.
    return item.siblingIndex() == 0 ? 0 : firstItemNr + item.siblingIndex() - 1;
}

bool MonitorItemInMiddle::isInUse(const SceneObject& item) const {
    if (catagoryNr < 0)
        return item.get<ItemScript>()->instrumentNr == int(middleCharacter->currentActiveInstrumentName);
    return Outfit::chosen(CharacterEnum(middleCharacter->charNr), catagoryNr) == itemNrOf(item);
}

void MonitorItemInMiddle::onFrame() {
    if (!objectClosestToMiddle) return;
    const auto distance = [](const SceneObject& item) { return std::abs(item.transform.position().x); };
    SceneObject* closest = objectClosestToMiddle.get();
    // The search starts from the current item and asks for a strictly smaller distance, so a tie
    // changes nothing.
    for (const auto& item : object().children())
        if (!item->get<ItemScript>()->itemIsLocked && distance(*item) < distance(*closest))
            closest = item.get();
    if (closest != objectClosestToMiddle.get()) changeObject(*closest);
    const auto* drag = get<DragObjectScript>();
    const float place = transform().position().x;
    // The slider rests when its x is the same as in the frame before and no finger has hold of it.
    // The exchange comes first in the condition, so `place_` is renewed while a finger holds it
    // too.
    if (std::exchange(place_, place) == place && !(drag && drag->mouseIsOverObject)) keep();
}

/// Those that only pass the middle aren't worth a save.
void MonitorItemInMiddle::keep() {
    // Clearing the flag here lets `keep` be called in each resting frame and still save only once.
    if (std::exchange(isTriedOn_, false))
        Outfit::keep(CharacterEnum(middleCharacter->charNr), catagoryNr, itemNrOf(*objectClosestToMiddle));
}

void MonitorItemInMiddle::changeObject(SceneObject& newObjectClosestToMiddle) {
    if (newObjectClosestToMiddle.get<ItemScript>()->itemIsLocked) return;
    sliderNewSelectionSound->play();
    mark(newObjectClosestToMiddle);
    middleCharacter->changeCharacterObject(newObjectClosestToMiddle);
    // Instruments never reach `Outfit`, and neither does anything tried while the costume is
    // locked, so `keep` has nothing to save for them.
    if (catagoryNr < 0 || middleCharacter->lockCostume) return;
    Outfit::tryOn(CharacterEnum(middleCharacter->charNr), catagoryNr, itemNrOf(newObjectClosestToMiddle));
    isTriedOn_ = true;
}

/// What the musician has is gone from the slider.
void MonitorItemInMiddle::mark(SceneObject& item) {
    // Showing the old item before hiding the new one makes it harmless to mark the same item
    // twice.
    if (objectClosestToMiddle) objectClosestToMiddle->get<Drawable>()->setEnabled(true);
    objectClosestToMiddle = &item;
    item.get<Drawable>()->setEnabled(false);
}

void MonitorItemInMiddle::onClick(PointerEvent& event) {
    constexpr float tapReach = 20;  // pixels; an item stays under the finger that slides it
    if (!event.pressed || glm::distance(event.position, event.pressPosition) >= tapReach) return;
    const auto* item = event.pressed->get<ItemScript>();
    if (item && item->itemIsLocked) return refuse(*event.pressed);
    slideTo(*event.pressed, 0.35f);
    // `onFrame` acts only when the nearest item changes, so a tap on the one already in the middle
    // has to be applied here. That is how "none" takes off something that isn't on this slider.
    if (event.pressed == objectClosestToMiddle.get() && !isInUse(*event.pressed))
        changeObject(*event.pressed);
}

void MonitorItemInMiddle::refuse(const SceneObject& item) {
    if (auto* lock = item.getBelow<Animator>()) lock->playFromStart("wobble");
    if (narrator && !narrator->isSaying(lockedSpeech)) narrator->say(lockedSpeech);
}

void MonitorItemInMiddle::slideTo(const SceneObject& item, float duration) {
    // What is left of a flick would otherwise go on moving the slider against the tween.
    if (auto* drag = get<DragObjectScript>()) drag->currentForce = 0;
    tween(*this)
        .moveTo(transform().position() - Vec3(item.transform.position().x, 0, 0), duration)
        .ease(Ease::OutCubic);
}

}  // namespace Kelvaro
