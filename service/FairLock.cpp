#include "service/FairLock.h"

namespace engine {

void FairLock::Knock::lock() {
    std::unique_lock lock(lock_.mutex_);
    if (!std::exchange(lock_.isTaken_, true)) {
        lock_.last_ = from_;
        return;
    }
    Guest guest;
    lock_.waiting_[from_].push_back(&guest);
    guest.called.wait(lock, [&] { return guest.isCalled; });
}

/// It goes from hand to hand, or whoever runs already would take it again.
void FairLock::Knock::unlock() {
    const std::lock_guard lock(lock_.mutex_);
    auto& waiting = lock_.waiting_;
    if (waiting.empty()) {
        lock_.isTaken_ = false;
        return;
    }
    auto next = waiting.upper_bound(lock_.last_);
    if (next == waiting.end()) next = waiting.begin();
    lock_.last_ = next->first;
    Guest& guest = *next->second.front();
    next->second.pop_front();
    if (next->second.empty()) waiting.erase(next);
    guest.isCalled = true;
    guest.called.notify_one();
}

}  // namespace engine
