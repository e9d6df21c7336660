/*
 * Moves a thing along with a finger and brings it home afterwards. The component that gets the
 * drag events may hand over another one, so it remembers by pointer which thing that finger moves.
 * Taking notes the home; releasing works out whether the thing has come back, then calls letGo and
 * putDown, which by default starts the way home.
 */
#include "engine/ui/Carried.h"

#include "engine/graphics/Camera.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"

namespace engine {

void Carried::onBeginDrag(PointerEvent& event) {
    Carried* thing = taken();
    // Another finger may have it already, by way of something else.
    if (!thing || thing->isCarried_) return event.pass();
    taken_[event.pointer] = thing;
    thing->take(event, *get<Box>());
}

void Carried::onDrag(PointerEvent& event) {
    const auto thing = taken_.find(event.pointer);
    if (thing != taken_.end() && thing->second)
        thing->second->finger_ = event.pointOn(thing->second->transform());
}

void Carried::onEndDrag(PointerEvent& event) {
    if (const auto thing = taken_.extract(event.pointer); thing && thing.mapped())
        thing.mapped()->release(event);
}

void Carried::take(const PointerEvent& event, const Box& touched) {
    wayHome_.stop();
    // Caught again on its way, it keeps the home noted first instead of a spot in between.
    if (!std::exchange(isAway_, true))
        home_ = {object().parent(), object().siblingIndex(), transform().localPosition()};
    isCarried_ = true;
    finger_ = event.pointOn(transform());
    takenAt_ = pointOnPlane(*event.camera, event.pressPosition, transform());
    whereItLay_ = touched.worldBounds();
    if (SceneObject* above = layer())
        object().setParent(above);
    else
        object().setSiblingIndex(object().parent()->childCount() - 1);
    lifted();
}

void Carried::release(const PointerEvent& event) {
    finger_ = event.pointOn(transform());
    isCarried_ = false;
    hasComeBack_ = whereItLay_.contains(finger_) || glm::distance(finger_, takenAt_) < whereItLay_.extents.x;
    follow(finger_);
    if (!event.isCancelled) letGo(finger_);
    hasComeBack_ = false;
    // What letGo did may have doomed the object, and then it goes nowhere.
    if (!object().isDoomed()) putDown();
}

void Carried::settleIn(SceneObject& place) {
    // The index is one past the last child; goHome caps it after the move. With 3 children a
    // newcomer gets 3, one that was already among them 2.
    home_ = {&place, place.childCount(), Vec3(0)};
    isAway_ = true;
    goHome();
}

void Carried::goHome() {
    // When letGo has called settleIn, putDown comes here a second time: it returns if the thing is
    // home already, otherwise the move starts anew.
    if (!isAway_) return;
    if (!home_.parent) return world().destroy(object());  // the game has gone on without it
    wayHome_.stop();
    object().setParent(home_.parent.get());
    object().setSiblingIndex(std::min(home_.siblingIndex, home_.parent->childCount() - 1));
    if (secondsHome == 0 || !isActiveAndEnabled()) {  // what it counted for may have closed its window
        transform().setLocalPosition(home_.position);
        transform().setLocalScale(Vec3(1));
        isAway_ = false;
        return cameHome();
    }
    tween(*this).scaleTo(1, secondsHome);  // its home may be in the middle of a squash
    wayHome_ = tween(*this).moveToLocal(home_.position, secondsHome).ease(easeHome).then([this] {
        isAway_ = false;
        cameHome();
    });
}

}  // namespace engine
