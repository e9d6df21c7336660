/*
 * Each frame, step() goes through the pointers: a press makes a Touch, movement slides it over
 * things and may turn it into a drag, and letting go ends in a click, a drop or nothing. Takers
 * are found by climbing from the object hit to the nearest one with components that take part; an
 * event that is passed on climbs further. Hooks may call withholdTaps or letGo in the middle of
 * this, since both only mark touches, while step alone removes them. The latest taps outlive their
 * touches, to recognise the second half of a double tap.
 */
#include "engine/input/Touches.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/graphics/Camera.h"
#include "engine/input/ForEachFinger.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/scene/Guarded.h"
#include "engine/ui/Focus.h"

namespace engine {

void Touches::step() {
    for (const Pointer& pointer : input().pointers()) {
        if (pointer.wentDown) press(pointer);
        auto touch =
            std::find_if(touches_.begin(), touches_.end(), [&](auto& t) { return t.pointer == pointer.id; });
        if (touch == touches_.end()) continue;
        // Set before move, which then sends no more onDrag, so a lost drag goes straight on to its
        // onEndDrag.
        if (hasLostItsThing(*touch)) touch->event.isCancelled = true;
        move(*touch, pointer);
        if (pointer.wentUp || touch->event.isCancelled) {
            touch->event.isCancelled |= pointer.wasCancelled;
            release(*touch);
            touches_.erase(touch);
        }
    }
    hover(input().primary());
    for (const InputEvent& event : input().events())
        if (auto* turn = std::get_if<WheelTurned>(&event)) scroll(turn->position, turn->steps);
}

bool Touches::isOnCanvas(int pointer) const {
    return std::any_of(touches_.begin(), touches_.end(),
                       [&](auto& touch) { return touch.pointer == pointer && touch.isOnCanvas; });
}

// Without click takers release sends no onClick, and with thing 0 isSecondHalf skips this touch as
// a first tap.
bool Touches::withholdTaps(const SceneObject& area) {
    bool hasAny = false;
    for (Touch& touch : touches_) {
        if (!isWithin(touch, area)) continue;
        touch.click = {};
        touch.start.thing = 0;
        hasAny = true;
    }
    return hasAny;
}

void Touches::letGo(const SceneObject& area) {
    // Only marks them: step releases a touch when it comes to its pointer, so a hook can call this
    // while touches_ is being walked.
    for (Touch& touch : touches_) touch.event.isCancelled |= isWithin(touch, area);
}

bool Touches::hasSlipped(const Touch& touch) {
    constexpr float longestWay = 0.7f;    // centimetres
    constexpr double longestTime = 0.35;  // seconds
    // At 40 pixels a centimetre a drag begins past 12 pixels by default, but one that ends less
    // than 28 from its start within 0.35 seconds still counts as a tap.
    return Time::realNow - touch.start.at < longestTime &&
           glm::distance(touch.event.position, touch.start.position) <
               longestWay * device().pixelsPerCentimetre();
}

Hit Touches::hitAt(Vec2 position) { return hitTest(position, {.reach = device().pixelsPerCentimetre() / 2}); }

/// What answers to a tap there.
const SceneObject* Touches::tappedBy(const Hit& hit) {
    // The nearer of the two wins: a press taker inside a button comes before the button. With no
    // takers at all the result is null.
    const SceneObject* presser = takersAbove(hit.object, &Hooks::press).object.get();
    const SceneObject* clicker = takersAbove(hit.object, &Hooks::click).object.get();
    return !clicker || (presser && presser->isBelow(*clicker)) ? presser : clicker;
}

/// Who taps twice means it once, and hasn't seen what has appeared under the finger since.
bool Touches::isSecondHalf(const Press& press, const SceneObject& thing) const {
    constexpr double doubleTap = 0.5;  // seconds
    return std::ranges::any_of(latestTaps_, [&](const Press& first) {
        // A tap on A at 10.0 seconds and one on B at 10.3, close by, make a pair if B became
        // active at 10.1. Two taps on the same thing are both meant. The times compared are
        // madeAt, so that a slow frame doesn't stretch the gap.
        if (first.thing == 0 || first.thing == press.thing || press.madeAt - first.madeAt > doubleTap ||
            glm::distance(first.position, press.position) >= device().pixelsPerCentimetre())
            return false;
        // Or else it was hidden by the first one, or has moved there.
        return thing.activeSince() > first.madeAt || tappedBy(hitAt(first.position)) == &thing;
    });
}

bool Touches::isSecondHalf(Vec2 position) const {
    const SceneObject* thing = tappedBy(hitAt(position));
    return thing && isSecondHalf({position, Time::realNow, Time::realNow, thing->id()}, *thing);
}

/// A thumb that holds the tablet while another finger plays means nothing by being lifted.
bool Touches::hasOnlyHeld(const Touch& touch) {
    constexpr double longestTap = 1.5;  // seconds
    // Both must hold: a finger that is alone may rest on a button for 5 seconds and still click
    // it.
    return touch.hasCompany && Time::realNow - touch.start.at > longestTap;
}

void Touches::press(const Pointer& pointer) {
    for (Touch& other : touches_) other.hasCompany = true;
    const Hit hit = hitAt(pointer.pressPosition);
    Touch touch{.pointer = pointer.id};
    touch.isOnCanvas = hit.isOnCanvas;
    const SceneObject* thing = tappedBy(hit);
    touch.start = {pointer.pressPosition, Time::realNow, pointer.pressedAt, thing ? thing->id() : 0};
    touch.event = {.pointer = pointer.id,
                   .isFinger = pointer.isFinger,
                   .position = pointer.pressPosition,
                   .pressPosition = pointer.pressPosition,
                   .camera = hit.camera,
                   .pressed = hit.object,
                   .target = hit.object};
    // Only noted here: onPointerEnter is not sent until slide finds that the finger has left.
    touch.over = takersAbove(hit.object, &Hooks::enter);
    // What can't be tapped would take the keyboard away from what has just opened.
    const SceneObject* under = thing ? thing : hit.object;
    // On a slow computer the thing may have appeared between the finger's coming down and this
    // frame. Then there is no press, click or change of focus, yet event.pressed stays for
    // beginDrag.
    const bool isUnseen =
        under && (under->activeSince() > pointer.pressedAt || isSecondHalf(touch.start, *under));
    if (isUnseen) {  // though it may still become a drag
        touches_.push_back(std::move(touch));
        return;
    }
    touch.click = takersAbove(hit.object, &Hooks::click);
    touch.press = offer(hit.object, &Hooks::press, "onPointerDown", &Component::onPointerDown, touch.event);
    touches_.push_back(std::move(touch));
    // What stands on a field and doesn't want the keyboard leaves it to the field.
    Control* control = hit.object ? hit.object->getAbove<Control>() : nullptr;
    while (control && !control->takesFocus && control->object().parent())
        control = control->object().parent()->getAbove<Control>();
    focus().point(control && control->takesFocus && control->canBeUsed() ? control : nullptr);
}

void Touches::move(Touch& touch, const Pointer& pointer) {
    PointerEvent& event = touch.event;
    event.movement = pointer.position - event.position;
    event.way = pointer.way;
    if (event.way.empty() || event.isCancelled) return;
    const bool isHolding = touch.drag.object && !event.isCarrying;
    if (isHolding)
        event.position = pointer.position;
    else
        slide(touch);
    const float reach = dragThreshold * device().pixelsPerCentimetre();
    // Looks at the whole way, not just its end: a curve that leaves and returns within one frame
    // has strayed too. hasStrayed is not taken back, so beginDrag is tried once a touch.
    if (!touch.hasStrayed && std::ranges::any_of(event.way, [&](Vec2 place) {
            return glm::distance(place, event.pressPosition) > reach;
        })) {
        touch.hasStrayed = true;
        beginDrag(touch);
    }
    tell(touch.drag, "onDrag", &Component::onDrag, event);
}

/// Goes along the way of a fast finger, so that nothing on it is left out.
void Touches::slide(Touch& touch) {
    PointerEvent& event = touch.event;
    const Vec2 from = event.position;
    const float strides = glm::length(event.movement) / (device().pixelsPerCentimetre() / 2);
    // At 40 pixels a centimetre, 100 pixels make 5 strides of 20, each with its own hit test. At
    // least 1 keeps the target fresh; past 16, or 8 centimetres, the strides grow longer instead.
    const int count = std::clamp(int(std::ceil(strides)), 1, 16);
    for (int i = 1; i <= count; ++i) {
        event.position = i == count ? from + event.movement : from + event.movement * (float(i) / count);
        event.target = hitTest(event.position, {.except = event.dragged.get()}).object;
        Takers under = takersAbove(event.target.get(), &Hooks::enter);
        if (under.object == touch.over.object) continue;
        // On first leaving, the thing pressed hears the onPointerEnter that press held back, so
        // that its onPointerExit has a partner, and the tap is given up.
        if (!std::exchange(touch.isSliding, true) && touch.over.object) {
            tell(touch.over, "onPointerEnter", &Component::onPointerEnter, event);
            touch.click = {};
        }
        tell(touch.over, "onPointerExit", &Component::onPointerExit, event);
        touch.over = std::move(under);
        tell(touch.over, "onPointerEnter", &Component::onPointerEnter, event);
    }
}

/// The drag goes to the nearest one above that wants it; what it takes the finger from is let go.
void Touches::beginDrag(Touch& touch) {
    PointerEvent& event = touch.event;
    for (Takers next = takersAbove(event.pressed.get(), &Hooks::drag); next.object;
         next = takersAbove(next.object->parent(), &Hooks::drag)) {
        // Another finger's drag ends the search, so that the list around a held tile doesn't start
        // to scroll in its stead.
        if (isDragged(next.object.get()) && !next.object->get<ForEachFinger>()) {  // by another finger
            touch.click = {};
            break;
        }
        event.isPassed = false;
        event.isCarrying = true;
        event.dragged = next.object;
        tell(next, "onBeginDrag", &Component::onBeginDrag, event);
        if (event.isPassed) continue;
        touch.drag = std::move(next);
        // What lies in a list may still turn out to be tapped, by a hand that slips.
        if (event.isCarrying || touch.click.object == touch.drag.object) touch.click = {};
        if (touch.press.object != touch.drag.object) endPress(touch);
        return;
    }
    event.dragged = nullptr;
}

void Touches::release(Touch& touch) {
    PointerEvent& event = touch.event;
    // A finger that stayed where it was has tapped what it came down on, even if that has moved.
    const bool hasDragged = touch.drag.object && !hasSlipped(touch);
    if (!hasDragged) {
        if (latestTaps_.size() == 10) latestTaps_.erase(latestTaps_.begin());
        latestTaps_.push_back(touch.start);
    }
    // A drag that proved to be a slip may still tap. Without a drag, a finger that strayed taps
    // only if it ends over the same click taker.
    const bool isOverIt = touch.drag.object
                              ? !hasDragged
                              : !touch.hasStrayed || takersAbove(event.target.get(), &Hooks::click).object ==
                                                         touch.click.object;
    endPress(touch);
    if (touch.isSliding) tell(touch.over, "onPointerExit", &Component::onPointerExit, event);
    // The hooks just told may have hidden it, hence the look at isActiveInTree. With offer, it can
    // pass the click to one above.
    if (!event.isCancelled && isOverIt && !hasOnlyHeld(touch) && touch.click.object &&
        touch.click.object->isActiveInTree())
        offer(touch.click.object.get(), &Hooks::click, "onClick", &Component::onClick, event);
    if (!touch.drag.object) return;
    if (!event.isCancelled && event.isCarrying) {
        event.target = hitTest(event.position, {.except = event.dragged.get()}).object;
        offer(event.target.get(), &Hooks::drop, "onDrop", &Component::onDrop, event);
    }
    tell(touch.drag, "onEndDrag", &Component::onEndDrag, event);
}

void Touches::endPress(Touch& touch) {
    // Emptied before it is told, so a press ended by beginDrag hears no second onPointerUp from
    // release.
    tell(std::exchange(touch.press, {}), "onPointerUp", &Component::onPointerUp, touch.event);
}

bool Touches::isWithin(const Touch& touch, const SceneObject& area) {
    const SceneObject* pressed = touch.event.pressed.get();
    return pressed && (pressed == &area || pressed->isBelow(area));
}

/// What was hidden or switched off in the middle of a touch is let go, so that it doesn't come back
/// still held.
bool Touches::hasLostItsThing(const Touch& touch) {
    // Only the first one held counts, in this order: during a drag, the drag's components alone
    // decide. One of them still active is enough to keep the touch.
    for (const Takers* held : {&touch.drag, &touch.click, &touch.press})
        if (held->object)
            return std::none_of(held->components.begin(), held->components.end(),
                                [](auto& component) { return component && component->isActiveAndEnabled(); });
    return touch.event.pressed && !touch.event.pressed->isActiveInTree();
}

bool Touches::isDragged(const SceneObject* object) const {
    return std::any_of(touches_.begin(), touches_.end(),
                       [&](auto& touch) { return touch.drag.object && touch.drag.object == object; });
}

void Touches::hover(const Pointer& pointer) {
    Takers under;
    if (pointer.isHovering && !pointer.isDown) {
        const bool isStill = pointer.movement == Vec2(0) && !pointer.wentUp;
        // Saves a hit test while the mouse rests. After a release the test runs even without
        // movement, to hover again what the press had left.
        if (isStill && (!hovered_.object || hovered_.object->isActiveInTree())) return;
        under = takersAbove(hitTest(pointer.position).object, &Hooks::hover);
    }
    if (under.object == hovered_.object) return;
    const Takers left = std::exchange(hovered_, std::move(under));
    for (auto& component : left.components)
        if (component) guarded(*component, "onHover", [&] { component->onHover(false); });
    for (auto& component : hovered_.components)
        if (component) guarded(*component, "onHover", [&] { component->onHover(true); });
}

void Touches::scroll(Vec2 position, Vec2 steps) {
    const Hit hit = hitTest(position);
    PointerEvent event{.position = position, .wheel = steps, .camera = hit.camera, .target = hit.object};
    offer(hit.object, &Hooks::scroll, "onScroll", &Component::onScroll, event);
}

Touches::Takers Touches::takersAbove(SceneObject* object, bool Hooks::*kind) {
    Takers takers;
    // Stops at the first object with a match but takes all its matching components, so several on
    // one object hear the same event.
    for (; object && takers.components.empty(); object = object->parent())
        for (auto& component : object->components())
            if (component->classInfo().hooks.*kind && component->isActiveAndEnabled()) {
                takers.object = object;
                takers.components.push_back(component.get());
            }
    return takers;
}

void Touches::tell(const Takers& takers, const char* name, Hook hook, PointerEvent& event) {
    // Each reference is looked at right before its call, as the hook before may have destroyed the
    // component. Hidden ones still hear it: onEndDrag reaches what a drop has hidden.
    for (auto& component : takers.components)
        if (component) guarded(*component, name, [&] { (*component.*hook)(event); });
}

Touches::Takers Touches::offer(SceneObject* from, bool Hooks::*kind, const char* name, Hook hook,
                               PointerEvent& event) {
    Takers takers = takersAbove(from, kind);
    // One component's pass() is enough to go on above, though its neighbours on the object have
    // heard the event too. If everyone passes, the result is empty, and a press then has nobody to
    // send onPointerUp to.
    while (takers.object) {
        event.isPassed = false;
        tell(takers, name, hook, event);
        if (!event.isPassed) break;
        takers = takersAbove(takers.object->parent(), kind);
    }
    return takers;
}

}  // namespace engine
