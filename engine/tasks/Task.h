#pragma once

#include <atomic>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

/// Says that work is no longer wanted. Copies speak of the same work; a default one never cancels.
class CancelToken {
public:
    static CancelToken make() {
        CancelToken token;
        token.cancelled_ = std::make_shared<std::atomic<bool>>(false);
        return token;
    }
    void cancel() {
        if (cancelled_) *cancelled_ = true;
    }
    bool isCancelled() const { return cancelled_ && *cancelled_; }

private:
    std::shared_ptr<std::atomic<bool>> cancelled_;
};

struct TaskCancelled : std::runtime_error {
    TaskCancelled() : std::runtime_error("the task was cancelled") {}
};
struct TaskTimeout : std::runtime_error {
    TaskTimeout() : std::runtime_error("the task took too long") {}
};

namespace detail {

struct Nothing {};
template <class T>
using Stored = std::conditional_t<std::is_void_v<T>, Nothing, T>;

/// Queues work for the main thread, where it runs in the next frame.
void onMainThread(std::function<void()> work);
void reportUnhandled(std::exception_ptr error);

class TaskStateBase {
public:
    enum class Status { Waiting, Done, Failed, Cancelled };

    ~TaskStateBase() {
        if (status_ == Status::Failed && !isObserved) reportUnhandled(error_);
    }

    Status status() const {
        std::lock_guard lock(mutex_);
        return status_;
    }
    void fail(std::exception_ptr error) {
        finish(Status::Failed, [&] { error_ = error; });
    }
    void cancel() {
        finish(Status::Cancelled, [] {});
    }
    /// Runs on the main thread in a frame after the task has finished.
    void whenFinished(std::function<void()> next) {
        isObserved = true;
        {
            std::lock_guard lock(mutex_);
            if (status_ == Status::Waiting) {
                next_.push_back(std::move(next));
                return;
            }
        }
        onMainThread(std::move(next));
    }

    std::atomic<bool> isObserved = false;

protected:
    void finish(Status status, const std::function<void()>& store) {
        std::vector<std::function<void()>> next;
        {
            std::lock_guard lock(mutex_);
            if (status_ != Status::Waiting) return;
            store();
            status_ = status;
            next.swap(next_);
        }
        for (auto& work : next) onMainThread(std::move(work));
    }
    void throwUnlessDone() {
        isObserved = true;
        const Status now = status();
        if (now == Status::Failed) std::rethrow_exception(error_);
        if (now == Status::Cancelled) throw TaskCancelled();
        if (now == Status::Waiting) throw std::logic_error("the task has not finished");
    }

private:
    mutable std::mutex mutex_;
    Status status_ = Status::Waiting;
    std::exception_ptr error_;
    std::vector<std::function<void()>> next_;
};

template <class T>
class TaskState : public TaskStateBase {
public:
    void complete(Stored<T> result) {
        finish(Status::Done, [&] { result_.emplace(std::move(result)); });
    }
    Stored<T>& result() {
        throwUnlessDone();
        return *result_;
    }

private:
    std::optional<Stored<T>> result_;
};

}  // namespace detail

template <class T>
class Task;

namespace detail {

/// Held by the work that is to finish a task: should that be dropped, as when the app closes, the
/// task is cancelled, and whoever waits for it is let go.
template <class T>
std::shared_ptr<void> orCancelled(const Task<T>& task) {
    return {nullptr, [task](void*) { task.state()->cancel(); }};
}

/// A function that waits for a task. When the app closes first, it is let go with all it holds.
class Suspended {
public:
    explicit Suspended(std::coroutine_handle<> frame) : frame_(frame) {}
    ~Suspended() {
        if (frame_) frame_.destroy();
    }
    Suspended(const Suspended&) = delete;
    void resume() { std::exchange(frame_, {}).resume(); }

private:
    std::coroutine_handle<> frame_;
};

template <class T>
struct TaskPromiseBase {
    ~TaskPromiseBase() { state->cancel(); }
    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();

