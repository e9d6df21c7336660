#pragma once

#include <array>
#include <cstddef>

namespace engine {

/// Tells, block by block, what of the microphone's sound is the echo of what is played, and what isn't.
/// Powers are mean squares.
class EchoGate {
public:
    static constexpr int blockFrames = 256;

    /// First for each block. With headphones there is no echo to be taken out, and a filter that looks for
    /// one would build the child's notes from the band's, since they go together, and take those out.
    bool returnsNothing(float played, float heard);
    /// The loudest echo there can be now. A filter that would take out more has built the child's own notes
    /// from the band's.
    float mostReturned() const;
    /// Whether what the filter has left is more than the rest of the echo. That rest is faint, but as
    /// tuneful as the music, and a pitch tracker would follow it.
    bool passes(float played, float heard, float left);

private:
    void follow(float played);

    std::array<float, 52> recent_{};  // played, over the filter's 300 ms
    std::size_t newest_ = 0;
    float ringing_ = 0;  // the loudest that may still be on its way, or sound in the room
    float heardLately_ = 0;
    float quietest_ = 1;  // of what is ringing: all that was heard between the child's own sounds
    float usual_ = 1;     // of what is ringing: what is heard while the child makes no sound
    float left_ = 0;
    // Means over some seconds in which the app was playing.
    float meanPlayed_ = 0, meanEcho_ = 0;
    float secondsLearned_ = 0;
};

}  // namespace engine
