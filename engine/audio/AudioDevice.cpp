#include "engine/audio/AudioDevice.h"

#include <algorithm>
#include <chrono>

#include "engine/audio/Mixer.h"
#include "engine/audio/SdlAudio.h"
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

std::shared_ptr<SdlAudio> AudioDevice::open() {
    const SdlAudio::Wanted wanted{SdlAudio::Direction::Out, "", Mixer::rate, 2, bufferFrames};
    const auto fill = [](void* self, std::span<float> stereo) {
        static_cast<AudioDevice*>(self)->fill(stereo.data(), int(stereo.size() / 2));
    };
    return std::make_shared<SdlAudio>(wanted, fill, this);
}

void AudioDevice::step(double seconds) {
    if (open_ && open_->isUnplugged()) {
        open_.reset();
        miss("it was unplugged");
    }
    if (!open_) lookForIt(seconds);
}

void AudioDevice::lookForIt(double seconds) {
    waited_ += seconds;
    if (!opening_) {
        untilNextTry_ -= seconds;
        if (untilNextTry_ <= 0) opening_ = inBackground([this] { return open(); });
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
        open_->start();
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
