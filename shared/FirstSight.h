#pragma once

#include "engine/core/Time.h"

namespace Kelvaro {

/// The moment in which a new question comes up and is first looked at. Whoever waited for it may still be
/// tapping, so until that is over a tap is no answer.
class FirstSight {
public:
    void begin() { since_ = engine::Time::now; }
    bool isOver() const {
        constexpr double lookingUp = 1.2;  // seconds; things pop up for nearly half of that
        return engine::Time::now - since_ > lookingUp;
    }

private:
    double since_ = 0;
};

}  // namespace Kelvaro
