/*
 * Joins the microphone's feed to the driver that turns sound into input, and keeps the feed
 * running while the game wants to hear. SetupDetection connects the two and copies the controls
 * into the driver; the handlers do the same for single controls. A routine sets up where that
 * hasn't happened, then checks every two seconds whether a microphone has to be taken again.
 */
#include "instruments/detection/SoundDetection.h"

#include "engine/device/Device.h"
#include "engine/microphone/Microphone.h"

using namespace engine;

namespace Kelvaro::SoundDetection {

REGISTER(SoundDetection);

void SoundDetection::SetupDetection() {
    if (!microphoneFeed) microphoneFeed = get<MicrophoneFeed>();
    if (extraDebugToggle) extraDebug = extraDebugToggle->isOn;
    // Read before the driver's set-up, which turns on its log by inputDebug.
    if (inputDebugToggle) inputDebug = inputDebugToggle->isOn;
    // There is no driver without a feed: other methods check driver_ alone before they use
    // microphoneFeed.
    if (microphoneFeed) driver_ = get<PitchDetectDemo>();
    if (driver_) {
        microphoneFeed->pitchDetectDemo = driver_.get();
        driver_->microphoneFeed = microphoneFeed;
        driver_->SetupDetection();
    }
    if (minRawVolumeToggle) OnMinRawVolumeToggleChanged(minRawVolumeToggle->isOn);
    if (minRawVolumeSlider) OnMinRawVolumeSliderChanged(minRawVolumeSlider.get());
    if (minVolumeToggle) OnMinVolumeToggleChanged(minVolumeToggle->isOn);
    if (minVolumeSlider) OnMinVolumeSliderChanged(minVolumeSlider.get());
    // Asked after the driver's set-up, which finds the piano whose game decides this.
    const bool isWanted = !driver_ || driver_->isWanted();
    if (pitchToggle) pitchToggle->isOn = isWanted;
    OnPitchToggleChanged(isWanted);
}

void SoundDetection::ChangePitchToggle() {
    if (!microphoneFeed) return;
    microphoneFeed->useMicrophone = pitchDectionOn;
    microphoneFeed->StartStopRecordingIfNeeded();
}

bool SoundDetection::lacksMicrophone() const {
    // While the app lacks focus or the permission is still unanswered, no microphone counts as
    // missing.
    return driver_ && driver_->detectionType != PitchDetectDemo::DetectionType::NONE && device().hasFocus() &&
           microphoneFeed->useMicrophone && (!microphoneFeed->IsRecording() || microphoneFeed->isDeaf()) &&
           microphone().permission.isFinished();
}

/// Sets up where no game has, and takes a microphone that is plugged in later.
Routine SoundDetection::watch() {
    // Leaves a game one frame to call SetupDetection itself.
    co_await nextFrame();
    if (!driver_) SetupDetection();
    for (;;) {
        co_await seconds(2);
        // lacksMicrophone comes first: it is true only once the permission is answered, so the
        // result can be read.
        if (!lacksMicrophone() || !microphone().permission.result()) continue;
        if (microphoneFeed->IsRecording()) {
            if (!microphone().isOutdated()) continue;  // it may be muted, and hear again
            microphoneFeed->StopMicRecording();
        }
        if (!microphone().devices().empty()) microphoneFeed->StartMicRecording();
    }
}

void SoundDetection::OnPitchToggleChanged(bool value) {
    pitchDectionOn = value;
    ChangePitchToggle();
}

void SoundDetection::OnMinVolumeSliderChanged(Slider* slider) {
    // The driver cuts this to whole dB, so 7.8 becomes 7; the raw minimum keeps its fraction.
    if (driver_) driver_->SetMinVolumeStrength(slider->value);
}

void SoundDetection::OnMinRawVolumeSliderChanged(Slider* slider) {
    if (driver_) driver_->minMidiRawVolume = slider->value;
}

void SoundDetection::OnMinVolumeToggleChanged(bool value) {
    if (driver_) driver_->filterMinMidiVolumeStrength = value;
}

void SoundDetection::OnMinRawVolumeToggleChanged(bool value) {
    if (driver_) driver_->filterMinMidiRawVolume = value;
}

}  // namespace Kelvaro::SoundDetection
