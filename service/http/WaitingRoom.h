#pragma once

#include <chrono>
#include <functional>
#include <list>
#include <mutex>

#include "engine/cloud/CloudBackend.h"

namespace Kelvaro::Backend {

/// Where questions for news wait until one of their nodes changes. A question takes its seat before it looks
/// at the database, so that no change falls between the look and the wait.
class WaitingRoom {
    struct Guest {
        std::vector<engine::CloudPath> nodes;
        std::chrono::steady_clock::time_point since;
        bool isCalled = false;
        std::function<void()> onCall;  // none: it is still looking
    };

public:
    using Seat = std::list<Guest>::iterator;

    /// `wait` or `leave` has to follow.
    Seat enter(std::vector<engine::CloudPath> nodes);
    /// `onCall` runs once, on the thread that brings the change; at once where that has come already.
    void wait(Seat seat, std::function<void()> onCall);
    void leave(Seat seat);

    void callFor(const std::vector<engine::CloudPath>& changed);
    void callOlderThan(double seconds);

private:
    void call(const std::function<bool(const Guest&)>& isMeant);

    std::mutex mutex_;
    std::list<Guest> guests_;
};

}  // namespace Kelvaro::Backend
