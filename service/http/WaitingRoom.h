#pragma once

#include <chrono>
#include <functional>
#include <list>
#include <map>
#include <mutex>

#include "engine/cloud/CloudBackend.h"

namespace Kelvaro::Backend {

/// Where questions for news wait until one of their nodes changes. A question takes its seat before it looks
/// at the database, so that no change falls between the look and the wait.
class WaitingRoom {
    struct Guest;

public:
    using Seat = std::list<Guest>::iterator;

    /// `wait` or `leave` has to follow.
    Seat enter(const std::vector<engine::CloudPath>& nodes);
    /// `onCall` runs once, on the thread that brings the change; at once where that has come already.
    void wait(Seat seat, std::function<void()> onCall);
    void leave(Seat seat);

    void callFor(const std::vector<engine::CloudPath>& changed);
    void callOlderThan(double seconds);

private:
    // Strangers may wait for many nodes, so a change doesn't go through them all.
    using Nodes = std::multimap<engine::CloudPath, Seat>;

    struct Guest {
        std::chrono::steady_clock::time_point since;
        std::vector<Nodes::iterator> nodes;
        bool isCalled = false;
        std::function<void()> onCall;  // none: it is still looking
    };

    void remove(Seat seat);
    void call(const std::vector<Seat>& meant, std::unique_lock<std::mutex> lock);

    std::mutex mutex_;
    std::list<Guest> guests_;  // who has come first is first
    Nodes nodes_;
};

}  // namespace Kelvaro::Backend
