/*
 * Turns the rect and counts the timer down each frame, hiding its object once the time has run
 * out.
 */
#include "app/ui/KelvaroLoadingSpinner.h"

#include <utility>

#include "engine/core/Time.h"

namespace Kelvaro {

REGISTER(KelvaroLoadingSpinner);

void KelvaroLoadingSpinner::onFrame() {
    if (spinRectComponent) spinRectComponent->transform.rotate(rotateSpeed * engine::Time::delta);
    // That frame's long delta could use up the timer at once, so it isn't counted.
    if (std::exchange(appNotFocused, false)) return;
    timer -= engine::Time::delta;
    if (timer < 0) object().hide();
}

}  // namespace Kelvaro
