#pragma once

#include <cstdlib>
#include <fstream>
#include <thread>

#include "tests/Stage.h"

/// Has the running engine listen through SDL, on its thread and in real time, to a driver that reads
/// these samples from a file, in whatever rate and channels are asked for.
class DiskMicrophone {
public:
    explicit DiskMicrophone(const std::vector<float>& samples) {
        const auto file = folder_.path / "samples.raw";
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(samples.data()), std::ssize(samples) * sizeof(float));
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILEIN", file.c_str(), 1);
        engine::microphone().usesRealDevices = true;
    }
    ~DiskMicrophone() {
        engine::microphone().stop();
        unsetenv("SDL_AUDIODRIVER");
        unsetenv("SDL_DISKAUDIOFILEIN");
    }

    /// False when it hasn't come true in half a minute.
    static bool stepUntil(Stage& stage, const std::function<bool()>& condition) {
        for (int i = 0; i < 6000 && !condition(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            stage.engine.update(0.005);
        }
        return condition();
    }

private:
    TemporaryFolder folder_;
};
