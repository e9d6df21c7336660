#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/Mixer.h"
#include "engine/audio/SoundQueue.h"
#include "engine/core/Event.h"
#include "engine/microphone/MicrophoneReceiver.h"

namespace Kelvaro::SoundDetection {

enum class RecordingStatus { RECORDING, STOPPED };

struct VolumeChangedEvent {
    double volume = 0;  // the window's peak in dB below full scale; minus infinity in silence
    std::int64_t elapsedMilliSeconds = 0;  // of sound, from the start to the window's end
};

/// Keeps the last seconds of the microphone and tells how loud each window of them was. It starts the
/// microphone itself, unless a `MicrophoneFeed` has, which then passes the samples on.
///
/// Samples come in on the capture thread; all else, the events too, happens on the main thread.
class SoundRecorder final : public engine::MicrophoneReceiver {
public:
    static constexpr int sampleRate = engine::Mixer::rate;
    /// Ten samples, in seconds.
    static constexpr double MinDuration = 10. / sampleRate;

    engine::Event<const VolumeChangedEvent&> VolumeChanged;
    /// Told at each start.
    engine::Event<RecordingStatus> RecordingStatusChanged;
    /// Empty when there was no device.
    std::string defaultRecordingDeviceName;

    ~SoundRecorder();

    static std::vector<std::string> GetRecordingDeviceNames();
    /// The first device is the default again.
    void ResetDefaultRecordingDevice();
    /// Looks up the default device, and makes room for 5 s in windows of 1 s.
    void Setup();
    /// In seconds: it keeps 1 to 30, and a window lasts from 0.00125 up to that.
    void SetBufferProperties(double bufferDuration, double volumeWindowDuration);
    double bufferDurationInSeconds() const { return double(recordedSamples_.size()) / sampleRate; }
    double volumeWindowDurationInSeconds() const { return windowDuration_; }

    /// False when none has that name. It doesn't start before one has been set.
    bool SetRecordingDevice(const std::string& name);
    /// The last that calls itself a microphone.
    static std::optional<std::string> FindRecordingDevice();

    void StartRecording();
    /// Stops the microphone too, whoever started it.
    void StopRecording();
    bool IsRecording() const { return recording_; }
    /// Of sound since the start, as in its levels.
    std::int64_t elapsedMilliSeconds() const { return elapsedMilliSeconds_; }
    /// The square of the loudest sample in the latest buffer, 0 to 1.
    float audioVal() const { return audioVal_.load(std::memory_order_relaxed); }

    void onSampleBuffer(std::span<const float> samples, engine::DateTime timestamp) override;
    void onHandOver() override;

private:
    double windowVolume() const;

    std::optional<std::string> recordingDevice_;
    double windowDuration_ = 0;
    std::atomic<bool> recording_ = false;
    std::atomic<float> audioVal_ = 0;
    std::atomic<std::int64_t> elapsedMilliSeconds_ = 0;
    engine::SoundQueue<VolumeChangedEvent, 512> levels_;  // the longest frame of the shortest windows

    // The capture thread's, while it is recording.
    std::vector<std::int16_t> recordedSamples_;  // a ring
    std::size_t lastSampleId_ = 0, windowSamples_ = 0;
    std::int64_t elapsedSamples_ = 0;
};

}  // namespace Kelvaro::SoundDetection
