#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

namespace engine {

/// The last seconds that went to the loudspeaker, both sides as one. Samples are counted from the
/// start, the silence of a pause too.
class PlayedSound {
public:
    static constexpr std::int64_t kept = 1 << 17;

    /// On the sound thread.
    void take(const float* stereo, int frames) {
        const std::int64_t first = count();
        for (int i = 0; i < frames; ++i)
            ring_[std::size_t((first + i) % kept)].store((stereo[2 * i] + stereo[2 * i + 1]) / 2,
                                                         std::memory_order_relaxed);
        count_.store(first + frames, std::memory_order_release);
    }

    // From any thread.

    std::int64_t count() const { return count_.load(std::memory_order_acquire); }
    /// One of the last `kept`; before the first there was silence.
    float at(std::int64_t index) const {
        return index < 0 ? 0 : ring_[std::size_t(index % kept)].load(std::memory_order_relaxed);
    }

private:
    std::vector<std::atomic<float>> ring_ = std::vector<std::atomic<float>>(kept);
    std::atomic<std::int64_t> count_ = 0;
};

}  // namespace engine
