/*
 * Keeps a sound device open and notices when it is gone, stuck or back. step() runs once a frame
 * and either tries to open a device or watches the open one; opening and looking for loudspeakers
 * happen in the background, as one task of each kind at a time. The device calls fill() for
 * samples, and flags shared with step() tell whether it asks and whether it may have sound.
 */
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
        // The span counts single samples, and fill() wants frames of two: 1024 samples are 512
        // frames.
        static_cast<AudioDevice*>(self)->fill(stereo.data(), int(stereo.size() / 2));
    };
    return std::make_shared<SdlAudio>(wanted, fill, this);
}

void AudioDevice::step(double seconds) {
    if (open_ && open_->isUnplugged()) {
        open_.reset();
        isMixing_ = false;
        miss("it was unplugged");
    }
    if (!open_) return lookForIt(seconds);
    followFlow(seconds);
    lookForLoudspeaker(seconds);
}

void AudioDevice::lookForIt(double seconds) {
    waited_ += seconds;
    if (!opening_) {
        untilNextTry_ -= seconds;
        // The wait runs down only while no try is under way, so tries never overlap.
        if (untilNextTry_ <= 0) opening_ = inBackground([this] { return open(); });
    } else if (opening_->isFinished()) {
        // Taken out before its result is looked at, so that a failure, which result() throws,
        // leaves room for the next try.
        const auto opening = *std::exchange(opening_, std::nullopt);
        try {
            open_ = opening.result();
        } catch (const std::exception& error) {
            wasTried_ = true;
            return miss(error.what());
        }
        stoodStill_ = 0;
        open_->start();
    }
}

void AudioDevice::followFlow(double seconds) {
    constexpr double longestHalt = 3;
    if (!wasTried_) waited_ += seconds;
    // fill() sets the flag and this clears it, so it tells whether the device has asked since the
    // last frame. The first request after a start turns mixing on and ends any miss.
    if (hasAsked_.exchange(false)) {
        stoodStill_ = 0;
        if (isMixing_) return;
        if (std::exchange(isMissed_, false)) logInfo("The sound device is back");
        wasTried_ = true;
        pause_ = 1;
        isMixing_ = true;
    } else if ((stoodStill_ += seconds) > longestHalt && !isMissed_) {
        open_->pause();
        isMixing_ = false;
        open_->start();  // it shall go on asking
        miss("it takes no sound");
    }
}

/// A sound server goes on without one, and moves the sound to the next that is plugged in.
void AudioDevice::lookForLoudspeaker(double seconds) {
    constexpr double pause = 2;
    untilNextLook_ -= seconds;
    // The last answer holds until the next look has finished. A new look begins at least two
    // seconds after the one before, and not while that is still going.
    if (looking_ && looking_->isFinished()) hasLoudspeaker_ = std::exchange(looking_, std::nullopt)->result();
    if (looking_ || untilNextLook_ > 0) return;
    untilNextLook_ = pause;
    looking_ = inBackground(&SdlAudio::hasLoudspeaker);
}

// Only the first miss in a row is logged. Waits double up to the limit: after followFlow() has set
// 1, they are 1, 2, 4, 8, 16 and then 30 seconds.
void AudioDevice::miss(const std::string& why) {
    if (!std::exchange(isMissed_, true)) logWarning("There is no sound device: {0}", why);
    untilNextTry_ = pause_;
    pause_ = std::min(2 * pause_, longestPause);
}

// Until followFlow() has noticed the first request, the device gets silence and the mixer stands
// still, so no sound is used up.
void AudioDevice::fill(float* stereo, int frames) {
    hasAsked_ = true;
    if (!isMixing_) {
        std::fill_n(stereo, 2 * frames, 0.f);
        return;
    }
    // The buffer before this one is only now beginning to be heard.
    start_.store(steadyNow() - double(mixer_.now() - bufferFrames) / Mixer::rate, std::memory_order_relaxed);
    // Mixing comes after start_ is set, while now() still tells where this buffer begins. At 5120
    // mixed frames, the one at 4608 is taken to be heard now, and start_ is the moment when frame
    // 0 would have been.
    mixer_.mix(stereo, frames);
}

// The time since start_, but no more than was mixed, so it stands still when the device stops
// asking instead of running on.
double AudioDevice::heard() const {
    const double mixed = double(mixer_.now()) / Mixer::rate;
    return std::min(mixed, steadyNow() - start_.load(std::memory_order_relaxed));
}

}  // namespace engine
