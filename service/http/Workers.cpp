#include "service/http/Workers.h"

namespace server {

Workers::Workers(int count, std::size_t longestQueue)
    : longestQueue_(longestQueue), mostForOne_(count * 3 / 4) {
    for (int i = 0; i < count; ++i) threads_.emplace_back([this](std::stop_token stop) { work(stop); });
}

bool Workers::add(const std::string& origin, std::function<void()> job) {
    const std::lock_guard lock(mutex_);
    if (waiting_ >= longestQueue_) return false;
    auto& queue = customers_[origin].waiting;
    if (queue.size() >= longestQueue_ / 2) return false;
    queue.push_back(std::move(job));
    ++waiting_;
    arrived_.notify_one();
    return true;
}

void Workers::finish() {
    {
        const std::lock_guard lock(mutex_);
        longestQueue_ = 0;
    }
    threads_.clear();
}

/// Whoever comes after the last one and may be served.
Workers::Customers::iterator Workers::next() {
    auto found = customers_.upper_bound(last_);
    for (std::size_t i = 0; i < customers_.size(); ++i, ++found) {
        if (found == customers_.end()) found = customers_.begin();
        if (!found->second.waiting.empty() && found->second.beingServed < mostForOne_) return found;
    }
    return customers_.end();
}

void Workers::work(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (arrived_.wait(lock, stop, [this] { return next() != customers_.end(); })) {
        const auto customer = next();
        last_ = customer->first;
        const auto job = std::move(customer->second.waiting.front());
        customer->second.waiting.pop_front();
        --waiting_;
        ++customer->second.beingServed;
        lock.unlock();
        job();
        lock.lock();
        if (--customer->second.beingServed == 0 && customer->second.waiting.empty())
            customers_.erase(customer);
        // One that had to let others go first may be served now.
        arrived_.notify_one();
    }
}

}  // namespace server
