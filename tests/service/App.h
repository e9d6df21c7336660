#pragma once

#include <doctest/doctest.h>

#include <chrono>
#include <thread>

#include "engine/Engine.h"
#include "service/ConnectCloud.h"
#include "service/functions/KelvaroProject.h"
#include "tests/TemporaryFolder.h"

/// The engine with the app's service behind its door and no screens. Its frames wait for nothing, as in a
/// window.
class App {
public:
    /// Without an address in the settings, the service is inside.
    explicit App(engine::CloudSettings settings) : settings_(std::move(settings)) { restart(); }

    void restart() {
        engine_.reset();
        engine_.emplace(engine::Surroundings{.assetsFolder = KELVARO_ASSETS,
                                             .dataFolder = data.path,
                                             .width = 16,
                                             .height = 9,
                                             .hasWindow = false});
        Kelvaro::Backend::connectCloud(settings_, Kelvaro::Backend::kelvaroProject());
        engine::cloud().holdsFrames = false;
    }

    void frame() {
        engine_->update(0.05);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    /// False where it isn't so within a minute.
    bool until(const std::function<bool()>& isSo) {
        const auto latest = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!isSo() && std::chrono::steady_clock::now() < latest) frame();
        return isSo();
    }
    template <class T>
    T answer(const engine::Task<T>& task) {
        REQUIRE(until([&] { return task.isFinished(); }));
        return task.await_resume();
    }
    template <class T>
    std::optional<engine::CloudError::Code> error(const engine::Task<T>& task) {
        try {
            answer(task);
            return std::nullopt;
        } catch (const engine::CloudError& error) {
            return error.code;
        }
    }

    const TemporaryFolder data;

private:
    const engine::CloudSettings settings_;
    std::optional<engine::Engine> engine_;
};
