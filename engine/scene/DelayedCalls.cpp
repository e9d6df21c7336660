#include "engine/scene/DelayedCalls.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

namespace engine {

void DelayedCalls::add(Component& component, double seconds, std::function<void()> function) {
    constexpr double nextFrame = 1e-6;  // never in the step that asks for it
    const double due = now_ + std::max(seconds, nextFrame);
    // Of two that are due together, the one asked for first comes first.
    auto place = std::lower_bound(calls_.begin(), calls_.end(), due,
                                  [](const Call& call, double time) { return call.due > time; });
    calls_.insert(place, {&component, std::move(function), due});
}

void DelayedCalls::cancel(const Component& component) {
    std::erase_if(calls_, [&](auto& call) { return call.component == &component; });
}

void DelayedCalls::step() {
    // A call may add others or cancel those that are still to come.
    while (!calls_.empty() && calls_.back().due <= now_) {
        Call call = std::move(calls_.back());
        calls_.pop_back();
        if (!call.component) continue;
        try {
            call.make();
        } catch (const std::exception& error) {
            logException(call.component->classInfo().name + ", a delayed call", error);
        }
    }
}

}  // namespace engine
