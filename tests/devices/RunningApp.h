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
    RunningApp(std::filesystem::path folder, std::string server);
    ~RunningApp() { kill(); }
    RunningApp(const RunningApp&) = delete;

    /// What the process does.
    static void obey(const std::filesystem::path& folder, const std::string& server);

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

private:
    const std::filesystem::path folder_;
    const std::string server_;
    pid_t process_ = 0;
    FILE* line_ = nullptr;
};
