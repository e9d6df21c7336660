#pragma once

#include <SDL2/SDL.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <thread>

#include "tests/Stage.h"

/// While it lives, SDL has files in place of microphone and loudspeaker.
class DiskSound {
public:
    explicit DiskSound(const char* variable) : variable_(variable) {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv(variable, file_.c_str(), 1);
    }
    ~DiskSound() {
        while (SDL_WasInit(SDL_INIT_AUDIO)) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            onWaiting();
        }
        unsetenv("SDL_AUDIODRIVER");
        unsetenv(variable_);
    }
    DiskSound(const DiskSound&) = delete;

    const std::filesystem::path& file() const { return file_; }
    std::function<void()> onWaiting = [] {};

private:
    const char* const variable_;
    const TemporaryFolder folder_;
    const std::filesystem::path file_ = folder_.path / "samples.raw";
};

/// Has the running engine listen through SDL, on its thread and in real time, to a driver that reads
/// these samples from a file, in whatever rate and channels are asked for.
class DiskMicrophone {
public:
    explicit DiskMicrophone(const std::vector<float>& samples) {
        std::ofstream(disk_.file(), std::ios::binary)
            .write(reinterpret_cast<const char*>(samples.data()), std::ssize(samples) * sizeof(float));
        engine::microphone().usesRealDevices = true;
    }
    ~DiskMicrophone() { engine::microphone().stop(); }

    /// False when it hasn't come true in half a minute.
    static bool stepUntil(Stage& stage, const std::function<bool()>& condition) {
        for (int i = 0; i < 6000 && !condition(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            stage.engine.update(0.005);
        }
        return condition();
    }

private:
    const DiskSound disk_{"SDL_DISKAUDIOFILEIN"};
};

/// A device that is there but moves no data, as a suspended one: a pipe of which this holds the other end.
class StuckSound {
public:
    explicit StuckSound(const char* variable) : disk_(variable) {
        mkfifo(disk_.file().c_str(), 0600);
        const int end = open(disk_.file().c_str(), O_RDWR | O_NONBLOCK);
        disk_.onWaiting = [end] {
            std::vector<char> bytes(1 << 16);
            if (read(end, bytes.data(), bytes.size()) < 0)
                std::ignore = write(end, bytes.data(), bytes.size());
        };
    }

    /// As much as the pipe holds.
    void move() const { disk_.onWaiting(); }

private:
    DiskSound disk_;
};
