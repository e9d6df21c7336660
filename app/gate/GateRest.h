#pragma once

#include "engine/core/Time.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// After three wrong answers in a row the gates of all screens rest for a minute. Whoever only guesses would
/// get by sooner or later.
class GateRest : public engine::Component {
public:
    /// None before the app's managers exist.
    static GateRest* find();

    void count(bool isRight);
    bool isOver() const { return engine::Time::realNow >= end_; }

private:
    int wrongInARow_ = 0;
    double end_ = 0;
};

}  // namespace Kelvaro
