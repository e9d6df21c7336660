#pragma once

#include <array>
#include <map>
#include <vector>

#include "creation/composer/player/ClipVoices.h"
#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "engine/ui/Image.h"
#include "instruments/keyboard/IPerformPlayer.h"

namespace Kelvaro {

class Kelvaromal;

enum class KelvaroPerformPlayerState { Stopped = 0, isPlaying = 1, Recording = 3 };

/// The band composer's loop: it runs by the audio clock over its pages and round again, has the musicians
/// play their clips, clicks, and records what the keyboard plays.
class KelvaroPerformPlayer : public engine::Component, public IPerformPlayer {
public:
    using State = KelvaroPerformPlayerState;
    static constexpr int ORDER_EXECUTION = -1;  // before all that shows where it stands
    static constexpr float performTimerLoop = Perform::pageSeconds;

    engine::Ref<Kelvaromal> kelvaromal;
    engine::Ref<engine::Image> playButton, recordingButton;
    std::shared_ptr<engine::Picture> stopPlayingSprite;
    std::vector<engine::Ref<engine::SceneObject>> metronomeOnObjects;
    int metronomeMidiNrFirst = 76, metronomeMidiNr = 77;

    // To be read; the operations change them.
    State performPlayerState = State::Stopped;
    double performTimer = 0;  // seconds of loop time that have been sent, over all pages
    int currentPage = 1, availablePages = 1;
    float tempo = 1;
    std::array<int, Perform::positions + 1> volumes{100, 100, 100, 100, 100};  // as a scene has them
    bool useMetronome = false;
    engine::Ref<CharacterScript> kelvaroCharacter;  // the selected one
    ClipVoices voices;

    /// For whoever else sounds in the loop.
    engine::Event<const LoopStretch&> onStretch;
    /// A note was played that there is no room for.
    engine::Event<> onFull;

    /// From the beginning.
    void StartPlaying();
    /// From where it stands.
    void StartRecording() { enter(State::Recording); }
    void hardStop() { enter(State::Stopped); }
    void enter(State state);
    void startStopPlaying() { performPlayerState == State::isPlaying ? hardStop() : StartPlaying(); }
    void startStopRecording() { isRecording() ? hardStop() : StartRecording(); }
    bool isRunning() const { return performPlayerState != State::Stopped; }

    void goToPage(int page);
    void addPage();
    void setNewAvailablePages(int count);
    /// The time of the loop that comes out of the speakers now: what is seen and recorded goes by it.
    double heardTimer() const;
    int heardPage() const { return int(heardTimer() / performTimerLoop) + 1; }

    void changeTempo(float newTempo);
    void changeVolume(int index, int volume);
    /// And the volumes.
    void setDefaultTempo();
    void setDefaultVolume();
    void enableMetronome();

    /// Before the clip or the instrument that they belong to is another one.
    void endHeldNotes();
    void ResetCharacterRecording();
    void ResetAllCharacterRecordings();

    CharacterScript* selectedCharacter() const override { return kelvaroCharacter.get(); }
    bool isRecording() const override { return performPlayerState == State::Recording; }
    void recordNoteOn(int note, int velocity) override;
    void recordNoteOff(int note) override;

    void onStart() override;
    void onFrame() override;
    void onDisable() override { voices.releaseAll(); }

    FIELDS(kelvaromal, playButton, recordingButton, stopPlayingSprite, metronomeOnObjects,
           metronomeMidiNrFirst, metronomeMidiNr)
    OPERATIONS(StartPlaying, StartRecording, hardStop, startStopPlaying, startStopRecording, goToPage,
               setDefaultTempo, enableMetronome, ResetCharacterRecording, ResetAllCharacterRecordings)

private:
    void ResetTimer(double time);
    void advance(double seconds);
    void play(const LoopStretch& stretch);
    void click(const LoopStretch& stretch) const;

    struct Held {
        double time;   // of the loop, when it began
        double since;  // on the audio clock
    };
    double length() const { return performTimerLoop * float(availablePages); }

    std::map<int, Held> held_;    // recorded notes whose keys are down
    double performTimerLast = 0;  // of the audio clock
    double startedAt_ = 0;        // likewise: nothing before it is on its way to the speakers
};

}  // namespace Kelvaro
