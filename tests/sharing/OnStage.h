/*
 * Drives one app, open at the band composer, for the tests to act on. The constructor opens the
 * scene and calls hardStop(), so a test begins from a stage at rest. The helpers build on one
 * another: waitUntil() runs the app's loop until something holds, await() uses it to finish a
 * task, and enter() awaits a sign-in that signUp() has begun.
 */
#pragma once

#include <doctest/doctest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "creation/composer/stage/StagePanels.h"
#include "engine/cloud/Cloud.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "tests/TemporaryFolder.h"
#include "tests/play.h"

/// Somebody may be there to play with.
struct SharedService {
    // In a base listed before Play, so it exists before Play is given a path in it, and outlives
    // Play.
    const TemporaryFolder folder;
};

/// A child at the band composer.
struct OnStage : private SharedService, Play {
    explicit OnStage(const std::string& server = {})
        : Play({.cloud = server.empty() ? (folder.path / "cloud.sqlite").string() : server,
                .width = 640,
                .height = 360,
                .drawsEveryFrame = false,
                .framesPerSecond = 20}) {
        open("KelvaroPerform");
        wait(1);
        stage().kelvaroPerform->hardStop();
    }

    Kelvaro::Kelvaromal& stage() { return *engine::world().find<Kelvaro::Kelvaromal>(); }
    std::string notice() { return engine::world().find<Kelvaro::StagePanels>()->notificationText->text; }
    void steps(std::initializer_list<const char*> lines) {
        for (const char* line : lines) step(line);
    }
    bool shows(const std::string& what) {
        try {
            see(what);
            return true;
        } catch (const Refused&) {
            return false;
        }
    }
    /// A server answers in real time, however busy the machine is.
    bool waitUntil(const std::function<bool()>& isThere) {
        // Taken from the steady clock, as wait() counts the app's own time: at 20 frames a second,
        // wait(0.05) is one frame, however fast it runs.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!isThere()) {
            if (std::chrono::steady_clock::now() > end) return false;
            wait(0.05);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return true;
    }
    template <class T>
    T await(const engine::Task<T>& task) {
        waitUntil([&] { return task.isFinished(); });
        return task.await_resume();
    }
    /// By any of the roads; the stage stays open.
    void enter(const Kelvaro::SignInRoads::Result& road) {
        // Cleared before await() runs the loop, since a listener could be called during it.
        Kelvaro::UserManagerScript::instance->onMainSceneWanted.clear();
        const auto result = await(road);
        if (!result.DidSignInWork()) throw Refused("can't sign in: " + result.ErrorText().value_or(""));
        wait(2);
    }
    void signUp(const std::string& email = "mum@example.org") {
        enter(Kelvaro::UserManagerScript::instance->signIn.handleSignUpButtonEmail(email, "secret1"));
    }
};
