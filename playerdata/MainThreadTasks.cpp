/*
 * Runs a trivial step in the background and chains the caller's function onto it, handing back the
 * step itself. The overload with a save origin binds that origin into the callback and goes
 * through `MainThreadTask2`, whose step yields it too. The waits share one polling loop, and
 * waiting until a condition holds is waiting while it doesn't.
 */
#include "playerdata/MainThreadTasks.h"

namespace Kelvaro {

using engine::CancelToken;
using engine::inBackground;
using engine::Task;
using engine::tasks;

Task<void> MainThreadTasks::MainThreadTask(std::function<void(Task<void>)> mainThreadTask,
                                           CancelToken token) {
    const Task<void> step = inBackground(&EmptyTask, token);
    step.then(mainThreadTask, token);
    return step;
}

Task<void> MainThreadTasks::MainThreadTaskExternal(std::function<void(Task<void>)> mainThreadTask) {
    return MainThreadTask(std::move(mainThreadTask));
}

Task<SaveCallOrigin> MainThreadTasks::MainThreadTask(
    std::function<Task<void>(Task<SaveCallOrigin>, SaveCallOrigin)> mainThreadTask,
    SaveCallOrigin saveCallOrigin, CancelToken token) {
    // Captures by value, because the callback runs after this call has returned.
    return MainThreadTask2([=](auto step) { return mainThreadTask(step, saveCallOrigin); }, saveCallOrigin,
                           token);
}

Task<SaveCallOrigin> MainThreadTasks::MainThreadTask2(
    std::function<Task<void>(Task<SaveCallOrigin>)> mainThreadTask, SaveCallOrigin saveCallOrigin,
    CancelToken token) {
    const SaveInfo info{saveCallOrigin};
    const Task<SaveCallOrigin> step =
        inBackground([info] { return SaveTaskWithOrigin(info).result(); }, token);
    step.then(mainThreadTask, token);
    return step;
}

Task<SaveCallOrigin> MainThreadTasks::SaveTaskWithOrigin(const std::any& state) {
    // The pointer form gives null for an empty or differently typed `state` instead of throwing,
    // which leads to `AllData`.
    const auto* info = std::any_cast<SaveInfo>(&state);
    return Task<SaveCallOrigin>::of(info ? info->saveCallOrigin : SaveCallOrigin::AllData);
}

namespace {

// Tests before the first delay, so a condition that is false at once ends without waiting. The
// `1000.` keeps the fraction: 25 milliseconds become 0.025 seconds, where integer division would
// give 0.
Task<void> poll(std::function<bool()> condition, int frequency, CancelToken token) {
    while (!token.isCancelled() && condition()) co_await tasks().delay(frequency / 1000.);
}

}  // namespace

Task<void> MainThreadTasks::TaskWaitWhile(std::function<bool()> condition, int frequency, int timeout) {
    CancelToken token = CancelToken::make();
    const Task<void> polling = poll(std::move(condition), frequency, token);
    if (timeout < 0) {
        co_await polling;
        co_return;
    }
    const bool isLate = co_await firstOf(polling, tasks().delay(timeout / 1000.)) == 1;
    // Stops the loop before the throw; otherwise it would go on calling `condition` after the wait
    // has failed.
    token.cancel();
    if (isLate) throw engine::TaskTimeout();
    polling.result();
}

Task<void> MainThreadTasks::TaskWaitUntil(std::function<bool()> condition, int frequency, int timeout) {
    return TaskWaitWhile([condition = std::move(condition)] { return !condition(); }, frequency, timeout);
}

}  // namespace Kelvaro
