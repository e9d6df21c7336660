/*
 * Ties a handle to a scroll view in both directions. Clicks and drags become positions set on the
 * view, and each late frame the handle's anchors are worked out again from the view's position and
 * visible share. The bar keeps no position of its own, only where the handle was gripped.
 */
#include "engine/ui/forms/ScrollBar.h"

#include <algorithm>

#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/forms/ScrollView.h"

namespace engine {

REGISTER(ScrollBar);

float ScrollBar::value() const {
    if (!view) return 0;
    return isVertical ? view->verticalPosition() : view->horizontalPosition();
}

void ScrollBar::setValue(float value) {
    if (!view) return;
    isVertical ? view->setVerticalPosition(value) : view->setHorizontalPosition(value);
}

float ScrollBar::shareUnder(const PointerEvent& event) const {
    const int axis = isVertical ? 1 : 0;
    const Rect bar = get<Box>()->area();
    const Vec2 point = transform().toLocal(event.pointOn(transform()));
    return (point[axis] - bar.min[axis]) / std::max(bar.size[axis], 1.f);
}

/// A tap beside the handle turns the page.
void ScrollBar::onClick(PointerEvent& event) {
    Control::onClick(event);
    if (!view || !handle) return;
    const int axis = isVertical ? 1 : 0;
    const float at = shareUnder(event), shown = view->visibleShare(axis);
    // Positions are shares of the hidden part, not of the whole content: with 0.25 in view, a page
    // is 0.25 / 0.75, a third. The lower bound avoids dividing by zero when all is in view.
    const float page = shown / std::max(1 - shown, 0.001f);
    if (at < handle->anchorMin[axis]) setValue(value() - page);
    if (at > handle->anchorMax[axis]) setValue(value() + page);
}

void ScrollBar::onBeginDrag(PointerEvent& event) {
    event.isCarrying = false;
    // Kept so that the handle doesn't jump to put its start under the finger.
    if (handle) grip_ = shareUnder(event) - handle->anchorMin[isVertical ? 1 : 0];
}

void ScrollBar::onDrag(PointerEvent& event) {
    if (!view) return;
    const float room = 1 - view->visibleShare(isVertical ? 1 : 0);
    // The handle's start travels only through the room it leaves free: at 0.3 with 0.25 in view,
    // the position is 0.3 / 0.75 = 0.4.
    if (room > 0) setValue((shareUnder(event) - grip_) / room);
}

void ScrollBar::onLateFrame() {
    Control::onLateFrame();
    if (!view || !handle) return;
    constexpr float rest = 0.8f, fading = 0.4f;  // seconds
    const int axis = isVertical ? 1 : 0;
    const float shown = view->visibleShare(axis), low = value() * (1 - shown);
    handle->anchorMin[axis] = low;
    handle->anchorMax[axis] = low + shown;
    auto* look = handle->get<Graphic>();
    if (!look) return;
    const bool isBusy = !fades || isPressed();
    // Opaque for 0.8 seconds of rest, half faded at 1.0 and gone at 1.2.
    const float alpha = isBusy ? 1 : std::clamp(1 - (view->restTime() - rest) / fading, 0.f, 1.f);
    look->color.a = shown >= 0.999f ? 0 : alpha;
}

}  // namespace engine
