/*
 * Keeps questions for news by the nodes they ask about, and runs their callbacks when something
 * there changes or they have waited long enough. While a guest is between enter and wait, a change
 * only sets isCalled, and wait then calls it at once. One mutex guards the guests and the index of
 * nodes, which point at each other by iterator.
 */
#include "service/http/WaitingRoom.h"

#include <algorithm>
#include <set>

#include "engine/cloud/CloudValues.h"

namespace Kelvaro::Backend {

WaitingRoom::Seat WaitingRoom::enter(const std::vector<engine::CloudPath>& nodes) {
    const std::set<engine::CloudPath> each(nodes.begin(), nodes.end());
    const std::lock_guard lock(mutex_);
    // The time is taken under the lock, so guests_ stays sorted by age and callOlderThan can stop
    // at the first guest that is too young.
    const Seat seat = guests_.insert(guests_.end(), {std::chrono::steady_clock::now()});
    for (const engine::CloudPath& node : each) seat->nodes.push_back(nodes_.emplace(node, seat));
    return seat;
}

void WaitingRoom::wait(Seat seat, std::function<void()> onCall) {
    std::unique_lock lock(mutex_);
    seat->onCall = std::move(onCall);
    if (seat->isCalled) call({seat}, std::move(lock));
}

void WaitingRoom::leave(Seat seat) {
    const std::lock_guard lock(mutex_);
    remove(seat);
}

void WaitingRoom::remove(Seat seat) {
    // Needs the lock. The index entries go first, as their iterators are stored in the guest.
    for (const auto node : seat->nodes) nodes_.erase(node);
    guests_.erase(seat);
}

/// However many changes there are in a node and around it, it is looked at once for each of the two.
void WaitingRoom::callFor(const std::vector<engine::CloudPath>& changed) {
    const std::set<engine::CloudPath> paths(changed.begin(), changed.end());
    std::set<engine::CloudPath> around;
    for (engine::CloudPath above : paths)
        while (!above.empty()) {
            above.pop_back();
            // A node that is there already has brought those above it: after a/b/c, a change in
            // a/b/d stops at a/b.
            if (!around.insert(above).second) break;
        }

    std::unique_lock lock(mutex_);
    std::vector<Seat> meant;
    const auto note = [&](const Nodes::value_type& node) {
        // A guest may wait at several of these nodes but must be in the list once, as its seat is
        // erased when it is called.
        if (!std::exchange(node.second->isCalled, true)) meant.push_back(node.second);
    };
    auto node = nodes_.begin();
    for (const engine::CloudPath& path : paths) {
        // What lies in a node follows it, so this one may have been passed with another.
        if (node != nodes_.end() && node->first < path) node = nodes_.lower_bound(path);
        for (; node != nodes_.end() && engine::isWithin(node->first, path); ++node) note(*node);
    }
    for (const engine::CloudPath& path : around) {
        const auto [first, last] = nodes_.equal_range(path);
        std::for_each(first, last, note);
    }
    call(meant, std::move(lock));
}

void WaitingRoom::callOlderThan(double seconds) {
    const auto latest = std::chrono::steady_clock::now() - std::chrono::duration<double>(seconds);
    std::unique_lock lock(mutex_);
    std::vector<Seat> meant;
    for (Seat seat = guests_.begin(); seat != guests_.end() && seat->since <= latest; ++seat) {
        seat->isCalled = true;
        meant.push_back(seat);
    }
    call(meant, std::move(lock));
}

/// Whoever is still looking will find that they have been called.
void WaitingRoom::call(const std::vector<Seat>& meant, std::unique_lock<std::mutex> lock) {
    std::vector<std::function<void()>> calls;
    for (const Seat seat : meant) {
        if (!seat->onCall) continue;
        calls.push_back(std::move(seat->onCall));
        remove(seat);
    }
    // A callback may take other locks or come back into the room, so none runs under this one.
    lock.unlock();
    for (auto& onCall : calls) onCall();
}

}  // namespace Kelvaro::Backend
