#pragma once

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <string>
#include <vector>

#include "engine/core/ReadFile.h"
#include "tests/TemporaryFolder.h"

/// The real server, on loopback and with data of its own.
///
///     ServerProcess server;
///     Play play({.cloud = server.address});
///     server.kill();
///     server.start();  // at the same address, with the same data
class ServerProcess {
public:
    explicit ServerProcess(std::vector<std::string> arguments = {}) : arguments_(std::move(arguments)) {
        start();
    }
    ~ServerProcess() { kill(); }

    const TemporaryFolder folder;
    const std::filesystem::path file = folder.path / "cloud.sqlite";
    std::string address;

    /// Returns when it listens.
    void start() {
        if (id_ > 0) return;
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kelvaro_server";
        if (!exists(file)) {
            std::vector<std::string> founding{program, "--found", file};
            launch(founding);
            kill();
        }
        std::vector<std::string> words{program, "--file", file, "--port", address.empty() ? "0" : port()};
        words.insert(words.end(), arguments_.begin(), arguments_.end());
        const std::string greeting = launch(words);
        if (greeting.empty()) throw std::runtime_error(program.string() + " didn't start: " + log());
        address = greeting.substr(greeting.rfind(' ') + 1);
    }
    /// Gives its exit status as `waitpid` tells it. With SIGTERM it may put its things in order.
    int kill(int signal = SIGKILL) {
        int status = 0;
        if (id_ > 0 && ::kill(id_, signal) == 0) waitpid(id_, &status, 0);
        id_ = 0;
        return status;
    }
    /// It takes connections, and answers none.
    void freeze(bool isFrozen) const {
        if (id_ > 0) ::kill(id_, isFrozen ? SIGSTOP : SIGCONT);
    }

    pid_t id() const { return id_; }
    std::string port() const { return address.substr(address.rfind(':') + 1); }
    std::string log() const { return engine::readFile(folder.path / "log").value_or(""); }

private:
    /// Gives the first line that it prints.
    std::string launch(std::vector<std::string>& words) {
        std::vector<char*> pointers;
        for (std::string& word : words) pointers.push_back(word.data());
        pointers.push_back(nullptr);
        const int logFile =
            open((folder.path / "log").c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
        int output[2];
        if (pipe2(output, O_CLOEXEC) != 0) return {};
        if ((id_ = fork()) == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(output[1], STDOUT_FILENO);
            dup2(logFile, STDERR_FILENO);
            execv(pointers[0], pointers.data());
            _exit(1);
        }
        close(output[1]);
        close(logFile);
        std::string line;
        for (char c = 0; read(output[0], &c, 1) == 1 && c != '\n';) line += c;
        close(output[0]);
        return line;
    }

    const std::vector<std::string> arguments_;
    pid_t id_ = 0;
};
