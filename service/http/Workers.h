#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace server {

/// Some threads that take jobs. Those who bring them take turns, and nobody gets all threads, so that much
/// work for one holds up no other.
class Workers {
public:
    Workers(int count, std::size_t longestQueue);

    /// False where too many wait already, or after `finish`.
    bool add(const std::string& origin, std::function<void()> job);
    /// Does the jobs that wait, and ends the threads.
    void finish();

private:
    struct Customer {
        std::deque<std::function<void()>> waiting;
        int beingServed = 0;
    };
    using Customers = std::map<std::string, Customer>;  // by origin

    void work(const std::stop_token& stop);
    Customers::iterator next();

    std::mutex mutex_;
    std::condition_variable_any arrived_;
    Customers customers_;
    std::string last_;  // whose turn it was
    std::size_t waiting_ = 0, longestQueue_;
    const int mostForOne_;
    std::vector<std::jthread> threads_;
};

}  // namespace server
