/*
 * Offers either the system's input devices or plugged-in recordings under their names, and passes
 * the chosen one's samples to a single receiver. `start` opens the device, then sets the receiver,
 * the start date and the frame count, and only then lets a real device run, since its thread reads
 * them in `deliver`. A recording has no thread: `step` pulls its samples once a frame and sends
 * them down the same path. A non-null `receiver_` is what counts as recording, so `stop` clears it
 * and `step` does nothing from then on.
 */
#include "engine/microphone/Microphone.h"

#include <algorithm>
#include <cmath>
#include <thread>

#include "engine/audio/SoundFile.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

constexpr const char* preferredDevice = "Default";
constexpr int bufferFrames = 256;  // some 6 ms, which add to the delay of all that is heard

std::shared_ptr<AudioClip> readRecording(const std::filesystem::path& path) try {
    SoundFile file(path);
    // The file's name without its ending becomes the device's name: "song.wav" is listed as
    // "song".
    return std::make_shared<AudioClip>(path.stem(), file.channels, file.rate, file.readAll());
} catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("{} can't be the microphone: {}", path.string(), error.what()));
}

}  // namespace

Microphone::Microphone(bool hasDevices, const std::filesystem::path& standIn)
    : usesRealDevices(hasDevices && standIn.empty()) {
    if (!standIn.empty()) plugIn(readRecording(standIn));
}

std::vector<std::string> Microphone::devices() const {
    std::vector<std::string> names;
    if (usesRealDevices) {
        names = SdlAudio::names(SdlAudio::Direction::In);
        // Put in front only when there are real names, so an empty list still means that no device
        // was found.
        if (!names.empty()) names.insert(names.begin(), preferredDevice);
    } else {
        for (const auto& recording : recordings_) names.push_back(recording->name());
    }
    return names;
}

bool Microphone::start(const std::string& device, int rate, int channels, MicrophoneReceiver& receiver) {
    try {
        // Checked before any field changes, so a refused start leaves the running recording as it
        // was.
        if (isRecording()) throw std::runtime_error("another is listening");
        if (!permission.isDone() || !permission.result()) throw std::runtime_error("the app may not listen");
        device_ = device;
        rate_ = rate;
        channels_ = channels;
        open();
    } catch (const std::exception& error) {
        logWarning("The microphone {0} can't be started: {1}", device, error.what());
        return false;
    }
    receiver_ = &receiver;
    startDate_ = Time::date;
    deliveredFrames_ = 0;
    if (real_) real_->start();
    return true;
}

void Microphone::open() {
    if (usesRealDevices) {
        // By its name: another that took its place unasked might be what the loudspeaker plays.
        const std::string preferred = SdlAudio::preferred(SdlAudio::Direction::In);
        if (device_ == preferredDevice && !preferred.empty()) device_ = preferred;
        const SdlAudio::Wanted wanted{SdlAudio::Direction::In, device_ == preferredDevice ? "" : device_,
                                      rate_, channels_, bufferFrames};
        const auto take = [](void* self, std::span<float> samples) {
            static_cast<Microphone*>(self)->deliver(samples);
        };
        real_.emplace(wanted, take, this);
    } else {
        const auto recording = findRecording(device_);
        if (recording == recordings_.end()) throw std::runtime_error("it isn't connected");
        standIn_.emplace(**recording, rate_, channels_);
    }
}

bool Microphone::isOutdated() const {
    const std::string preferred = real_ ? SdlAudio::preferred(SdlAudio::Direction::In) : "";
    // `open` has put the real name into `device_` where it knew one, so a new preference shows as
    // a difference. Without a preferred name nothing counts as outdated.
    return !preferred.empty() && preferred != device_;
}

void Microphone::stop() {
    // First, because closing the device ends its thread, which calls through `receiver_` in
    // `deliver`.
    real_.reset();
    standIn_.reset();
    receiver_ = nullptr;
}

void Microphone::waitForBuffer() const {
    // Waits for the count to move, not for it to be even: seen at 7, both 8 and 9 mean that this
    // buffer is through, even if the next has begun. Called from within `onSampleBuffer` it would
    // never return.
    const unsigned seen = bufferEdges_;
    while (seen % 2 == 1 && bufferEdges_ == seen) std::this_thread::yield();
}

void Microphone::plugIn(std::shared_ptr<const AudioClip> recording) {
    recordings_.push_back(std::move(recording));
}

void Microphone::unplug(const std::string& device) {
    if (const auto recording = findRecording(device); recording != recordings_.end())
        recordings_.erase(recording);
}

Microphone::Recordings::const_iterator Microphone::findRecording(const std::string& device) const {
    return std::ranges::find_if(recordings_,
                                [&](const auto& recording) { return recording->name() == device; });
}

bool Microphone::isUnplugged() const {
    // `unplug` only takes a recording off the list; the one in use ends when the next `step`
    // misses its name here.
    return real_ ? real_->isUnplugged() : findRecording(device_) == recordings_.end();
}

void Microphone::step(double seconds) {
    if (!isRecording()) return;
    if (isUnplugged()) {
        logWarning("The microphone {0} was unplugged", device_);
        return stop();
    }
    if (standIn_) {
        const std::span<float> samples = standIn_->next(seconds);
        if (room) room(samples);
        deliver(samples);
    }
    try {
        receiver_->onHandOver();
    } catch (const std::exception& error) {
        logException("the microphone's receiver", error);
    }
}

void Microphone::deliver(std::span<float> samples) {
    // Floats from outside may be anything, and a filter never gets over one that is no number.
    for (float& sample : samples) sample = std::isnan(sample) ? 0 : std::clamp(sample, -1.f, 1.f);
    // Counted before the call, as the timestamp is for the buffer's end: 480 frames at a rate of
    // 48000 put the first one 0.01 s after `startDate_`.
    deliveredFrames_ += std::ssize(samples) / channels_;
    ++bufferEdges_;
    receiver_->onSampleBuffer(samples, startDate_.plus(double(deliveredFrames_) / rate_));
    ++bufferEdges_;
}

}  // namespace engine
