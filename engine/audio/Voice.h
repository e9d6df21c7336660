#pragma once

#include <atomic>
#include <cstdint>

#include "engine/audio/LatestSamples.h"

namespace engine {

/// Something that sounds: a clip being played, and whatever else makes samples, such as a
/// synthesizer. `Mixer::add` lets it be heard.
class Voice {
public:
    virtual ~Voice() = default;

    /// Writes stereo samples from -1 to 1 over `out`, which is silent before. `now` counts the
    /// samples mixed before the first of them. Runs on the sound thread, where nothing may wait,
    /// lock, allocate or free; whoever changes the voice sends it a call through the mixer.
    virtual void mix(float* out, int frames, std::int64_t now) = 0;

    /// On the main thread, each frame, for what takes longer.
    virtual void feed() {}

    /// From any thread. The mixer then lets go of it.
    void end() { hasEnded_.store(true, std::memory_order_release); }
    bool hasEnded() const { return hasEnded_.load(std::memory_order_acquire); }

    /// What it gave last, before the volume of its group.
    LatestSamples latest;

private:
    std::atomic<bool> hasEnded_ = false;
};

}  // namespace engine
