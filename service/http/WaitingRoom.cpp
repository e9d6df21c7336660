#include "service/http/WaitingRoom.h"

#include <algorithm>
#include <span>

#include "engine/cloud/CloudValues.h"

namespace Kelvaro::Backend {

namespace {

/// Whether one of the changes, which are sorted, can be one of this node. Strangers may wait for many nodes,
/// so none is compared with each change.
bool hasChanged(const engine::CloudPath& node, const std::vector<engine::CloudPath>& changed) {
    using Keys = std::span<const std::string>;
    const auto isBefore = [](const engine::CloudPath& path, Keys keys) {
        return std::ranges::lexicographical_compare(path, keys);
    };
    const auto first = std::lower_bound(changed.begin(), changed.end(), Keys(node), isBefore);
    if (first != changed.end() && engine::isWithin(*first, node)) return true;
    for (std::size_t depth = 0; depth < node.size(); ++depth) {
        const Keys above(node.data(), depth);
        const auto found = std::lower_bound(changed.begin(), changed.end(), above, isBefore);
        if (found != changed.end() && std::ranges::equal(*found, above)) return true;
    }
    return false;
}

}  // namespace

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
    std::vector<engine::CloudPath> sorted = changed;
    std::ranges::sort(sorted);
    call([&](const Guest& guest) {
        return std::ranges::any_of(guest.nodes, [&](auto& node) { return hasChanged(node, sorted); });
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
