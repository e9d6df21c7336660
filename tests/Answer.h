#pragma once

#include "engine/Engine.h"

/// Steps the engine until the task has ended, and gives its result or throws its error.
template <class T>
T answerOf(engine::Engine& engine, const engine::Task<T>& task) {
    for (int frame = 0; frame < 600 && !task.isFinished(); ++frame) engine.update(1 / 60.);
    return task.await_resume();
}

/// The code that the task fails with; none where it works.
template <class T>
std::optional<engine::CloudError::Code> errorOf(engine::Engine& engine, const engine::Task<T>& task) {
    try {
        answerOf(engine, task);
        return std::nullopt;
    } catch (const engine::CloudError& error) {
        return error.code;
    }
}
