#include "service/http/WaitingRoom.h"

#include <algorithm>

#include "engine/cloud/CloudValues.h"

namespace Kelvaro::Backend {

WaitingRoom::Seat WaitingRoom::enter(std::vector<engine::CloudPath> nodes) {
    const std::lock_guard lock(mutex_);
    return guests_.insert(guests_.end(), {std::move(nodes), std::chrono::steady_clock::now()});
}

void WaitingRoom::wait(Seat seat, std::function<void()> onCall) {
    std::unique_lock lock(mutex_);
    if (!seat->isCalled) {
        seat->onCall = std::move(onCall);
        return;
    }
    guests_.erase(seat);
    lock.unlock();
    onCall();
}

void WaitingRoom::leave(Seat seat) {
    const std::lock_guard lock(mutex_);
    guests_.erase(seat);
}

void WaitingRoom::callFor(const std::vector<engine::CloudPath>& changed) {
    call([&](const Guest& guest) {
        return std::ranges::find_first_of(guest.nodes, changed, engine::overlap) != guest.nodes.end();
    });
}

void WaitingRoom::callOlderThan(double seconds) {
    const auto latest = std::chrono::steady_clock::now() - std::chrono::duration<double>(seconds);
    call([&](const Guest& guest) { return guest.since <= latest; });
}

void WaitingRoom::call(const std::function<bool(const Guest&)>& isMeant) {
    std::list<Guest> called;
    {
        const std::lock_guard lock(mutex_);
        for (auto next = guests_.begin(); next != guests_.end();) {
            const auto guest = next++;
            guest->isCalled |= isMeant(*guest);
            if (guest->isCalled && guest->onCall) called.splice(called.end(), guests_, guest);
        }
    }
    for (const Guest& guest : called) guest.onCall();
}

}  // namespace Kelvaro::Backend
