#pragma once

#include "engine/ui/forms/Slider.h"
#include "engine/ui/forms/Toggle.h"
#include "instruments/detection/PitchDetectDemo.h"
#include "instruments/listening/MicrophoneFeed.h"

namespace Kelvaro::SoundDetection {

/// Sets a game listening: it joins the feed and the driver on its object, and switches the microphone
/// on where the game wants to hear. The controls are a tester's, and may be missing.
class SoundDetection : public engine::Component {
public:
    // For developers, in every scene.
    static inline bool forceClap = false;   // claps, whatever the game
    static inline bool extraDebug = false;  // the keys that are heard are drawn
    static inline bool inputDebug = false;  // each record is logged

    engine::Ref<engine::Toggle> pitchToggle, minVolumeToggle, minRawVolumeToggle;
    engine::Ref<engine::Toggle> extraDebugToggle, inputDebugToggle;
    engine::Ref<engine::Slider> minVolumeSlider, minRawVolumeSlider;
    bool pitchDectionOn = false;
    engine::Ref<MicrophoneFeed> microphoneFeed;

    /// As the game starts.
    void SetupDetection();
    /// Tells the feed of `pitchDectionOn`.
    void ChangePitchToggle();
    void TogglePitchDetection() { pitchDectionOn = !pitchDectionOn; }
    /// What the child sings, plays or claps now reaches the game.
    bool isListening() const {
        return driver_ && driver_->IsUserPlaying() && microphoneFeed->IsRecording() &&
               !microphoneFeed->isDeaf();
    }
    /// The game wants to hear, and there is no microphone that it may use, or a muted one.
    bool lacksMicrophone() const;

    void OnPitchToggleChanged(bool value);
    void OnMinVolumeSliderChanged(engine::Slider* slider);
    void OnMinRawVolumeSliderChanged(engine::Slider* slider);
    void OnMinVolumeToggleChanged(bool value);
    void OnMinRawVolumeToggleChanged(bool value);
    void OnExtraDebugToggleChanged(bool value) { extraDebug = value; }
    void OnInputDebugToggleChanged(bool value) { inputDebug = value; }

    void onStart() override { run(watch()); }

    FIELDS(pitchToggle, minVolumeToggle, minRawVolumeToggle, extraDebugToggle, inputDebugToggle,
           minVolumeSlider, minRawVolumeSlider, microphoneFeed)
    OPERATIONS(SetupDetection, ChangePitchToggle, TogglePitchDetection, OnPitchToggleChanged,
               OnMinVolumeSliderChanged, OnMinRawVolumeSliderChanged, OnMinVolumeToggleChanged,
               OnMinRawVolumeToggleChanged, OnExtraDebugToggleChanged, OnInputDebugToggleChanged)

private:
    engine::Routine watch();

    engine::Ref<PitchDetectDemo> driver_;  // from the set-up on
};

}  // namespace Kelvaro::SoundDetection
