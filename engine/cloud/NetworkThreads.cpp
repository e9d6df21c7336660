/*
 * Runs each piece of work on a jthread of its own and clears away finished ones at the next start.
 */
#include "engine/cloud/NetworkThreads.h"

namespace engine {

NetworkThreads::~NetworkThreads() {
    // All are told to stop before the list joins the first, so they wind down side by side.
    for (Thread& each : threads_) each.thread.request_stop();
}

std::stop_source NetworkThreads::start(std::function<void(std::stop_token)> work) {
    threads_.remove_if([](const Thread& each) { return each.isOver.load(); });
    // A list never moves its elements, so the thread's reference to isOver stays valid while
    // others come and go.
    Thread& added = threads_.emplace_back();
    added.thread =
        std::jthread([&isOver = added.isOver, work = std::move(work)](std::stop_token stop) mutable {
            std::exchange(work, nullptr)(stop);
            isOver = true;
        });
    return added.thread.get_stop_source();
}

}  // namespace engine
