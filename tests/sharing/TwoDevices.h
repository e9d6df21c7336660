/*
 * Keeps two running apps side by side, one in this process and one in a forked child, against the
 * same server. An order goes to the child as a line through a pipe, and the child's stage comes
 * back as a line of JSON, so step() blocks until the order has been obeyed. Neither app runs by
 * itself: endAlike() lets them take turns until their stages agree.
 */
#pragma once

#include <fcntl.h>

#include <sstream>

#include "creation/composer/sharing/TogetherPanel.h"
#include "engine/files/Records.h"
#include "tests/ServerProcess.h"
#include "tests/sharing/OnStage.h"

/// The app in a process of its own, as a second device. It does as it is told, a line at a time, and answers
/// each with its stage.
class OtherDevice {
public:
    using Scene = Kelvaro::KelvaroUserPerformScene;

    explicit OtherDevice(const std::string& server) {
        int orders[2], answers[2];
        // O_CLOEXEC keeps programs started later from inheriting the pipes. One that held the
        // writing end would keep the child from seeing the end of its orders.
        REQUIRE((pipe2(orders, O_CLOEXEC) == 0 && pipe2(answers, O_CLOEXEC) == 0));
        id_ = fork();
        if (id_ == 0) {
            close(orders[1]);
            // Never returns, so what follows runs in the parent only.
            serve(server, orders[0], answers[1]);
        }
        close(orders[0]);
        close(answers[1]);
        orders_ = fdopen(orders[1], "w");
        answers_ = fdopen(answers[0], "r");
    }
    ~OtherDevice() {
        // Closing the orders is what ends the child's loop, so it must come before waitpid(),
        // which would otherwise wait for ever.
        std::fclose(orders_);
        std::fclose(answers_);
        waitpid(id_, nullptr, 0);
    }
    // A line must be neither empty, which the child takes for the end, nor contain a line break,
    // which would make two orders with two answers.
    Scene step(const std::string& line) {
        std::fprintf(orders_, "%s\n", line.c_str());
        // Without the flush the order would stay in the buffer while both sides wait for each
        // other.
        std::fflush(orders_);
        Scene scene;
        const std::string answer = readLine(answers_);
        // If the child has failed, the answer is its error text instead of a scene, and the test
        // stops with that text.
        REQUIRE_MESSAGE(engine::fromJson(answer, scene).error == "", answer);
        return scene;
    }

private:
    static std::string readLine(FILE* from) {
        std::string line;
        for (int sign; (sign = std::fgetc(from)) != EOF && sign != '\n';) line += char(sign);
        return line;
    }
    /// "sign-up EMAIL", "sign-in EMAIL", "student NAME PASSWORD" or "until THING"
    static bool obeys(OnStage& app, const std::string& line) {
        std::istringstream words(line);
        std::string how, name, password = "secret1";
        // Where a line has no password, reading fails at its end without touching the string, so
        // the default stays.
        words >> how >> name >> password;
        auto& user = *Kelvaro::UserManagerScript::instance;
        if (how == "sign-up")
            app.signUp(name);
        else if (how == "sign-in")
            app.enter(user.signIn.handleSignInButtonAlt(name, password));
        else if (how == "student")
            app.enter(user.completion.SignInRemoteStudent(name, password));
        else if (how == "until")
            app.waitUntil([&] { return app.shows(name); });
        else
            return false;
        return true;
    }
    [[noreturn]] static void serve(const std::string& server, int orders, int answers) {
        try {
            OnStage app(server);
            FILE* from = fdopen(orders, "r");
            for (std::string line; !(line = readLine(from)).empty();) {
                if (!obeys(app, line)) app.step(line);
                const Scene scene = app.stage().captureWholeScene();
                // Compact, since the answer must fit on one line for readLine().
                dprintf(answers, "%s\n", engine::toJson(scene, engine::JsonForm::Compact).c_str());
            }
        } catch (const std::exception& error) {
            dprintf(answers, "%s\n", error.what());
        }
        // Ends the child without running the exit handlers or flushing the buffers it copied from
        // the test program, and never returns into the tests.
        _exit(0);
    }

    pid_t id_ = 0;
    FILE *orders_ = nullptr, *answers_ = nullptr;
};

/// Only this one has an account.
struct TwoDevices {
    using Scene = OtherDevice::Scene;

    TwoDevices() { here.signUp(); }
    void stepsThere(std::initializer_list<std::string> lines) {
        for (const std::string& line : lines) other.step(line);
    }
    void press(const char* button) {
        here.steps({"tap together", "wait 0.5"});
        here.tap(button);
    }
    void pressThere(const std::string& button) { stepsThere({"tap together", "wait 0.5", "tap " + button}); }
    /// Both run until their stages are the same, and as wanted.
    bool endAlike(const std::function<bool(const Scene&)>& isWanted) {
        return here.waitUntil([&] {
            // Moves the other device on by a frame; waitUntil() does the same for this one between
            // tries.
            const Scene there = other.step("wait 0.05");
            return there == Kelvaro::captureSharedScene(here.stage()) && isWanted(there);
        });
    }

    // The order counts: both apps need the server's address, and since members go in reverse, both
    // are gone before the server is.
    ServerProcess server;
    OtherDevice other{server.address};  // before this process has an engine
    OnStage here{server.address};
};

struct Siblings : TwoDevices {
    // Works because the base has already signed up with this address.
    Siblings() { other.step("sign-in mum@example.org"); }

    void beginGroupActivity() {
        press("jam");
        // Waits until this device has its sender id before the other joins, then until it counts
        // one peer, so tests start with both connected.
        REQUIRE(here.waitUntil(
            [] { return !engine::world().find<Kelvaro::KelvaroPerformSharePlay>()->mySenderId.empty(); }));
        pressThere("jam");
        REQUIRE(here.waitUntil([&] {
            other.step("wait 0.05");
            return engine::world().find<Kelvaro::TogetherPanel>()->peerCount->text == "1";
        }));
    }
};
