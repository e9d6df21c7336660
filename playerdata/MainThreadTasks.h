#pragma once

#include <any>
#include <functional>

#include "engine/tasks/Tasks.h"
#include "playerdata/SaveCallOrigin.h"

namespace Kelvaro {

/// How the player data service takes a step on a worker thread and comes back to the main thread,
/// where records and scene objects may be touched.
///
/// Each operation gives the step on the worker. That ends before `mainThreadTask` has run; whoever
/// has to wait for it chains another continuation onto the step. Neither runs once the token is
/// cancelled.
class MainThreadTasks {
public:
    template <class T>
    using Task = engine::Task<T>;
    using CancelToken = engine::CancelToken;

    Task<void> MainThreadTask(std::function<void(Task<void>)> mainThreadTask, CancelToken token = {});
    /// For callers outside the service.
    Task<void> MainThreadTaskExternal(std::function<void(Task<void>)> mainThreadTask);

    // With the cause of the save that the step belongs to.

    Task<SaveCallOrigin> MainThreadTask(
        std::function<Task<void>(Task<SaveCallOrigin>, SaveCallOrigin)> mainThreadTask,
        SaveCallOrigin saveCallOrigin, CancelToken token);
    Task<SaveCallOrigin> MainThreadTask2(std::function<Task<void>(Task<SaveCallOrigin>)> mainThreadTask,
                                         SaveCallOrigin saveCallOrigin, CancelToken token);
    template <class T>
    Task<Task<T>> MainThreadCheckTask(std::function<Task<T>(Task<Task<T>>, SaveCallOrigin)> mainThreadTask,
                                      SaveCallOrigin saveCallOrigin, CancelToken token = {}) {
        const Task<Task<T>> step = engine::inBackground([] { return CheckTaskWithOrigin<T>({}); }, token);
        step.then([=](auto ended) { return mainThreadTask(ended, saveCallOrigin); }, token);
        return step;
    }

    static void EmptyTask() {}
    /// Has ended, with the empty value of `T`.
    template <class T>
    static Task<T> CheckTaskWithOrigin(const std::any& /*state*/) {
        return Task<T>::of(T());
    }
    /// Has ended, with the cause that a `SaveInfo` tells, or `AllData`.
    static Task<SaveCallOrigin> SaveTaskWithOrigin(const std::any& state);

    // These end when the condition is false or true, and fail with a `TaskTimeout` after `timeout`
    // milliseconds; -1: never. It is looked at on the main thread, every `frequency` milliseconds.

    static Task<void> TaskWaitWhile(std::function<bool()> condition, int frequency = 25, int timeout = -1);
    static Task<void> TaskWaitUntil(std::function<bool()> condition, int frequency = 25, int timeout = -1);
};

}  // namespace Kelvaro
