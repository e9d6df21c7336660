#pragma once

#include <algorithm>
#include <cmath>

#include "engine/audio/Mixer.h"

namespace engine {

/// Brings a single instrument nearer to a whole band, so that a tune is about as loud as the speech that
/// tells of it, whoever plays. What is loud for a while is turned down, by a little more than half of what
/// it is too loud by.
class Leveller {
public:
    void apply(float* stereo, int frames) {
        float power = 0;
        for (int i = 0; i < 2 * frames; ++i) power += stereo[i] * stereo[i];
        power /= float(frames);
        const float change = float(frames) / Mixer::rate / (power > power_ ? rise : fall);
        power_ += (power - power_) * std::min(change, 1.f);
        const float gain = power_ > comfortable ? std::pow(comfortable / power_, share / 2) : 1;
        for (int i = 0; i < frames; ++i) {
            gain_ += (gain - gain_) / float(frames);
            stereo[2 * i] *= gain_;
            stereo[2 * i + 1] *= gain_;
        }
    }

private:
    static constexpr float comfortable = 0.01f;       // power of both sides: -20 dB
    static constexpr float share = 0.6f;              // of the decibels above that
    static constexpr float rise = 0.1f, fall = 0.6f;  // seconds

    float power_ = 0;
    float gain_ = 1;
};

}  // namespace engine
