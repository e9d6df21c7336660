#pragma once

#include <vector>

#include "engine/core/Describe.h"

namespace engine {

class Component;

/// Operations of components that are to be called by name after a while of game time. They come
/// also while their object is switched off, and several of one name each have their turn.
class DelayedCalls {
public:
    void add(Component& component, std::string_view operation, double seconds, Value value);
    void cancel(const Component& component);
    void cancel(const Component& component, std::string_view operation);

    void beginFrame(double now) { now_ = now; }
    /// Makes the calls that are due, the earliest first.
    void step();

private:
    struct Call {
        Ref<Component> component;
        const OperationInfo* operation;
        Value value;
        double due;
    };

    std::vector<Call> calls_;  // the earliest last
    double now_ = 0;
};

}  // namespace engine
