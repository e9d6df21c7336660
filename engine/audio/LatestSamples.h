#pragma once

#include <array>
#include <atomic>
#include <cstdint>

namespace engine {

/// Keeps the newest samples of the left side, for those who watch how loud it is.
class LatestSamples {
public:
    static constexpr std::size_t count = 256;

    /// On the sound thread.
    void take(const float* stereo, int frames) {
        for (int i = 0; i < frames; ++i)
            samples_[next_++ % count].store(stereo[2 * i], std::memory_order_relaxed);
    }
    /// From any thread, in no particular order.
    std::array<float, count> read() const {
        std::array<float, count> latest;
        for (std::size_t i = 0; i < count; ++i) latest[i] = samples_[i].load(std::memory_order_relaxed);
        return latest;
    }

private:
    std::array<std::atomic<float>, count> samples_{};
    std::size_t next_ = 0;
};

}  // namespace engine
