#pragma once

#include <array>
#include <cstddef>

namespace engine {

/// Tells, block by block, what of the microphone's sound is the echo of what is played, and what isn't.
/// Powers are mean squares.
class EchoGate {
public:
    static constexpr int blockFrames = 256;

    /// First for each block. How much of it an echo filter may learn from, from 0 to 1: less than all where
    /// it is far too loud for an echo. The filter would build the child's notes from the band's, since they
    /// go together, and take them out.
    float partToLearnFrom(float played, float heard);
    /// Whether what the filter has left is more than the rest of the echo. That rest is faint, but as
    /// tuneful as the music, and a pitch tracker would follow it.
    bool passes(float played, float heard, float left);

private:
    void follow(float played);

    std::array<float, 52> recent_{};  // played, over the filter's 300 ms
    std::size_t newest_ = 0;
    float ringing_ = 0;   // the loudest that may still be on its way, or sound in the room
    float quietest_ = 1;  // heard for what is ringing: between the child's own sounds only the echo is left
    float left_ = 0;
    // Means over some seconds in which the app was playing.
    float meanPlayed_ = 0, meanEcho_ = 0;
    float secondsLearned_ = 0;
};

}  // namespace engine
