/*
 * Changes the pitch by reading a ring of recent sound faster or slower than it is written. The
 * reading place then drifts against the writing one, so from time to time it leaps to a spot that
 * sounds alike, and a crossfade from the former place hides the seam.
 */
#include "engine/audio/PitchShifter.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace engine {

void PitchShifter::apply(float* stereo, int frames, double ratio) {
    ratio = std::clamp(ratio, 0.5, 2.);
    for (float* frame = stereo; frame < stereo + 2 * frames; frame += 2) {
        std::copy_n(frame, 2, &ring_[std::size_t(2 * (written_++ % kept))]);
        // At a ratio of 2 this shrinks by one each frame, at 0.5 it grows by a half.
        const double lag = double(written_) - place_;
        if (fadeLeft_ == 0 && (lag < leastLag || lag > mostLag)) {
            // Too close to the newest sample it leaps back, too far behind it leaps ahead.
            formerPlace_ = std::exchange(place_, placeLike(place_, lag < leastLag ? -1 : 1));
            fadeLeft_ = fadeLength;
        }
        const float former = float(fadeLeft_) / fadeLength;
        for (int channel = 0; channel < 2; ++channel)
            frame[channel] = std::lerp(sampleAt(place_, channel), sampleAt(formerPlace_, channel), former);
        place_ += ratio;
        formerPlace_ += ratio;
        fadeLeft_ = std::max(fadeLeft_ - 1, 0);
    }
}

float PitchShifter::sampleAt(double place, int channel) const {
    const auto index = std::int64_t(place);
    const auto at = [&](std::int64_t frame) { return ring_[std::size_t(2 * (frame % kept) + channel)]; };
    return std::lerp(at(index), at(index + 1), float(place - double(index)));
}

/// The leaps to choose from span a period of any tone above 75 Hz.
double PitchShifter::placeLike(double place, int direction) const {
    constexpr int shortestLeap = 900, longestLeap = 1500, compared = 400, stride = 8;
    double best = place;
    float leastDifference = std::numeric_limits<float>::max();
    for (int leap = shortestLeap; leap <= longestLeap; ++leap) {
        const double candidate = place + direction * leap;
        float difference = 0;
        for (int i = 0; i < compared; i += stride)
            difference += std::abs(sampleAt(place + i, 0) - sampleAt(candidate + i, 0));
        // On a tie the shorter leap stays, so in plain silence it is 900. Only the left side is
        // compared, and both sides leap together.
        if (difference >= leastDifference) continue;
        leastDifference = difference;
        best = candidate;
    }
    return best;
}

}  // namespace engine
