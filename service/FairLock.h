#pragma once

#include <condition_variable>
#include <mutex>

#include "service/Turns.h"

namespace Kelvaro::Backend {

/// A lock for which all take turns by where they come from.
class FairLock {
public:
    /// For std::unique_lock.
    class Knock {
    public:
        Knock(FairLock& lock, std::string from) : lock_(lock), from_(std::move(from)) {}

        void lock();
        void unlock();

    private:
        FairLock& lock_;
        const std::string from_;
    };

private:
    struct Guest {
        std::condition_variable called;
        bool isCalled = false;
    };

    void callNext();

    std::mutex mutex_;
    bool isTaken_ = false;
    Turns<Guest*> waiting_;
};

}  // namespace Kelvaro::Backend
