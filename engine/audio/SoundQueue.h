#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <optional>

namespace engine {

/// Takes values from one thread to one other, in order. Neither waits, locks or allocates, so
/// either may be a sound device's.
template <class T, std::size_t room>
class SoundQueue {
public:
    // On the thread that gives.

    /// False when there is no room. The other thread sees nothing of it before `send`.
    bool add(const T& value) {
        if (added_ - taken() == room) return false;
        values_[added_++ % room] = value;
        return true;
    }
    /// All that has been added arrives together.
    void send() { sent_.store(added_, std::memory_order_release); }
    std::uint64_t added() const { return added_; }

    // On the thread that takes.

    /// The oldest, which stays until `pop`; none when nothing has arrived.
    T* front() {
        return taken() < sent_.load(std::memory_order_acquire) ? &values_[taken() % room] : nullptr;
    }
    void pop() { taken_.store(taken() + 1, std::memory_order_release); }
    std::optional<T> take() {
        const T* oldest = front();
        if (!oldest) return std::nullopt;
        std::optional<T> value = *oldest;
        pop();
        return value;
    }
    void clear() { taken_.store(sent_.load(std::memory_order_acquire), std::memory_order_release); }

    /// On either thread: how many are through.
    std::uint64_t taken() const { return taken_.load(std::memory_order_acquire); }

private:
    std::array<T, room> values_{};
    std::uint64_t added_ = 0;
    std::atomic<std::uint64_t> sent_ = 0, taken_ = 0;
};

}  // namespace engine
