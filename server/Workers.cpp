/*
 * Runs jobs from one bounded queue on a fixed number of threads, started in the order in which
 * they came.
 */
#include "server/Workers.h"

namespace server {

Workers::Workers(int count, std::size_t longestQueue) : longestQueue_(longestQueue) {
    for (int i = 0; i < count; ++i) threads_.emplace_back([this](std::stop_token stop) { work(stop); });
}

bool Workers::add(std::function<void()> job) {
    const std::lock_guard lock(mutex_);
    if (jobs_.size() >= longestQueue_) return false;
    jobs_.push_back(std::move(job));
    arrived_.notify_one();
    return true;
}

void Workers::finish() {
    {
        const std::lock_guard lock(mutex_);
        longestQueue_ = 0;
    }
    // Destroying a jthread asks it to stop and joins it. The wait in `work` still returns true
    // while jobs are left, so the queue is emptied first.
    threads_.clear();
}

void Workers::work(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (arrived_.wait(lock, stop, [&] { return !jobs_.empty(); })) {
        const auto job = std::move(jobs_.front());
        jobs_.pop_front();
        lock.unlock();
        job();
        lock.lock();
    }
}

}  // namespace server
