/*
 * Runs the microphone for a listening game and carries its sound across two threads. A start goes
 * through permission, focus and the choice of a device before the microphone opens. From then on
 * the capture thread brings buffers to `onSampleBuffer`, which may take out the echo, and
 * `analyse` feeds the clap recorder and the pitch tracker. The tracker's records wait in
 * `records_` until `onHandOver` passes them to the driver on the main thread. What both threads
 * touch is atomic, a queue, or set up before the microphone starts.
 */
#include "instruments/listening/MicrophoneFeed.h"

#include <algorithm>
#include <utility>

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/microphone/Microphone.h"
#include "engine/scene/World.h"
#include "instruments/listening/SoundDetectionPermissions.h"
#include "instruments/listening/SoundRecorder.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MicrophoneFeed);

namespace {

/// The one that the desktop prefers.
std::optional<std::string> chooseDevice() {
    const auto names = microphone().devices();
    if (names.empty()) return std::nullopt;
    return names.front();
}

}  // namespace

MicrophoneFeed::MicrophoneFeed() {
    pitchTracker_.PitchDetected.connect([this](const Pitch::PitchRecord& record) { records_.add(record); });
}

/// One whose object was never shown gets no `onDestroy`.
MicrophoneFeed::~MicrophoneFeed() {
    // Another feed may have the microphone by now, and its recording has to go on.
    if (Microphone::exists() && microphone().isRecordingFor(*this)) microphone().stop();
}

void MicrophoneFeed::StartStopRecordingIfNeeded() {
    // Acts on a change only. After a start that failed, calling this again with the same wish
    // doesn't try again.
    if (std::exchange(prevUseMicrophone_, useMicrophone) == useMicrophone) return;
    pitchDetectDemo = get<IDetectionDriver>();
    // The driver has to be known before the start, which takes the recorder from it.
    if (pitchDetectDemo) pitchDetectDemo->microphoneFeed = this;
    useMicrophone ? StartMicRecording() : StopMicRecording();
}

void MicrophoneFeed::ToggleRecording() { IsRecording() ? StopMicRecording() : StartMicRecording(); }

bool MicrophoneFeed::IsRecording() const { return recordingDevice_ && microphone().isRecording(); }

void MicrophoneFeed::StartMicRecording() {
    if (IsRecording())
        return logInfo("MicrophoneFeed.StartMicRecording: Unable to start recording. Is currently recording");
    if (microphone().devices().empty())
        return logInfo("MicrophoneFeed.StartMicRecording: No device avaible for recording");
    // Calls off an earlier request that still waits, so that two answers don't both start.
    starting_.cancel();
    const auto permission =
        SoundDetection::SoundDetectionPermissions::RequestPermissions(/*camera=*/false, /*microphone=*/true);
    if (permission.isFinished()) return startIfPermitted(permission);
    starting_ = CancelToken::make();
    const Ref<MicrophoneFeed> feed = this;
    // With the token, a stop that comes before the answer also prevents the start.
    permission.then([feed](const Task<bool>& answer) { feed->startIfPermitted(answer); }, starting_);
}

void MicrophoneFeed::startIfPermitted(const Task<bool>& permission) {
    if (!permission.result())
        return logError("MicrophoneFeed.StartMicRecording: User did not grant microphone permissions");
    // Without focus nothing is opened; `onAppFocus` begins the whole start again when the app
    // comes back.
    resumeRecording_ = !engine::device().hasFocus();  // the question itself may have taken it
    if (resumeRecording_) return;
    const auto device = chooseDevice();
    if (!device) return logInfo("MicrophoneFeed.StartMicRecording: No microphone device avaible");
    recordingDevice_ = device;
    if (microphone().isRecording())
        return logInfo(
            "MicrophoneFeed.StartMicRecording: Device unable to start recording. Is currently recording");

    // From here to `followRecorder` everything is made ready before the microphone starts, because
    // the capture thread may use it from the first buffer on.
    pitchTracker_.SetSampleRate(Mixer::rate);
    pitchTracker_.SetDetectLevelThreshold(detectLevelThreshold);
    echoCanceller_.reset();
    if (cancelsEcho) echoCanceller_.emplace(audio().mixer.played());
    records_.clear();
    silentSeconds_ = 0;
    followRecorder();
    if (microphone().start(*device, Mixer::rate, 1, *this))
        logInfo("MicrophoneFeed.StartMicRecording:Starting audio input device: {0} sampleRate: {1}", *device,
                Mixer::rate);
}

