/*
 * Keeps a choice among toggles without a record of its own: what is on is read from their `isOn`,
 * inactive ones included. `Toggle::toggle` hands a tap to `choose`, which switches the others off,
 * then changes the tapped one, and reports the choice last.
 */
#include "engine/ui/forms/ToggleGroup.h"

#include <algorithm>

#include "engine/ui/forms/Toggle.h"

namespace engine {

REGISTER(ToggleGroup);

Toggle* ToggleGroup::chosen() const {
    for (Toggle* toggle : object().getAll<Toggle>(/*inactiveToo=*/true))
        if (toggle->isOn) return toggle;
    return nullptr;
}

int ToggleGroup::index() const {
    const auto toggles = object().getAll<Toggle>(/*inactiveToo=*/true);
    const auto found =
        std::find_if(toggles.begin(), toggles.end(), [](Toggle* toggle) { return toggle->isOn; });
    return found == toggles.end() ? -1 : int(found - toggles.begin());
}

/// The one that goes off is told before the one that comes on.
void ToggleGroup::choose(Toggle& toggle) {
    // Read before anything changes, as it decides the outcome: tapping the one that is on does
    // nothing, or leaves none on with `allowsNone`.
    const bool turnsOff = toggle.isOn;
    if (turnsOff && !allowsNone) return;
    for (Toggle* other : object().getAll<Toggle>(/*inactiveToo=*/true)) {
        if (other == &toggle || !other->isOn) continue;
        other->isOn = false;
        other->onValueChanged(false);
    }
    toggle.isOn = !turnsOff;
    toggle.onValueChanged(toggle.isOn);
    onChosen(turnsOff ? nullptr : &toggle);
}

}  // namespace engine
