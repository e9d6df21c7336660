#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Object.h"
#include "engine/core/Time.h"

namespace engine {

/// Work that takes several frames, written as one function:
///
///     Routine greet() {
///         wave();
///         co_await seconds(2.5f);
///         co_await until([this] { return isReady; });
///         co_await bow();  // another routine
///     }
///
/// A component starts it with `run(greet())`. Pass values to it, not references to locals.
class Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    /// What a routine waits for.
    struct Wait {
        enum class For { Frame, Seconds, Condition, EndOfFrame, FixedStep, Routine } what = For::Frame;
        double seconds = 0;
        std::function<bool()> condition;

        bool await_ready() const { return false; }
        void await_suspend(Frame frame) { frame.promise().wait = std::move(*this); }
        void await_resume() const {}
    };

    struct promise_type {
        Wait wait;
        Frame inner;  // the routine that this one waits for

        /// What resumes any function by itself, as a `Task` does, would do so behind the runner's back.
        /// Wait for one with `until([task] { return task.isFinished(); })`.
        template <class Awaited>
        requires(!requires(Awaited & awaited, std::coroutine_handle<> any) {
            awaited.await_suspend(any);
        }) Awaited && await_transform(Awaited&& awaited)
        const { return std::forward<Awaited>(awaited); }

        Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        std::suspend_always final_suspend() const noexcept { return {}; }
        void return_void() const {}
        void unhandled_exception() const { throw; }
    };

    Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(frame_, other.frame_);
        return *this;
    }
    ~Routine() {
        if (frame_) frame_.destroy();
    }

    // Awaited from another routine: that one goes on when this has ended.
    bool await_ready() const { return false; }
    void await_suspend(Frame outer) {
        outer.promise().wait = {Wait::For::Routine, 0, {}};
        outer.promise().inner = frame_;
    }
    void await_resume() const {}

    Frame release() { return std::exchange(frame_, {}); }

private:
    explicit Routine(Frame frame) : frame_(frame) {}
    Frame frame_;
};

/// Game time: it stands still while the game is paused. 0 seconds is one frame.
inline Routine::Wait seconds(double duration) { return {Routine::Wait::For::Seconds, duration, {}}; }
inline Routine::Wait nextFrame() { return {Routine::Wait::For::Frame, 0, {}}; }
/// After the frame has been drawn.
inline Routine::Wait endOfFrame() { return {Routine::Wait::For::EndOfFrame, 0, {}}; }
inline Routine::Wait fixedStep() { return {Routine::Wait::For::FixedStep, 0, {}}; }
/// Tests the condition once a frame.
inline Routine::Wait until(std::function<bool()> condition) {
    return {Routine::Wait::For::Condition, 0, std::move(condition)};
}
/// Gives up after `longest` seconds of real time. Ask the condition again to know which it was.
inline Routine::Wait until(std::function<bool()> condition, double longest) {
    return until([condition = std::move(condition), end = Time::realNow + longest] {
        return condition() || Time::realNow >= end;
    });
}

/// Names a running routine, to stop it or to ask whether it still runs.
struct RoutineHandle {
    std::uint32_t id = 0;
    explicit operator bool() const { return id != 0; }
};

}  // namespace engine
