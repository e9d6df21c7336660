#pragma once

#include <array>
#include <cstdint>

namespace engine {

/// Makes sound higher or lower and leaves its length. It reads what has just come in at another pace,
/// and whenever it has fallen behind or caught up, goes on from a place where the wave looks the same.
/// What comes out is 10 to 50 ms late.
class PitchShifter {
public:
    /// In place. A `ratio` of 2 is an octave up; it is kept between half and double.
    void apply(float* stereo, int frames, double ratio);

private:
    static constexpr int kept = 4096, fadeLength = 256;
    static constexpr int leastLag = 512, mostLag = 2300;

    float sampleAt(double place, int channel) const;
    double placeLike(double place, int direction) const;

    std::array<float, 2 * kept> ring_{};
    std::int64_t written_ = kept;
    double place_ = kept - (leastLag + mostLag) / 2, formerPlace_ = 0;
    int fadeLeft_ = 0;
};

}  // namespace engine
