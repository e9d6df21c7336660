#pragma once

#include <functional>
#include <map>

#include "engine/audio/Audio.h"

namespace engine {

/// Holds back what is to be seen of a sound until that sound comes out.
class HeardCalls {
public:
    /// `heardAt` is a time of `audio().now()`. Calls for the same time keep their order.
    void add(double heardAt, std::function<void()> call) { waiting_.emplace(heardAt, std::move(call)); }
    void clear() { waiting_.clear(); }

    /// Once a frame.
    void callWhatIsHeard() {
        while (!waiting_.empty() && waiting_.begin()->first <= audio().now())
            waiting_.extract(waiting_.begin()).mapped()();
    }

private:
    std::multimap<double, std::function<void()>> waiting_;
};

}  // namespace engine
