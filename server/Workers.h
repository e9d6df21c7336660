#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace server {

/// Some threads that take jobs from one queue.
class Workers {
public:
    Workers(int count, std::size_t longestQueue);

    /// False where too many wait already, or after `finish`.
    bool add(std::function<void()> job);
    /// Does the jobs that wait, and ends the threads.
    void finish();

private:
    void work(const std::stop_token& stop);

    std::mutex mutex_;
    std::condition_variable_any arrived_;
    std::deque<std::function<void()>> jobs_;
    std::size_t longestQueue_;
    std::vector<std::jthread> threads_;
};

}  // namespace server