void MicrophoneFeed::StopMicRecording() {
    // Comes before the check, since a start that still waits has to be called off although nothing
    // records yet.
    starting_.cancel();
    resumeRecording_ = false;
    if (!IsRecording()) return logInfo("MicrophoneFeed.StopMicRecording: Is not recording");
    microphone().stop();
    // After the stop: the other way round, a buffer could still add records to the emptied queue.
    records_.clear();
}

void MicrophoneFeed::onAppFocus(bool hasFocus) {
    if (!hasFocus && IsRecording()) {
        StopMicRecording();
        // Set after the stop, which clears it.
        resumeRecording_ = true;
    } else if (hasFocus && std::exchange(resumeRecording_, false)) {
        StartMicRecording();
    }
}

void MicrophoneFeed::onSampleBuffer(std::span<const float> samples, DateTime timestamp) {
    constexpr float leastStep = 1.f / 65536;  // half of what a microphone tells apart
    // Judged before the echo is taken out. Otherwise a microphone that hears nothing but the app
    // could pass for a deaf one.
    if (std::ranges::any_of(samples, [](float sample) { return std::abs(sample) >= leastStep; }))
        hasHeard_ = true;
    if (!echoCanceller_) return analyse(samples, timestamp);
    echoCanceller_->process(samples, [&](std::span<const float> block) { analyse(block, timestamp); });
}

void MicrophoneFeed::analyse(std::span<const float> samples, DateTime timestamp) {
    // Loaded once, since the main thread may exchange the pointer between the test and the call.
    if (auto* recorder = recorder_.load()) recorder->onSampleBuffer(samples, timestamp);
    pitchTracker_.ProcessBuffer(samples, timestamp);
    records_.send();
}

void MicrophoneFeed::onHandOver() {
    // Each frame without sound adds its length, and a single audible sample sets the sum back to
    // 0. At 60 frames a second, `isDeaf` turns true after about 180 silent frames.
    silentSeconds_ = hasHeard_.exchange(false) ? 0 : silentSeconds_ + Time::realDelta;
    followRecorder();
    if (const auto recorder = heldRecorder_) recorder->onHandOver();
    while (const auto record = records_.take()) {
        // Set before the driver is called, so that `CurrentPitchRecord` agrees with the record it
        // is given.
        currentRecord_ = *record;
        if (pitchDetectDemo) pitchDetectDemo->ProcessPitchRecord(*record);
    }
}

/// The driver may make, exchange or drop its recorder at any time.
void MicrophoneFeed::followRecorder() {
    auto wanted = pitchDetectDemo ? pitchDetectDemo->rec : nullptr;
    if (wanted == heldRecorder_) return;
    // The order matters. The capture thread gets the new pointer first, then the buffer that may
    // still use the old recorder is waited for, and only then is the old one let go. Released
    // earlier, it could be destroyed in the middle of a call.
    recorder_ = wanted.get();
    microphone().waitForBuffer();
    heldRecorder_ = std::move(wanted);
}

void MicrophoneFeed::PauseAllActiveAudioSources() {
    // The list begins anew, so each pause needs its resume before the next one. Sources that
    // aren't playing are left out and stay as they are.
    pausedAudioSources_.clear();
    for (AudioSource* source : world().findAll<AudioSource>()) {
        if (!source->isPlaying()) continue;
        source->pause();
        pausedAudioSources_.emplace_back(source);
    }
}

void MicrophoneFeed::ResumeAllActiveAudioSources() {
    // The exchange empties the list, so a second call resumes nothing. A source may have been
    // destroyed in the meantime, hence the test.
    for (const auto& source : std::exchange(pausedAudioSources_, {}))
        if (source) source->resume();
}

}  // namespace Kelvaro
