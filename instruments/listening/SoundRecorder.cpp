/*
 * The capture thread writes samples into a ring of 16-bit values and, at the end of each window,
 * looks back over it for the peak. These levels wait in a queue until `onHandOver` passes them on
 * as events. A start needs a device to have been set, and makes the ring if there is none yet.
 */
#include "instruments/listening/SoundRecorder.h"

#include <algorithm>

#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "engine/microphone/Microphone.h"
#include "instruments/listening/Level.h"

namespace Kelvaro::SoundDetection {

using namespace engine;

SoundRecorder::~SoundRecorder() {
    // A microphone that records for another receiver is left running.
    if (Microphone::exists() && microphone().isRecordingFor(*this)) microphone().stop();
}

std::vector<std::string> SoundRecorder::GetRecordingDeviceNames() { return microphone().devices(); }

void SoundRecorder::ResetDefaultRecordingDevice() {
    const auto names = GetRecordingDeviceNames();
    defaultRecordingDeviceName = names.empty() ? "" : names.front();
}

void SoundRecorder::Setup() {
    ResetDefaultRecordingDevice();
    SetBufferProperties(5, 1);
}

void SoundRecorder::SetBufferProperties(double bufferDuration, double volumeWindowDuration) {
    const bool wasRecording = recording_;
    // The capture thread uses the ring while recording, so that has to end before the ring is
    // replaced.
    if (wasRecording) StopRecording();
    bufferDuration = std::clamp(bufferDuration, 1., 30.);
    // Clamped first, because it is the upper limit of the window. The lower limit keeps
    // `windowSamples_` above 0, and `onSampleBuffer` divides by it.
    windowDuration_ = std::clamp(volumeWindowDuration, std::max(MinDuration, 0.00125), bufferDuration);
    windowSamples_ = std::size_t(windowDuration_ * sampleRate);
    recordedSamples_.assign(std::size_t(bufferDuration * sampleRate), 0);
    lastSampleId_ = 0;
    if (!wasRecording) return;
    logInfo("SoundRecord: Restarting Recording");
    StartRecording();
}

bool SoundRecorder::SetRecordingDevice(const std::string& name) {
    if (!contains(GetRecordingDeviceNames(), name)) return false;
    logInfo("SoundRecord: Setting RecordingDevice as {0}", name);
    recordingDevice_ = name;
    return true;
}

std::optional<std::string> SoundRecorder::FindRecordingDevice() {
    std::optional<std::string> found;
    for (const std::string& name : GetRecordingDeviceNames())
        if (name.find("Microphone") != std::string::npos || name.find("microphone") != std::string::npos)
            found = name;
    return found;
}

void SoundRecorder::StartRecording() {
    if (!recordingDevice_) return logInfo("SoundRecorder: No recording device set");
    // Before the flag is set: from then on the capture thread may write to the ring, and `Setup`
    // would take it for a restart.
    if (recordedSamples_.empty()) Setup();
    recording_ = true;
    // If the microphone runs already, the flag alone lets its samples in.
    if (!microphone().isRecording())
        microphone().start(FindRecordingDevice().value_or(*recordingDevice_), sampleRate, 1, *this);
    RecordingStatusChanged(RecordingStatus::RECORDING);
}

void SoundRecorder::StopRecording() {
    // Only a recorder that was recording stops the microphone, so a second call leaves it alone.
    // Levels not yet handed over are dropped.
    if (recording_.exchange(false)) microphone().stop();
    elapsedSamples_ = 0;
    levels_.clear();
}

void SoundRecorder::onSampleBuffer(std::span<const float> samples, DateTime) {
    // Measured even when not recording, so `audioVal` follows whatever sound arrives.
    const float peak = peakOf(samples);
    audioVal_.store(peak * peak, std::memory_order_relaxed);
    if (!recording_) return;
    for (float sample : samples) {
        if (++lastSampleId_ == recordedSamples_.size()) lastSampleId_ = 0;
        // Full scale, 1, becomes 32767, the most that 16 bits hold.
        recordedSamples_[lastSampleId_] = std::int16_t(sample * 32767);
        ++elapsedSamples_;
        // Slot 0 counts too, so a ring of 5 s with windows of 1 s gives five levels a round. Each
        // is timed by samples, not by a clock, so several windows in one buffer get their own
        // times.
        if (lastSampleId_ % windowSamples_ == 0)
            levels_.add({windowVolume(), elapsedSamples_ * 1000 / sampleRate});
    }
    elapsedMilliSeconds_ = elapsedSamples_ * 1000 / sampleRate;
    levels_.send();
}

double SoundRecorder::windowVolume() const {
    int peak = 0;
    // Runs backwards from the newest sample and goes from slot 0 to the last one. A window is no
    // longer than the ring, so no slot is read twice.
    for (std::size_t count = 0, id = lastSampleId_; count < windowSamples_; ++count) {
        peak = std::max(peak, std::abs(recordedSamples_[id]));
        id = (id == 0 ? recordedSamples_.size() : id) - 1;
    }
    return decibelsOf(peak);
}

void SoundRecorder::onHandOver() {
    while (const auto level = levels_.take()) VolumeChanged(*level);
}

}  // namespace Kelvaro::SoundDetection
