#include "engine/tasks/Tasks.h"

#include <limits>

#include "engine/core/Log.h"

namespace engine {

void detail::onMainThread(std::function<void()> work) {
    // A task may finish while the app is closing; nobody waits for it any more.
    if (Tasks::exists()) tasks().onMainThread(std::move(work));
}

void detail::reportUnhandled(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        logException("unhandled", exception);
    } catch (...) {
        logError("unhandled: an unknown error");
    }
}

Tasks::Tasks(Pace pace, int workers) : pace_(pace) {
    for (int i = 0; i < workers; ++i) workers_.emplace_back([this] { work(); });
}

Tasks::~Tasks() {
    std::deque<std::function<void()>> dropped;  // without the lock: it tells whoever waits for it
    {
        std::lock_guard lock(mutex_);
        isEnding_ = true;
        dropped.swap(forWorkers_);
    }
    dropped.clear();
    workArrived_.notify_all();
    for (std::thread& worker : workers_) worker.join();
    for (Delay& delay : delays_) delay.task.state()->cancel();
    // Whoever waited is let go; others may have waited for them.
    while (!forMainThread_.empty()) std::exchange(forMainThread_, {}).clear();
}

void Tasks::onWorker(std::function<void()> work) {
    {
        std::lock_guard lock(mutex_);
        forWorkers_.push_back(std::move(work));
    }
    workArrived_.notify_one();
}

void Tasks::onMainThread(std::function<void()> work) {
    std::lock_guard lock(mutex_);
    forMainThread_.push_back(std::move(work));
}

void Tasks::work() {
    std::unique_lock lock(mutex_);
    while (true) {
        workArrived_.wait(lock, [this] { return isEnding_ || !forWorkers_.empty(); });
        if (isEnding_) return;
        auto work = std::move(forWorkers_.front());
        forWorkers_.pop_front();
        ++busy_;
        lock.unlock();
        work();
        work = nullptr;
        lock.lock();
        --busy_;
        workEnded_.notify_all();
    }
}

void Tasks::settle() {
    std::unique_lock lock(mutex_);
    workEnded_.wait(lock, [this] { return busy_ == 0 && forWorkers_.empty(); });
}

void Tasks::step(double now) {
    now_ = now;
    if (pace_ == Pace::Settled) settle();
    // Without fear of what a finished delay adds: it is due in a later frame.
    for (std::size_t i = 0; i < delays_.size(); ++i)
        if (delays_[i].due <= now) delays_[i].task.state()->complete({});
    std::erase_if(delays_, [&](auto& delay) { return delay.due <= now; });

    std::vector<std::function<void()>> queued;
    {
        std::lock_guard lock(mutex_);
        queued.swap(forMainThread_);
    }
    for (auto& work : queued) {
        try {
            work();
        } catch (const std::exception& error) {
            logException("a task on the main thread", error);
        }
    }
}

void Tasks::finish() {
    constexpr int mostRounds = 1000;  // work that goes on for ever is not waited for
    for (int i = 0; i < mostRounds; ++i) {
        settle();
        if (std::lock_guard lock(mutex_); forMainThread_.empty()) return;
        step(now_);
    }
}

Task<void> Tasks::delay(double seconds) {
    Task<void> task;
    const double never = std::numeric_limits<double>::infinity();
    delays_.push_back({seconds < 0 ? never : now_ + seconds, task});
    return task;
}

}  // namespace engine
