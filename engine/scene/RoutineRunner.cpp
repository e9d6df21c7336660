#include "engine/scene/RoutineRunner.h"

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

namespace engine {

using For = Routine::Wait::For;

struct RoutineRunner::Running {
    std::uint32_t id;
    Ref<Component> owner;
    std::vector<Routine::Frame> frames;  // each waits for the next; the first one is owned here
    For waitsFor = For::Frame;
    double due = 0;
    bool isResuming = false;
    bool hasEnded = false;
    long waitsSince = 0;  // frame number

    ~Running() {
        if (!frames.empty()) frames.front().destroy();
    }
};

RoutineRunner::RoutineRunner() = default;
RoutineRunner::~RoutineRunner() = default;

RoutineHandle RoutineRunner::start(Component& owner, Routine routine) {
    auto& running = *running_.emplace_back(std::make_unique<Running>());
    const RoutineHandle handle{running.id = ++lastId_};
    running.owner = &owner;
    running.frames.push_back(routine.release());
    ++depth_;
    advance(running);
    --depth_;
    sweep();
    return handle;
}

/// A routine that stops itself runs on to its next wait.
void RoutineRunner::stop(RoutineHandle routine) {
    for (auto& running : running_)
        if (running->id == routine.id) running->hasEnded = hasEnded_ = true;
    sweep();
}

void RoutineRunner::stopAll(const Component& owner) {
    for (auto& running : running_)
        if (running->owner == &owner) running->hasEnded = hasEnded_ = true;
    sweep();
}

bool RoutineRunner::isRunning(RoutineHandle routine) const {
    for (auto& running : running_)
        if (running->id == routine.id) return !running->hasEnded;
    return false;
}

void RoutineRunner::beginFrame(double now) {
    now_ = now;
    ++frame_;
}

void RoutineRunner::frameStep() { step(For::Frame); }
void RoutineRunner::fixedStep() { step(For::FixedStep); }
void RoutineRunner::endOfFrame() { step(For::EndOfFrame); }

/// In a frame step all that wait for the frame, for a time or for a condition have their turn.
void RoutineRunner::step(For what) {
    ++depth_;
    const std::size_t count = running_.size();
    for (std::size_t i = 0; i < count; ++i) {
        Running& running = *running_[i];
        if (!running.owner) running.hasEnded = hasEnded_ = true;  // begun by its owner's last words
        const bool hasTurn =
            what == For::Frame ? running.waitsFor <= For::Condition : running.waitsFor == what;
        if (!hasTurn || running.hasEnded || running.isResuming || !isDue(running)) continue;
        if (!running.hasEnded) advance(running);  // its condition may have stopped it
    }
    --depth_;
    sweep();
}

bool RoutineRunner::isDue(const Running& running) const {
    switch (running.waitsFor) {
        case For::Frame:
            return running.waitsSince < frame_;
        case For::Seconds:
            return running.waitsSince < frame_ && now_ >= running.due;
        case For::Condition:
            try {
                return running.frames.back().promise().wait.condition();
            } catch (const std::exception& error) {
                logException(running.owner->classInfo().name + ", a routine's condition", error);
                return true;
            }
        default:
            return true;
    }
}

/// Runs until the next wait that takes time; whoever waited for an inner routine goes on at once.
void RoutineRunner::advance(Running& running) {
    running.isResuming = true;
    try {
        while (!running.frames.empty()) {
            Routine::Frame frame = running.frames.back();
            frame.resume();
            if (frame.done()) {
                if (running.frames.size() == 1) running.hasEnded = hasEnded_ = true;
                if (running.hasEnded) break;
                running.frames.pop_back();
            } else if (running.hasEnded) {
                break;
            } else if (frame.promise().wait.what == For::Routine) {
                running.frames.push_back(frame.promise().inner);
            } else {
                suspend(running);
                break;
            }
        }
    } catch (const std::exception& error) {
        running.hasEnded = hasEnded_ = true;
        logException(running.owner->classInfo().name + ", a routine", error);
    }
    running.isResuming = false;
}

void RoutineRunner::suspend(Running& running) {
    const Routine::Wait& wait = running.frames.back().promise().wait;
    running.waitsFor = wait.what;
    running.due = now_ + wait.seconds;
    running.waitsSince = frame_;
}

void RoutineRunner::sweep() {
    if (depth_ > 0 || !hasEnded_) return;
    // An ended routine's locals may stop or start others while they are destroyed.
    hasEnded_ = false;
    std::vector<std::unique_ptr<Running>> ended;
    std::erase_if(running_, [&](auto& running) {
        if (!running->hasEnded) return false;
        ended.push_back(std::move(running));
        return true;
    });
}

}  // namespace engine
