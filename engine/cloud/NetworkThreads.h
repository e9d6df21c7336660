#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <thread>

#include "engine/tasks/Task.h"

namespace engine {

/// A thread for each piece of work that waits for the network, so that the workers stay free for pictures
/// and saves. When this goes, all are told to stop, and are waited for. For the main thread only.
class NetworkThreads {
public:
    ~NetworkThreads();

    /// Gives what tells the work to stop.
    std::stop_source start(std::function<void(std::stop_token)> work);

    /// The same for work with a result.
    template <class Work>
    auto run(Work work, std::stop_source* stopper = nullptr) {
        const Task<std::invoke_result_t<Work, std::stop_token>> task;
        const std::stop_source started = start([task, work = std::move(work)](std::stop_token stop) {
            task.settle([&] { return work(stop); });
        });
        if (stopper) *stopper = started;
        return task;
    }

private:
    struct Thread {
        std::atomic<bool> isOver = false;
        std::jthread thread;
    };
    std::list<Thread> threads_;
};

}  // namespace engine
