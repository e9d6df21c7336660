#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <type_traits>
#include <vector>

#include "engine/audio/SoundQueue.h"

namespace engine {

/// A call on its way to the sound thread. It carries its values in itself, so that nothing has to
/// be allocated or freed there.
class SoundCall {
public:
    SoundCall() = default;
    template <class Call>
    SoundCall(const Call& call) {
        static_assert(std::is_trivially_copyable_v<Call> && sizeof(Call) <= sizeof(values_));
        new (values_) Call(call);
        run_ = [](void* values) { (*static_cast<Call*>(values))(); };
    }
    void operator()() { run_(values_); }

private:
    void (*run_)(void*) = nullptr;
    alignas(std::max_align_t) std::byte values_[48];
};

/// Takes calls from the main thread to the sound thread without a lock.
class SoundCalls {
public:
    // On the main thread.

    void add(const SoundCall& call) { waiting_.push_back(call); }
    /// Sends what has been added: the sound thread runs all of it before it mixes on, so that
    /// sounds started in one frame start on one sample.
    void send();
    /// Grows with each call. One is through when `done` has reached what this was after adding it.
    std::uint64_t added() const { return calls_.added() + waiting_.size(); }
    std::uint64_t done() const { return calls_.taken(); }

    // On the sound thread.

    void run();

private:
    std::vector<SoundCall> waiting_;
    SoundQueue<SoundCall, 1024> calls_;
};

}  // namespace engine
