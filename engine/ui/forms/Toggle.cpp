/*
 * Switches a control on and off and lets its looks glide after `isOn`. A tap changes the state at
 * once, through the group if there is one; `onLateFrame` reads it anew, so a value set by code is
 * followed too.
 */
#include "engine/ui/forms/Toggle.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/ui/Box.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/forms/ToggleGroup.h"

namespace engine {

REGISTER(Toggle);

ToggleGroup* Toggle::group() const { return object().getAbove<ToggleGroup>(); }

void Toggle::toggle() {
    if (!canBeUsed()) return;
    if (ToggleGroup* choice = group()) return choice->choose(*this);
    isOn = !isOn;
    onValueChanged(isOn);
}

void Toggle::onLateFrame() {
    Control::onLateFrame();
    constexpr float duration = 0.14f;  // seconds
    const float goal = isOn ? 1 : 0, step = shown_ < 0 ? 1 : Time::realDelta / duration;
    shown_ = std::clamp(goal, shown_ - step, shown_ + step);
    const float eased = shown_ * shown_ * (3 - 2 * shown_);
    if (track) track->color = mix(offColor, onColor, eased);
    if (mark) mark->color.a = eased;
    if (knob) {
        // Anchor and pivot move together, so the knob stays within its parent at both ends,
        // whatever its width.
        knob->anchorMin.x = knob->anchorMax.x = eased;
        knob->pivot.x = eased;
    }
}

}  // namespace engine
