#pragma once

#include <array>
#include <cstddef>

namespace engine {

/// Tells, block by block, whether what an echo filter has left is more than the rest of the echo. That
/// rest is faint, but as tuneful as the music, and a pitch tracker would follow it.
class EchoGate {
public:
    static constexpr int blockFrames = 256;

    /// Mean squares of one block.
    struct Powers {
        float played, heard, left;
    };

    bool passes(const Powers& block);

private:
    float playedLately(float played);

    std::array<float, 52> recent_{};  // played, over the filter's 300 ms
    std::size_t newest_ = 0;
    float ringing_ = 0;
    float left_ = 0;
    // Means over some seconds in which the app was playing.
    float meanPlayed_ = 0, meanEcho_ = 0;
    float secondsLearned_ = 0;
};

}  // namespace engine
