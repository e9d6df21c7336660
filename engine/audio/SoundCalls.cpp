#include "engine/audio/SoundCalls.h"

namespace engine {

void SoundCalls::send() {
    // What finds no room goes with the next frame.
    auto next = waiting_.begin();
    while (next != waiting_.end() && calls_.add(*next)) ++next;
    waiting_.erase(waiting_.begin(), next);
    calls_.send();
}

void SoundCalls::run() {
    while (SoundCall* call = calls_.front()) {
        (*call)();
        calls_.pop();
    }
}

}  // namespace engine
