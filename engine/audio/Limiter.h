#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

/// Turns the sound down while it would be louder than the device can play, so that many sounds at
/// once never crackle. What is quieter passes unchanged.
class Limiter {
public:
    void apply(float* stereo, int frames) {
        for (int i = 0; i < frames; ++i) {
            const float peak = std::max(std::abs(stereo[2 * i]), std::abs(stereo[2 * i + 1]));
            loudness_ = std::min(1.f, loudness_ + recovery);
            if (peak * loudness_ > most) loudness_ = most / peak;
            stereo[2 * i] *= loudness_;
            stereo[2 * i + 1] *= loudness_;
        }
    }

private:
    static constexpr float most = 0.97f;
    static constexpr float recovery = 1 / (0.4f * 44100);  // from silence to full in 0.4 s

    float loudness_ = 1;
};

}  // namespace engine
