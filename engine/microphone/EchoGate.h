#pragma once

#include <array>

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
    float heard_ = 0, left_ = 0;
};

}  // namespace engine
