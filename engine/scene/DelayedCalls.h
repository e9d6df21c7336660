#pragma once

#include <functional>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

class Component;

/// Functions of components that are to be called after a while of game time. They come also while
/// their object is switched off, and several of one function each have their turn.
class DelayedCalls {
public:
    void add(Component& component, double seconds, std::function<void()> call);
    void cancel(const Component& component);

    void beginFrame(double now) { now_ = now; }
    /// Makes the calls that are due, the earliest first.
    void step();

private:
    struct Call {
        Ref<Component> component;
        std::function<void()> make;
        double due;
    };

    std::vector<Call> calls_;  // the earliest last
    double now_ = 0;
};

}  // namespace engine
