#pragma once

#include <condition_variable>
#include <deque>
#include <thread>
#include <vector>

#include "engine/core/Service.h"
#include "engine/tasks/Task.h"

namespace engine {

/// The worker threads, and the way back from them to the main thread.
class Tasks : public Service<Tasks> {
public:
    /// When to go on with a frame: at once, or only when no worker has anything left to do. The
    /// latter makes every run the same, however busy the machine is.
    enum class Pace { Free, Settled };

    explicit Tasks(Pace pace = Pace::Free, int workers = 3);
    ~Tasks();

    void onWorker(std::function<void()> work);
    void onMainThread(std::function<void()> work);
    bool isMainThread() const { return std::this_thread::get_id() == mainThread_; }

    /// Runs what has been queued for the main thread. `now` is unscaled time in seconds.
    void step(double now);

    /// Runs until no worker and nobody on the main thread has anything left to do but wait for time
    /// to pass.
    void finish();

    /// Finishes after that much unscaled time; a negative one never ends.
    Task<void> delay(double seconds);

private:
    struct Delay {
        double due;
        Task<void> task;
    };

    void work();
    void settle();

    const Pace pace_;
    const std::thread::id mainThread_ = std::this_thread::get_id();
    std::vector<std::thread> workers_;
    std::mutex mutex_;
    std::condition_variable workArrived_, workEnded_;
    std::deque<std::function<void()>> forWorkers_;
    std::vector<std::function<void()>> forMainThread_;
    std::vector<Delay> delays_;
    double now_ = 0;
    int busy_ = 0;
    bool isEnding_ = false;
};

inline Tasks& tasks() { return Tasks::current(); }

/// Runs `work` on a worker thread. It must not touch scene objects or records.
template <class Work, class Result = Task<std::invoke_result_t<Work>>>
Result inBackground(Work&& work, CancelToken token = {}) {
    Result task;
    tasks().onWorker([task, token, guard = detail::orCancelled(task),
                      call = std::decay_t<Work>(std::forward<Work>(work))]() mutable {
        if (!token.isCancelled()) task.settle(call);
    });
    return task;
}

}  // namespace engine
