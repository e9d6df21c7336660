#include "engine/audio/AudioDevice.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <chrono>

#include "engine/audio/Mixer.h"
#include "engine/core/Log.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

constexpr int bufferFrames = 512;
constexpr double longestPause = 30;  // seconds between two tries

double steadyNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

/// An open device, silent until it is started.
struct AudioDevice::Open {
    SDL_AudioDeviceID id = 0;

    explicit Open(AudioDevice* owner) {
        // Set up anew for each try: the sound server may have come up since.
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) throw std::runtime_error(SDL_GetError());
        SDL_AudioSpec wanted{};
        wanted.freq = Mixer::rate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = bufferFrames;
        wanted.userdata = owner;
        wanted.callback = [](void* device, Uint8* stream, int bytes) {
            static_cast<AudioDevice*>(device)->fill(reinterpret_cast<float*>(stream),
                                                    bytes / int(2 * sizeof(float)));
        };
        // Asked first, since some drivers write a page of errors when they open nothing.
        const bool isThere = SDL_GetNumAudioDevices(/*iscapture=*/0) != 0;
        if (isThere)
            id = SDL_OpenAudioDevice(nullptr, /*iscapture=*/0, &wanted, nullptr, /*allowed_changes=*/0);
        if (id) return;
        const std::string why = isThere ? SDL_GetError() : "none is connected";
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        throw std::runtime_error(why);
    }
    ~Open() {
        SDL_CloseAudioDevice(id);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    Open(const Open&) = delete;
};

void AudioDevice::step(double seconds) {
    if (open_ && SDL_GetAudioDeviceStatus(open_->id) == SDL_AUDIO_STOPPED) {
        open_.reset();
        miss("it was unplugged");
    }
    if (!open_) lookForIt(seconds);
}

void AudioDevice::lookForIt(double seconds) {
    waited_ += seconds;
    if (!opening_) {
        untilNextTry_ -= seconds;
        if (untilNextTry_ <= 0) opening_ = inBackground([this] { return std::make_shared<Open>(this); });
    } else if (opening_->isFinished()) {
        const auto opening = *std::exchange(opening_, std::nullopt);
        wasTried_ = true;
        try {
            open_ = opening.result();
        } catch (const std::exception& error) {
            return miss(error.what());
        }
        if (std::exchange(isMissed_, false)) logInfo("The sound device is back");
        pause_ = 1;
        SDL_PauseAudioDevice(open_->id, 0);
    }
}

void AudioDevice::miss(const std::string& why) {
    if (!std::exchange(isMissed_, true)) logWarning("There is no sound device: {0}", why);
    untilNextTry_ = pause_;
    pause_ = std::min(2 * pause_, longestPause);
}

void AudioDevice::fill(float* stereo, int frames) {
    // The buffer before this one is only now beginning to be heard.
    start_.store(steadyNow() - double(mixer_.now() - bufferFrames) / Mixer::rate, std::memory_order_relaxed);
    mixer_.mix(stereo, frames);
}

double AudioDevice::heard() const {
    const double mixed = double(mixer_.now()) / Mixer::rate;
    return std::min(mixed, steadyNow() - start_.load(std::memory_order_relaxed));
}

}  // namespace engine
