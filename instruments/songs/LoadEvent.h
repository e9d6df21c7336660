#pragma once

#include <utility>

#include "engine/core/Event.h"

namespace Kelvaro {

/// Tells that a song was loaded. It can be told again for those who came too late, and still no
/// listener hears twice of one load.
class LoadEvent : private engine::Event<> {
public:
    int connect(Listener listener) { return Event::connect(onceALoad(std::move(listener))); }
    int connect(const engine::Object& owner, Listener listener) {
        return Event::connect(owner, onceALoad(std::move(listener)));
    }
    using Event::disconnect;

    void operator()() {
        ++loads_;
        tellLatecomers();
    }
    void tellLatecomers() { Event::operator()(); }

private:
    Listener onceALoad(Listener listener) {
        return [this, tell = std::move(listener), heard = 0]() mutable {
            if (std::exchange(heard, loads_) != loads_) tell();
        };
    }

    int loads_ = 0;
};

}  // namespace Kelvaro
