#include "engine/device/FramePace.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

#include "engine/device/Device.h"

namespace engine {

namespace {

constexpr double longInterval = 0.1;  // longer than that a person isn't kept waiting

double clockSeconds() { return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency()); }

}  // namespace

FramePace::FramePace() : last_(clockSeconds()) {}

double FramePace::secondsSinceLast() {
    const double now = clockSeconds();
    return now - std::exchange(last_, now);
}

void FramePace::wait() {
    const int frameRate = device().targetFrameRate;
    if (frameRate <= 0) return;
    if (syncedFor_ != frameRate) syncWithScreen(frameRate);
    const double interval = 1. / frameRate;
    const double left = interval - (clockSeconds() - last_);
    // A screen that shows each picture in its time has used up all but a little.
    if (left < interval / 4) return;
    if (interval < longInterval)
        std::this_thread::sleep_for(std::chrono::duration<double>(left));
    else
        SDL_WaitEventTimeout(nullptr, int(left * 1000));
}

void FramePace::syncWithScreen(int frameRate) {
    const double refreshes =
        1. / frameRate < longInterval ? double(device().displayMode.refreshRate) / frameRate : 1;
    SDL_GL_SetSwapInterval(std::max(1, int(std::lround(refreshes))));
    syncedFor_ = frameRate;
}

}  // namespace engine
