/*
 * Turns clicks, drags and keys into a value between two limits. They all go through change(),
 * which rounds, clamps and tells listeners only if the value differs. The handle and fill are set
 * from the value every late frame, so they also follow a value written directly, though that
 * raises no event.
 */
#include "engine/ui/forms/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"
#include "engine/ui/forms/ScrollView.h"

namespace engine {

REGISTER(Slider);

float Slider::share() const {
    // Limits may run backwards: from 10 to 0, a value of 8 gives -2 / -10 = 0.2. Equal limits
    // would divide by zero.
    return maxValue == minValue ? 0 : std::clamp((value - minValue) / (maxValue - minValue), 0.f, 1.f);
}

void Slider::change(float wanted) {
    const float old = value;
    if (wholeNumbers) wanted = std::round(wanted);
    // Clamping comes after rounding, so a limit of 2.5 holds even with whole numbers. The limits
    // are sorted because clamp needs the lower one first.
    value = std::clamp(wanted, std::min(minValue, maxValue), std::max(minValue, maxValue));
    if (value != old) onValueChanged(this);
}

void Slider::moveTo(const PointerEvent& event) {
    const Rect track = get<Box>()->area();
    const float x = transform().toLocal(event.pointOn(transform())).x;
    const float at = std::clamp((x - track.min.x) / std::max(track.size.x, 1.f), 0.f, 1.f);
    change(minValue + at * (maxValue - minValue));
}

void Slider::onClick(PointerEvent& event) {
    if (canBeUsed()) moveTo(event);
    Control::onClick(event);
}

/// A finger that goes across it means the list that it stands in.
void Slider::onBeginDrag(PointerEvent& event) {
    event.isCarrying = false;
    const Vec2 way = glm::abs(event.position - event.pressPosition);
    // A drag of 6 across and 20 up is passed on if a scroll view is above; without one the slider
    // keeps it.
    if (!canBeUsed() || (way.y > way.x && object().getAbove<ScrollView>())) event.pass();
}

void Slider::onDrag(PointerEvent& event) {
    if (canBeUsed()) moveTo(event);
}

void Slider::keyPressed(const KeyStroke& stroke) {
    const float range = maxValue - minValue;
    // A twentieth of the range, but at least 1 for whole numbers: a range of 5 would otherwise
    // round to a step of 0.
    const float step = wholeNumbers ? std::max(1.f, std::round(range / 20)) : range / 20;
    if (stroke.key == "left" || stroke.key == "down") change(value - step);
    if (stroke.key == "right" || stroke.key == "up") change(value + step);
    if (stroke.key == "home") change(minValue);
    if (stroke.key == "end") change(maxValue);
}

void Slider::onLateFrame() {
    Control::onLateFrame();
    // Both anchors move together, so the handle shifts without being stretched.
    if (handle) handle->anchorMin.x = handle->anchorMax.x = share();
    if (fill) fill->anchorMax.x = share();
}

}  // namespace engine
