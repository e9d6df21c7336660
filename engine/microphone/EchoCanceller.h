#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "engine/audio/PlayedSound.h"
#include "engine/microphone/EchoGate.h"

struct SpeexEchoState_;

namespace engine {

/// Takes the app's own sound out of what a microphone hears, one channel at the mixer's rate. A filter
/// learns within some seconds how the room returns what is played, up to 300 ms late; a gate shuts out
/// what that leaves. Made on the main thread, used on the capture thread.
class EchoCanceller {
public:
    static constexpr int blockFrames = EchoGate::blockFrames;

    explicit EchoCanceller(const PlayedSound& played);

    /// `samples` end now. `take` gets each block that they complete.
    template <class Take>
    void process(std::span<const float> samples, Take&& take) {
        keepInStep(std::ssize(samples));
        for (const float sample : samples)
            if (add(sample)) take(cleanBlock());
    }

private:
    using Block = std::array<std::int16_t, blockFrames>;

    void keepInStep(std::int64_t coming);
    /// True when the block is full.
    bool add(float sample);
    std::span<const float> cleanBlock();
    void giveBack(Block& left);

    const PlayedSound& played_;
    std::optional<std::int64_t> next_;  // the played sample that goes with the next one heard
    std::shared_ptr<SpeexEchoState_> filter_;
    EchoGate gate_;
    Block heard_{}, reference_{};
    std::size_t filled_ = 0;
    float echoShare_ = 1;  // of what the filter calls echo, that is taken out
    std::array<float, blockFrames> clean_{};
};

}  // namespace engine
