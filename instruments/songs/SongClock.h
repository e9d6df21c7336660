#pragma once

#include <algorithm>

namespace Kelvaro {

/// Turns the readings of a clock into the seconds of a song that pass between them. Nothing is
/// rounded, so the song never drifts away from that clock.
class SongClock {
public:
    /// The moment may lie a little back, or ahead: until then no time passes.
    void startAt(double moment) { lastReading_ = moment; }
    double lastReading() const { return lastReading_; }
    /// The song's seconds since the reading before.
    double read(double now, float speed) {
        const double passed = std::max(0., now - lastReading_);
        lastReading_ = std::max(lastReading_, now);
        return passed * speed;
    }

private:
    double lastReading_ = 0;
};

}  // namespace Kelvaro
