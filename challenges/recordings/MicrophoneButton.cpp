/*
 * Leads the child from the invitation through recording and listening to saving, then lets the
 * scene go on. The capture thread fills samples_ through onSampleBuffer and counts in heard_,
 * while onFrame watches that count and ends a recording that is full or has come to a halt.
 * Stopping moves the samples into recording_, which playing, retaking and saving work on. Where no
 * microphone can be used, the panel hides and the scene goes on at once.
 */
#include "challenges/recordings/MicrophoneButton.h"

#include "challenges/picture/JScene.h"
#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/microphone/Microphone.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MicrophoneButton);

JScene& MicrophoneButton::scene() const { return *object().getAbove<JScene>(); }

void MicrophoneButton::showRecordingButton() {
    if (microphone().devices().empty()) return goOnWithoutMicrophone();
    object().show();
    showRecordingOptions(false);
    scene().instructions->say(invitation);
    tween(*this).value(0.f, 1.f, 1, [this](float alpha) { get<CanvasGroup>()->alpha = alpha; });
}

void MicrophoneButton::goOnWithoutMicrophone() {
    // The flag is set in the same step, so the narrator explains this once and later calls just go
    // on.
    if (!std::exchange(hasToldOfNoMicrophone_, true)) scene().narrator->say(noMicrophone);
    object().hide();
    scene().recordingFinished();
}

void MicrophoneButton::callOff() {
    if (!object().isActive() || isRecording || micOptions->isActive()) return;
    scene().narrator->hush();
    object().hide();
    scene().recordingFinished();
}

void MicrophoneButton::showRecordingOptions(bool areShown) {
    // keep() switches the panel's input off, so it has to come back on for the next recording.
    get<CanvasGroup>()->interactable = true;
    micOptions->setActive(areShown);
    button->object().setActive(!areShown);
    buttonImage->picture = greenMic;
    timeUsed->fillAmount = 0;
}

void MicrophoneButton::startRecording() {
    scene().instructions->say(nullptr);  // nor again: it would be on the recording
    // All ten seconds, 441000 samples, are allocated before the microphone starts, so the buffer
    // doesn't move while the capture thread writes to it.
    samples_.assign(rate * longestSeconds, 0);
    heard_ = heardBefore_ = 0;
    halted_ = 0;
    const auto devices = microphone().devices();
    isRecording = !devices.empty() && microphone().start(devices.front(), rate, /*channels=*/1, *this);
    if (!isRecording) return goOnWithoutMicrophone();
    buttonImage->picture = redMic;
}

void MicrophoneButton::onSampleBuffer(std::span<const float> samples, DateTime) {
    // Cut to the room that is left: with 100 samples free, a buffer of 512 gives 100 and later
    // ones give none.
    const std::size_t count = std::min(samples.size(), samples_.size() - heard_);
    std::copy_n(samples.begin(), count, samples_.data() + heard_);
    // Raised only after the copy, so whoever reads the count finds those samples already written.
    heard_ += count;
}

/// The music would be on the recording, and drown it as it is played.
void MicrophoneButton::onFrame() {
    const bool isPlaying = recording_ && scene().narrator->isSaying(recording_);
    music_.set(isRecording || isPlaying ? 0 : 1);
    if (!isRecording) return;
    constexpr double longestHalt = 3;
    // One reading serves the whole frame, as the capture thread may raise the count in between.
    const std::size_t heard = heard_;
    timeUsed->fillAmount = float(heard) / (rate * longestSeconds);
    // The halt grows only while the count stands still; new samples set it back to 0.
    halted_ = std::exchange(heardBefore_, heard) == heard ? halted_ + Time::delta : 0;
    const bool isGone = !microphone().isRecordingFor(*this) || halted_ > longestHalt;
    // With nothing heard there is nothing to offer. If some sound came before the halt, the branch
    // below offers that instead.
    if (isGone && heard == 0) {
        stopListening();
        goOnWithoutMicrophone();
    } else if (isGone || heard == samples_.size()) {
        stopRecording();
    }
}

void MicrophoneButton::onDisable() {
    stopListening();
    // onFrame otherwise sets the volume, so the music must be let go here or it could stay silent
    // after the panel is gone.
    music_.set(1);
}

void MicrophoneButton::stopListening() {
    if (!std::exchange(isRecording, false)) return;
    // Another receiver may have the microphone by now, and its recording must go on.
    if (microphone().isRecordingFor(*this)) microphone().stop();
}

void MicrophoneButton::endRecording() {
    // Capture has to end before samples_ is moved away, as the capture thread writes to it.
    stopListening();
    recording_ = std::make_shared<AudioClip>("recording", 1, rate, std::move(samples_));
}

void MicrophoneButton::stopRecording() {
    endRecording();
    showRecordingOptions(true);
    scene().instructions->say(optionsExplained);
}

void MicrophoneButton::playRecording() { scene().narrator->say(recording_); }

void MicrophoneButton::retakeRecording() {
    recording_ = nullptr;
    showRecordingButton();
}

/// The scene is at the next challenge already, so the finished one is counted from 1.
std::string MicrophoneButton::fileIn(const ProfileFolder& folder) const {
    return folder.recording(scene().number, scene().steps->activeChallenge);
}

void MicrophoneButton::saveRecording() {
    // Taking the clip out means that a second press finds none and saves nothing.
    if (const auto recording = std::exchange(recording_, nullptr)) run(keep(recording));
}

void MicrophoneButton::keepUnlessThere() {
    constexpr std::size_t shortest =
        rate;  // a slip of the finger tells nothing, and would keep out what does
    if (isRecording) endRecording();
    const auto recording = std::exchange(recording_, nullptr);
    if (heard_ < shortest) return;
    const auto folder = recording ? JUserManager::Instance->folderToKeep() : std::nullopt;
    const std::string file = folder ? fileIn(*folder) : "";
    if (folder && !files().exists(file)) files().writeLater(file, recording->toWav());
}

/// The next challenge waits until the disk has it, or the child has heard that it couldn't be kept.
Routine MicrophoneButton::keep(Narrator::Clip recording) {
    Narrator& narrator = *scene().narrator;
    narrator.hush();
    get<CanvasGroup>()->interactable = false;  // there is nothing left to repeat
    // Without a folder to keep it in, the recording is dropped and the level goes on.
    if (const auto folder = JUserManager::Instance->folderToKeep()) {
        const auto writing = files().writeLater(fileIn(*folder), recording->toWav());
        co_await until([writing] { return writing.isFinished(); });
        if (!writing.result()) {
            logError("MicrophoneButton.saveRecording - The recording can't be saved");
            narrator.say(notSaved);
            co_await until([&narrator] { return narrator.isSilent(); });
        }
    }
    scene().recordingFinished();
    object().hide();
}

}  // namespace Kelvaro
