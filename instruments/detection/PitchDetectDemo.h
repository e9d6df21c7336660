#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "instruments/detection/ISungPitches.h"
#include "instruments/detection/MidiKeys.h"
#include "instruments/detection/RestingPitch.h"
#include "instruments/keyboard/PianoScript.h"
#include "instruments/listening/IDetectionDriver.h"
#include "instruments/listening/SoundRecorder.h"
#include "instruments/listening/VolumeMonitor.h"

namespace Kelvaro {

/// Makes a game's input of what the microphone hears, while it is the child's turn: notes press their
/// keys of the piano, claps its first key, and in karaoke pitches go to the notation.
///
/// Records and levels reach it on the main thread, and it keeps time by them, not by the frames.
class PitchDetectDemo : public engine::Component, public IDetectionDriver, public IKeyListener {
public:
    enum class DetectionType { NONE, PITCH, CLAP, VOCAL, KARAOKE };

    /// Seconds from the middle of a record's sound until it is handed over.
    static constexpr double hearingDelay = 0.03;
    /// By so much more the first record of a note comes after its beginning: it takes a whole block.
    static constexpr double onsetDelay = 0.025;

    engine::Ref<PianoScript> pianoScript;  // none: the scene's
    engine::Ref<ISungPitches> sungPitches;
    DetectionType detectionType = DetectionType::NONE;
    bool useLog = false;

    // Pitches.
    MidiKeys midiKeys;
    Pitch::PitchRecord lastPitchRecord;
    bool filterMinMidiVolumeStrength = false, filterMinMidiRawVolume = false;
    int minMidiVolumeStrength = 0;  // dB above `lowestSoundVolume`
    float minMidiRawVolume = 0;     // dB
    int lowestSoundVolume = -25;

    // Claps. Levels are dB; the settings count from the next start.
    engine::Ref<SoundDetection::VolumeMonitor> mon;
    int bufferDurationMS = 5000, volumeWindowDurationMS = 200;
    double clapThreshold = -0.5, silenceThreshold = -20;
    int risingEdgeThresholdMS = 1000, maxConsecutiveClapsDelayMS = 100;
    bool useDefaultRecordingDevice = true;
    std::string customRecordingDeviceName;
    int maxLogClapEvents = 50;
    std::deque<SoundDetection::ClapEvent> logClapEvents;  // the oldest first
    int volumeStrength = 0;                               // of the newest level

    void SetupDetection();
    void StartClapRecording();
    /// Starts it, unless it runs.
    void ToggleRecording();
    void StopRecording() override;
    void StopMicRecording();
    bool IsClapRecording() const { return rec && rec->IsRecording(); }
    /// Not where the player has chosen keys.
    bool isWanted() const { return !game() || game()->isHeard(); }
    bool IsUserPlaying() const { return game() && game()->isPlayersTurn(); }
    std::string SelectedRecordingDeviceName() const;

    void SetMinVolumeStrength(float value) { minMidiVolumeStrength = int(value); }
    int FindPitchRecordVolumeStrength(const Pitch::PitchRecord& record) const;
    /// Seconds of sound at the end of the record that was looked at last.
    double soundTime() const;

    void ProcessPitchRecord(const Pitch::PitchRecord& record) override { arrived_.push_back(record); }
    void onFrame() override;
    void onDisable() override { StopRecording(); }

    FIELDS(pianoScript, useLog, filterMinMidiVolumeStrength, filterMinMidiRawVolume, minMidiVolumeStrength,
           minMidiRawVolume, lowestSoundVolume, bufferDurationMS, volumeWindowDurationMS, clapThreshold,
           silenceThreshold, risingEdgeThresholdMS, maxConsecutiveClapsDelayMS, useDefaultRecordingDevice,
           customRecordingDeviceName, maxLogClapEvents)
    OPERATIONS(StartClapRecording, ToggleRecording, StopRecording, StopMicRecording, SetMinVolumeStrength)

private:
    IPianoGame* game() const { return pianoScript ? pianoScript->skillGameManagerPiano() : nullptr; }
    DetectionType FindDectionType() const;
    int strengthOf(double volume) const;
    void pressOnPiano(int index, double age);

    void takeRecords();
    void CheckPitchRecord(const Pitch::PitchRecord& record);
    void releaseSilentKeys();
    void stepPitch(double ago);
    void stepKaraoke(double ago);
    void send(MidiKey& key, double ago);
    void release(MidiKey& key);

    void Setup_Clap();
    void OnVolumeChanged(const SoundDetection::VolumeChangedEvent& level);
    void OnClapReceived(const SoundDetection::ClapEvent& clap);
    void stepClap();

    std::vector<Pitch::PitchRecord> arrived_;   // since the last frame
    RestingPitch restingPitch_;                 // of a song
    std::optional<std::int64_t> clapDetected_;  // when, by the recorder's clock
    bool lastClapDetected_ = false;             // its key is down
};

}  // namespace Kelvaro
