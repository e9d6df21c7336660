/*
 * Counts overlapping requests, so that the cover appears with the first and goes only with the
 * last.
 */
#include "accounts/windows/Waiting.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

REGISTER(Waiting);

void Waiting::begin() {
    if (requests_++ > 0) return;
    waited_ = 0;
    object().getBelow<engine::CanvasGroup>(/*inactiveToo=*/true)->alpha = 0;
    note->text.clear();
    cancelButton->hide();
    object().show();
}

void Waiting::end() {
    if (--requests_ == 0) object().hide();
}

void Waiting::onFrame() {
    constexpr float unseen = 0.25f, fading = 0.2f;  // seconds
    waited_ += engine::Time::delta;
    // The cover is clear until 0.25 seconds, half visible at 0.35 and full from 0.45.
    object().getBelow<engine::CanvasGroup>()->alpha = std::clamp((waited_ - unseen) / fading, 0.f, 1.f);
}

}  // namespace Kelvaro
