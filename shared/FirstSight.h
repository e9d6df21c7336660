#pragma once

#include "engine/input/Input.h"

namespace Kelvaro {

/// The moment in which a new question comes up and is first looked at. Whoever waited for it may still be
/// tapping, so until that is over a tap is no answer.
class FirstSight {
public:
    static constexpr float length = 1.2f;  // seconds; things pop up for nearly half of that

    void begin() { since_ = engine::Time::realNow; }
    bool isOver() const { return isOverAt(engine::Time::realNow); }
    /// Whether the latest tap was made after it. On a slow computer taps wait for a frame of their own.
    bool isAnswered() const { return isOverAt(engine::input().latestPressAt()); }

private:
    bool isOverAt(double time) const { return time - since_ > length; }

    double since_ = 0;
};

}  // namespace Kelvaro