    Task<T> get_return_object();
    std::suspend_never initial_suspend() const noexcept { return {}; }
    std::suspend_never final_suspend() const noexcept { return {}; }
    void unhandled_exception() const {
        try {
            throw;
        } catch (const TaskCancelled&) {
            state->cancel();
        } catch (...) {
            state->fail(std::current_exception());
        }
    }
};

template <class T>
struct TaskPromise : TaskPromiseBase<T> {
    void return_value(T value) { this->state->complete(std::move(value)); }
};
template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
    void return_void() { state->complete({}); }
};

}  // namespace detail

/// A result that arrives later: of work off the main thread, or of a function that waits for such
/// work with `co_await`. Copies share the result.
///
///     Task<int> countStars(std::string path) {
///         auto reading = [path] { return readFile(path); };
///         std::string text = co_await inBackground(reading);
///         co_return count(text);  // on the main thread again
///     }
///
/// The function runs on the main thread, at once up to its first wait. It may outlive whoever
/// called it, so it must not touch a component without a `Ref`. An error that nobody looks at
/// reaches the log.
template <class T>
class Task {
public:
    using promise_type = detail::TaskPromise<T>;
    using State = detail::TaskState<T>;
    using Status = typename State::Status;

    Task() : state_(std::make_shared<State>()) {}
    explicit Task(std::shared_ptr<State> state) : state_(std::move(state)) {}
    static Task of(detail::Stored<T> result = {}) {
        Task task;
        task.state_->complete(std::move(result));
        return task;
    }

    bool isFinished() const { return state_->status() != Status::Waiting; }
    bool isDone() const { return state_->status() == Status::Done; }
    bool hasFailed() const { return state_->status() == Status::Failed; }
    bool isCancelled() const { return state_->status() == Status::Cancelled; }
    /// Throws what the task failed with.
    detail::Stored<T>& result() const { return state_->result(); }

    /// On the main thread, in a frame after this has finished in whatever way, unless the token is
    /// cancelled by then. The new task has what `next` returns.
    template <class Next>
    auto then(Next next, CancelToken token = {}) const {
        using Result = std::invoke_result_t<Next, Task>;
        Task<Result> following;
        state_->whenFinished([self = *this, next = std::move(next), token, following,
                              guard = detail::orCancelled(following)]() mutable {
            if (token.isCancelled()) return following.state()->cancel();
            following.settle([&] { return next(self); });
        });
        return following;
    }

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> waiting) const {
        auto frame = std::make_shared<detail::Suspended>(waiting);
        state_->whenFinished([frame] { frame->resume(); });
    }
    T await_resume() const {
        if constexpr (std::is_void_v<T>)
            state_->result();
        else
            return state_->result();
    }

    /// Finishes the task with what the call returns or throws.
    template <class Call>
    void settle(Call&& call) const {
        try {
            if constexpr (std::is_void_v<T>) {
                call();
                state_->complete({});
            } else {
                state_->complete(call());
            }
        } catch (const TaskCancelled&) {
            state_->cancel();
        } catch (...) {
            state_->fail(std::current_exception());
        }
    }
    const std::shared_ptr<State>& state() const { return state_; }

private:
    std::shared_ptr<State> state_;
};

template <class T>
Task<T> detail::TaskPromiseBase<T>::get_return_object() {
    return Task<T>(state);
}

/// Says which of two has finished first, in whatever way: 0 or 1. An error of either still reaches
/// the log unless somebody asks for its result.
template <class First, class Second>
Task<int> firstOf(const Task<First>& first, const Task<Second>& second) {
    const Task<int> winner;
    auto watch = [winner, guard = detail::orCancelled(winner)](auto& state, int number) {
        const bool wasObserved = state.isObserved;
        state.whenFinished([winner, guard, number] { winner.state()->complete(number); });
        state.isObserved = wasObserved;
    };
    watch(*first.state(), 0);
    watch(*second.state(), 1);
    return winner;
}

}  // namespace engine
