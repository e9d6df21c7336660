#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Routine.h"

namespace engine {

class Component;

/// Steps the routines of all components.
class RoutineRunner {
public:
    RoutineRunner();
    ~RoutineRunner();

    /// Runs it to its first wait.
    RoutineHandle start(Component& owner, Routine routine);
    void stop(RoutineHandle routine);
    void stopAll(const Component& owner);
    bool isRunning(RoutineHandle routine) const;

    /// `now` is game time in seconds.
    void beginFrame(double now);
    void frameStep();
    void fixedStep();
    void endOfFrame();

private:
    struct Running;

    void step(Routine::Wait::For what);
    void advance(Running& running);
    void suspend(Running& running);
    bool isDue(const Running& running) const;
    void sweep();

    std::vector<std::unique_ptr<Running>> running_;
    double now_ = 0;
    long frame_ = 0;
    std::uint32_t lastId_ = 0;
    int depth_ = 0;
    bool hasEnded_ = false;
};

}  // namespace engine
