#pragma once

#include "engine/scene/Routine.h"
#include "engine/tasks/Task.h"

namespace engine {

/// For a routine: until the task has ended, however. `task.await_resume()` then gives its result, or throws.
template <class T>
Routine::Wait finished(const Task<T>& task) {
    return until([task] { return task.isFinished(); });
}

}  // namespace engine
