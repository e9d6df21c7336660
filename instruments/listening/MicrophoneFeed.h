#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundQueue.h"
#include "engine/microphone/EchoCanceller.h"
#include "engine/microphone/MicrophoneReceiver.h"
#include "engine/scene/Component.h"
#include "engine/tasks/Task.h"
#include "instruments/listening/IDetectionDriver.h"
#include "instruments/listening/PitchTracker.h"

namespace Kelvaro {

/// Opens the microphone for a game that listens. What comes in goes to the driver's clap recorder and
/// through a pitch tracker, whose records go to the driver. It doesn't listen while the app is put away.
class MicrophoneFeed : public engine::Component, public engine::MicrophoneReceiver {
public:
    bool useMicrophone = false;  // what is wanted; see `StartStopRecordingIfNeeded`
    // These two count from the next start.
    bool cancelsEcho = false;            // what the app plays is taken out of what it hears
    float detectLevelThreshold = 0.01f;  // quieter sound has no pitch
    engine::Ref<IDetectionDriver> pitchDetectDemo;

    MicrophoneFeed();
    ~MicrophoneFeed() override;

    /// When `useMicrophone` has changed: meets the driver on this object, and starts or stops.
    void StartStopRecordingIfNeeded();
    void ToggleRecording();
    /// As soon as the person allows it. The log says why when it can't.
    void StartMicRecording();
    /// Also calls off a start that waits for permission or for the app to come back.
    void StopMicRecording();
    bool IsRecording() const;
    /// For some seconds there has been no sound at all, not even noise: it is muted, moves no data, or
    /// nothing is plugged in.
    bool isDeaf() const { return IsRecording() && silentSeconds_ > 3; }
    /// None before the first start has found one.
    const std::optional<std::string>& recordingDevice() const { return recordingDevice_; }
    /// The last that was handed over.
    const Pitch::PitchRecord& CurrentPitchRecord() const { return currentRecord_; }

    /// So that the microphone doesn't hear the app itself.
    void PauseAllActiveAudioSources();
    void ResumeAllActiveAudioSources();

    void onAppFocus(bool hasFocus) override;
    void onDestroy() override { StopMicRecording(); }
    void onSampleBuffer(std::span<const float> samples, engine::DateTime timestamp) override;
    void onHandOver() override;

    FIELDS(useMicrophone, cancelsEcho, detectLevelThreshold)
    OPERATIONS(StartStopRecordingIfNeeded, ToggleRecording, StartMicRecording, StopMicRecording,
               PauseAllActiveAudioSources, ResumeAllActiveAudioSources)

private:
    void startIfPermitted(const engine::Task<bool>& permission);
    void followRecorder();
    void analyse(std::span<const float> samples, engine::DateTime timestamp);

    bool prevUseMicrophone_ = false;
    bool resumeRecording_ = false;
    engine::CancelToken starting_;
    std::optional<std::string> recordingDevice_;
    std::vector<engine::Ref<engine::AudioSource>> pausedAudioSources_;
    Pitch::PitchRecord currentRecord_;
    std::shared_ptr<SoundDetection::SoundRecorder> heldRecorder_;  // for as long as `recorder_` is used

    double silentSeconds_ = 0;

    // What the capture thread uses.
    std::atomic<bool> hasHeard_ = false;  // any sound since the last frame
    std::atomic<SoundDetection::SoundRecorder*> recorder_ = nullptr;
    std::optional<engine::EchoCanceller> echoCanceller_;
    Pitch::PitchTracker pitchTracker_;
    engine::SoundQueue<Pitch::PitchRecord, 256> records_;  // two seconds; in a longer halt the rest is lost
};

}  // namespace Kelvaro
