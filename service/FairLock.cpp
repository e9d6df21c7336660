#include "service/FairLock.h"

namespace Kelvaro::Backend {

void FairLock::Knock::lock() {
    std::unique_lock lock(lock_.mutex_);
    Guest guest;
    lock_.waiting_.add(from_, &guest);
    if (!lock_.isTaken_) lock_.callNext();
    guest.called.wait(lock, [&] { return guest.isCalled; });
}

void FairLock::Knock::unlock() {
    const std::lock_guard lock(lock_.mutex_);
    lock_.callNext();
}

/// It goes from hand to hand, or whoever runs already would take it again.
void FairLock::callNext() {
    const auto next = waiting_.next();
    isTaken_ = next.has_value();
    if (!next) return;
    next->what->isCalled = true;
    next->what->called.notify_one();
}

}  // namespace Kelvaro::Backend
