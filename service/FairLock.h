#pragma once

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <string>

namespace engine {

/// A lock for which all take turns by where they come from: whoever knocks most waits longest, and nobody
/// else waits for more than one turn of each other place.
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

    std::mutex mutex_;
    bool isTaken_ = false;
    std::string last_;  // whose turn it is or was
    std::map<std::string, std::deque<Guest*>> waiting_;
};

}  // namespace engine
