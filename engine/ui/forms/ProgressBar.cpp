/*
 * Draws the fill's right anchor toward the clamped value, frame by frame.
 */
#include "engine/ui/forms/ProgressBar.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(ProgressBar);

void ProgressBar::onLateFrame() {
    constexpr float haste = 8;  // per second
    const float goal = std::clamp(value, 0.f, 1.f);
    // Negative after enabling, which makes the first frame jump to the value.
    const bool isThere = shown_ < 0 || std::abs(goal - shown_) < 0.001f;
    // The exponential keeps the pace alike at any frame rate: 0.1 seconds cover about 55% of the
    // way.
    shown_ = isThere ? goal : shown_ + (goal - shown_) * (1 - std::exp(-haste * Time::realDelta));
    if (fill) fill->anchorMax.x = shown_;
}

}  // namespace engine
