#pragma once

#include <atomic>

#include "challenges/profiles/ProfileFolder.h"
#include "engine/audio/Audio.h"
#include "engine/microphone/MicrophoneReceiver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "shared/Narrator.h"

namespace Kelvaro {

class JScene;

/// Lets the child tell of a challenge: record, listen, record again, save. Its object is the whole panel.
class MicrophoneButton : public engine::Component, private engine::MicrophoneReceiver {
public:
    static constexpr int rate = 44100, longestSeconds = 10;

    engine::Ref<engine::Button> button;
    engine::Ref<engine::Image> buttonImage, timeUsed;
    engine::Ref<engine::SceneObject> micOptions;
    std::shared_ptr<engine::Picture> greenMic, redMic;
    Narrator::Clip invitation, optionsExplained, noMicrophone, notSaved;
    bool isRecording = false;

    /// Without a microphone the level goes on instead, and the first time says why.
    void showRecordingButton();
    /// The level goes on, unless the child has begun to tell.
    void callOff();
    void microphoneButtonPressed() { isRecording ? stopRecording() : startRecording(); }
    void playRecording();
    void retakeRecording();
    void saveRecording();
    /// Of a child who leaves without a word on what they have told. What was kept before stays.
    void keepUnlessThere();

    void onFrame() override;
    void onDisable() override;
    void onAppQuit() override { keepUnlessThere(); }
    /// What the room says while nobody looks is none of the child's telling.
    void onAppFocus(bool hasFocus) override {
        if (!hasFocus && isRecording) stopRecording();
    }

    FIELDS(button, buttonImage, timeUsed, micOptions, greenMic, redMic, invitation, optionsExplained,
           noMicrophone, notSaved)
    OPERATIONS(microphoneButtonPressed, playRecording, retakeRecording, saveRecording)

private:
    JScene& scene() const;
    void startRecording();
    void stopRecording();
    void stopListening();
    void endRecording();
    void showRecordingOptions(bool areShown);
    void goOnWithoutMicrophone();
    std::string fileIn(const ProfileFolder& folder) const;
    engine::Routine keep(Narrator::Clip recording);
    void onSampleBuffer(std::span<const float> samples, engine::DateTime) override;

    std::vector<float> samples_;  // the capture thread's while it records
    std::atomic<std::size_t> heard_ = 0;
    std::size_t heardBefore_ = 0;  // a frame ago
    double halted_ = 0;            // seconds in which the microphone has moved no data
    Narrator::Clip recording_;
    engine::VolumeHold music_{engine::AudioGroup::Music};
    bool hasToldOfNoMicrophone_ = false;
};

}  // namespace Kelvaro
