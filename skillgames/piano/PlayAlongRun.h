#pragma once

#include "engine/animation/Tween.h"
#include "skillgames/piano/MidiSections.h"
#include "skillgames/piano/PianoRun.h"

namespace Kelvaro::SkillGame {

/// The music goes on, and the child plays each note as it passes the hit window: the whole piece in one
/// pass, or section by section, each after the teacher.
class PlayAlongRun final : public PianoRun {
public:
    bool usePlayInSections = false;
    bool usePauseOnMissedNote = false;
    bool usePickupBar = false;  // a pass is counted in
    bool useMetronome = false;
    MidiSectionsInfo sections;
    int sectionNr = 0;

    void shapeNotation(Notation::NotationController& view) override;
    void begin() override;
    void end() override;

    std::optional<NoteToPlay> noteToPlay() const override;
    bool isWaiting() const override;
    bool takesAnyOctave() const override;
    const Notation::Note* keyPressed(int midiNoteNr) override;
    void keyReleased(int midiNoteNr) override;
    void struckInVain() override;
    int teachersChannel() const override;

    void onFrame() override;

protected:
    void playedWrong(int midiNoteNr) override;

private:
    using Note = Notation::Note;
    using HitStatus = Note::NoteHitStatus;

    struct Hit {
        engine::Ref<Note> note;
        double ticks;  // where the window was
    };

    // PlayAlongRun.cpp
    void makeRoomForSections();
    void listen();
    engine::Routine beginOnceTold();
    void SetupPianoPlayAlong(bool isUsersTurn);
    void setUpNotation(bool isUsersTurn);
    void markSkippedNotes();
    void selectSection(bool isUsersTurn);
    void MainMidi_HighlightCurrentSection(const MidiSectionInfo& section, bool showAllSectionsBefore);
    void UpdatePlayAlongMainMidiInstruments(bool muteMainMidiTrack);
    void followWithBackground();
    void TimeKeeper_OnBeat(int beat, int beatsOfBar);
    void reachEnd();
    void finishUsersTurn();
    engine::Routine PlayNextSectionOrFinishClap();
    void PlayNextSectionOrFinish();

    // PlayAlongJudging.cpp
    Notation::NotationHitWindow& window() const { return *notation().notationHitWindow; }
    double ticksBesideSong() const;
    bool isCountedIn() const;
    int faults() const;
    int judgedNotes() const;
    bool fits(int midiNoteNr, Note* note) const;
    Note* noteFor(int midiNoteNr) const;
    bool isPaidFor(int midiNoteNr);
    bool isHeardFromBand(int midiNoteNr) const;
    void takeBack();
    void Note_OnNoteHitStatusChange(Note& note, HitStatus before, HitStatus status);
    void count(Note& note, int& counter);
    void MidiAndScrollPause(const Note& missed);
    void MidiAndScrollContinue();
    void MoveNotationBallToTicks(double ticks, float seconds);

    bool isListening_ = false;
    bool isJudging_ = false;
    bool firstTimeUserNotPlaying = true;
    int faultsBeforeTurn_ = 0, judgedBeforeTurn_ = 0;
    std::vector<Hit> hits_;  // in this pass
    double slippedAt_ = 0;   // ticks: when a note was last spoiled
    // On the audio clock: when the pass's first tick is heard, and its last, once that has been sent.
    double startHeardAt_ = 0;
    std::optional<double> endHeardAt_;
    engine::Tween ballMove_;
};

}  // namespace Kelvaro::SkillGame
