#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/SdlAudio.h"
#include "engine/core/Service.h"
#include "engine/microphone/MicrophoneReceiver.h"
#include "engine/microphone/StandInMicrophone.h"
#include "engine/tasks/Task.h"

namespace engine {

/// What the app hears: one device at a time, for one receiver. Devices go by their names. Nothing is
/// looked for or opened until somebody asks.
///
/// Out of sight there are only the recordings that were plugged in. Each frame then delivers as many
/// samples as it lasts, so the same steps hear the same; what is called the capture thread is the
/// main thread.
class Microphone : public Service<Microphone> {
public:
    /// A sound file, when one is named, takes the place of all devices. Throws when it can't be read.
    explicit Microphone(bool hasDevices, const std::filesystem::path& standIn = {});

    /// The first is the one that the desktop prefers.
    std::vector<std::string> devices() const;

    /// Whether the person lets the app listen. A desktop doesn't ask; tests put their own answer here,
    /// or one that is still to come.
    Task<bool> permission = Task<bool>::of(true);

    /// The receiver gets just this rate and these channels. False, with the reason in the log, when it
    /// can't or may not listen, or does already.
    bool start(const std::string& device, int rate, int channels, MicrophoneReceiver& receiver);
    /// The receiver is not called again once this has returned.
    void stop();
    /// It ends by itself, with a line in the log, when the device is pulled out.
    bool isRecording() const { return receiver_ != nullptr; }
    bool isRecordingFor(const MicrophoneReceiver& receiver) const { return receiver_ == &receiver; }
    /// While it records: the desktop would now give another device.
    bool isOutdated() const;
    /// Returns when the buffer that is being delivered, if any, is through. Whatever an atomic flag,
    /// set before this, keeps the capture thread away from may be changed after it.
    void waitForBuffer() const;

    /// Else it has those that are plugged in.
    bool usesRealDevices;
    /// A device that hears this recording from each start on, and then silence.
    void plugIn(std::shared_ptr<const AudioClip> recording);
    /// By the recording's name.
    void unplug(const std::string& device);
    /// Adds to what a recording gives in a frame: for tests whose room answers to what the app does.
    std::function<void(std::span<float>)> room;

    /// At the start of a frame, that many seconds after the one before.
    void step(double seconds);

private:
    using Recordings = std::vector<std::shared_ptr<const AudioClip>>;

    Recordings::const_iterator findRecording(const std::string& device) const;
    void open();
    bool isUnplugged() const;
    void deliver(std::span<float> samples);

    Recordings recordings_;

    // Set before the capture thread starts.
    MicrophoneReceiver* receiver_ = nullptr;
    std::string device_;
    int rate_ = 0, channels_ = 0;
    DateTime startDate_;

    std::int64_t deliveredFrames_ = 0;
    std::atomic<unsigned> bufferEdges_ = 0;  // odd while one is being delivered
    std::optional<StandInMicrophone> standIn_;
    std::optional<SdlAudio> real_;  // the last member: closing it ends the thread that uses the others
};

inline Microphone& microphone() { return Microphone::current(); }

}  // namespace engine
