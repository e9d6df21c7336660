#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

/// Seconds of sound heard. A device takes its sound in pieces, so what it has played by now is
/// known only roughly; this follows it, but moves as evenly as the frames do, and never back.
class AudioClock {
public:
    /// Once a frame: `seconds` since the one before, `heard` as far as it is known.
    void advance(double seconds, double heard) {
        const double expected = now_ + seconds;
        const double error = heard - expected;
        const double next = std::abs(error) > mostError ? heard : expected + error * pull;
        now_ = std::max(now_, next);
    }
    double now() const { return now_; }

private:
    static constexpr double mostError = 0.05;  // beyond it the device has stopped or jumped
    static constexpr double pull = 0.02;       // share of the error taken back each frame

    double now_ = 0;
};

}  // namespace engine
