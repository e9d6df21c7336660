/*
 * Runs jobs on a fixed set of threads, with limits on what one origin may have waiting and
 * running. One mutex guards the queue and the counts, and work runs without it.
 */
#include "service/http/Workers.h"

namespace Kelvaro::Backend {

Workers::Workers(int count, std::size_t longestQueue)
    : longestQueue_(longestQueue), mostForOne_(count * 3 / 4) {
    for (int i = 0; i < count; ++i) threads_.emplace_back([this](std::stop_token stop) { work(stop); });
}

void Workers::add(const std::string& origin, Job job) {
    const std::lock_guard lock(mutex_);
    // With 200 places, one origin may fill 100. The refusal runs under the lock, so it must not
    // add a job here.
    if (waiting_.count() >= longestQueue_ || waiting_.countFrom(origin) >= longestQueue_ / 2)
        return job.refuse();
    waiting_.add(origin, std::move(job));
    arrived_.notify_one();
}

void Workers::finish() {
    {
        const std::lock_guard lock(mutex_);
        longestQueue_ = 0;
        while (const auto turn = waiting_.next()) turn->what.refuse();
    }
    // Outside the lock, because clearing stops and joins the threads, and they need the mutex to
    // end.
    threads_.clear();
}

void Workers::work(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    const auto mayGo = [this](const std::string& origin) {
        const auto served = beingServed_.find(origin);
        return served == beingServed_.end() || served->second < mostForOne_;
    };
    std::optional<Turns<Job>::Turn> turn;
    while (arrived_.wait(lock, stop, [&] { return (turn = waiting_.next(mayGo)).has_value(); })) {
        ++beingServed_[turn->from];
        lock.unlock();
        turn->what.work();
        // What the job holds is let go before the lock is taken again.
        turn->what = {};
        lock.lock();
        if (--beingServed_[turn->from] == 0) beingServed_.erase(turn->from);
        // One that had to let others go first may be served now.
        arrived_.notify_one();
    }
}

}  // namespace Kelvaro::Backend
