#pragma once

#include <algorithm>

namespace engine {

/// A loudness that takes some samples to get to a new value, since a jump would be heard as a click.
class Ramp {
public:
    explicit Ramp(float value = 1) : target_(value) {}

    void moveTo(float target, int samples) {
        const float now = value();
        left_ = samples;
        target_ = target;
        step_ = samples > 0 ? (target - now) / float(samples) : 0;
    }
    /// Samples until the new value is reached.
    int left() const { return left_; }
    float value() const { return target_ - step_ * float(left_); }
    float next() {
        if (left_ > 0) --left_;
        return value();
    }
    void apply(float* stereo, int frames) {
        int i = 0;
        for (; i < frames && left_ > 0; ++i) {
            const float loudness = next();
            stereo[2 * i] *= loudness;
            stereo[2 * i + 1] *= loudness;
        }
        if (target_ == 1) return;
        for (i *= 2; i < 2 * frames; ++i) stereo[i] *= target_;
    }

private:
    float target_;
    float step_ = 0;
    int left_ = 0;
};

}  // namespace engine
