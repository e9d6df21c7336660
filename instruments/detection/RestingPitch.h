#pragma once

#include <cmath>
#include <utility>
#include <vector>

namespace Kelvaro {

/// Lets through what is sung and holds back talk, whose pitch moves on at once. What was held back until a
/// pitch had rested comes then.
class RestingPitch {
public:
    struct Sung {
        int midiNote, midiCents;
        double time;  // of the song
    };

    /// Each pitch that is heard, in semitones, and when, in seconds of the microphone's sound. Neither
    /// octaves nor the gaps in a soft voice interrupt it.
    void hear(double pitch, double now) {
        constexpr double longestGap = 0.6;
        // A note that is surely held may swing farther.
        const double farthest = last_ - since_ < 0.1 ? 0.35 : 0.6;
        if (now - last_ > longestGap || std::abs(std::remainder(pitch - pitch_, 12)) > farthest) {
            pitch_ = pitch;
            since_ = now;
            waiting_.clear();
        }
        last_ = now;
    }
    /// Those that count now.
    std::vector<Sung> take(const Sung& sung) {
        constexpr double shortest = 0.04;  // a soft hum is often lost again soon after that
        waiting_.push_back(sung);
        return last_ - since_ < shortest ? std::vector<Sung>() : std::exchange(waiting_, {});
    }

private:
    double pitch_ = 0, since_ = 0, last_ = 0;
    std::vector<Sung> waiting_;
};

}  // namespace Kelvaro
