#include "engine/audio/SoundCalls.h"

#include <algorithm>

namespace engine {

void SoundCalls::send() {
    // What finds no room goes with the next frame.
    const std::size_t count = std::min(waiting_.size(), std::size_t(room - (sent_ - done())));
    for (std::size_t i = 0; i < count; ++i) calls_[sent_++ % room] = waiting_[i];
    waiting_.erase(waiting_.begin(), waiting_.begin() + std::ptrdiff_t(count));
    visible_.store(sent_, std::memory_order_release);
}

void SoundCalls::run() {
    const std::uint64_t end = visible_.load(std::memory_order_acquire);
    for (std::uint64_t next = done(); next < end; ++next) {
        calls_[next % room]();
        done_.store(next + 1, std::memory_order_release);
    }
}

}  // namespace engine
