#pragma once

#include <sys/types.h>

#include <cstdio>
#include <filesystem>
#include <string>

#include "engine/core/Type.h"

/// The app as a process of its own, which does as it is told: {"earn", level, stars}.
/// `Puppet` in RunningApp.cpp has the orders.
class RunningApp {
public:
    /// Its clock may be wrong by some days.
    RunningApp(std::filesystem::path folder, std::string server, int daysOff = 0);
    ~RunningApp() { kill(); }
    RunningApp(const RunningApp&) = delete;

    /// What the process does.
    static void obey(const std::filesystem::path& folder, const std::string& server, int daysOff);

    /// Each answer tells of the player in use, and has the order's "result".
    engine::Json ask(const engine::Json& order) {
        tell(order);
        return answer();
    }
    void tell(const engine::Json& order);
    engine::Json answer();

    void start();
    /// As when the battery is pulled out.
    void kill();

    const std::filesystem::path folder;

private:
    const std::string server_;
    const int daysOff_;
    pid_t process_ = 0;
    FILE* line_ = nullptr;
};

void insist(bool holds, const std::string& complaint);
/// Once all is sent, as somebody who has an account, or makes one. Gives what the app tells then.
engine::Json enter(RunningApp& app, const char* how, const std::string& email);
