#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "service/Turns.h"

namespace Kelvaro::Backend {

/// Some threads that take jobs. Those who bring them take turns, and nobody gets all threads, so that much
/// work for one holds up no other.
class Workers {
public:
    struct Job {
        std::function<void()> work;
        std::function<void()> refuse;  // in its place, where too many wait already or the threads end
    };

    Workers(int count, std::size_t longestQueue);

    void add(const std::string& origin, Job job);
    /// Refuses the jobs that nobody has begun, and ends the threads.
    void finish();

private:
    void work(const std::stop_token& stop);

    std::mutex mutex_;
    std::condition_variable_any arrived_;
    Turns<Job> waiting_;
    std::map<std::string, int> beingServed_;  // by origin
    std::size_t longestQueue_;
    const int mostForOne_;
    std::vector<std::jthread> threads_;
};

}  // namespace Kelvaro::Backend
