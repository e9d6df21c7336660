#pragma once

#include <vector>

#include "instruments/keyboard/PianoScript.h"
#include "instruments/monitors/GuitarNoteHighlighter.h"
#include "instruments/monitors/MidiOutMonitor.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

namespace Kelvaro {

/// On the first-run screens a small game: a tune lights its keys, and the child plays it again.
/// Elsewhere it shows the notes of channel 1 on a guitar's fingerboard, or logs what is heard.
class KelvaroMidiMonitor : public MidiOutMonitor {
public:
    using Part = engine::Ref<engine::SceneObject>;

    // What is logged of each message, and which of them are followed.
    bool rawMessage = true, command = true, channel = true;
    bool noteOn = true, noteOff = true, pedalOn = true, pedalOff = true;

    Part onboardingQuorvanManager;  // with it the game runs
    engine::Ref<PianoScript> pianoScript;
    engine::Ref<MidiSeqKaraokeScript> midiSeqKaraokeScript;  // plays the tune
    std::vector<int> notesPlayedList;                        // still to be played, in order
    Part wrongSound, correctSound;                           // sound as they are shown
    Part keyboardOverlay, helperArrowPiano;                  // may be missing
    /// For the first-run screens to celebrate and go on.
    engine::Event<> onAllNotesPlayed;
    bool userStartedPlaying = false, finishedPlayingSample = false, userFinishedPlayingAllNotes = false;

    bool showGuitarNotes = false;
    engine::Ref<GuitarNoteHighlighter> guitarNoteHighlighter;  // none: the scene's

    void userStartsPlaying() { userStartedPlaying = true; }
    void finishedPlaying();
    void userSuccessFullyFinishedAllNotes();

    void onCreate() override;
    void onDisable() override;

    FIELDS(rawMessage, command, channel, noteOn, noteOff, pedalOn, pedalOff, onboardingQuorvanManager,
           pianoScript, midiSeqKaraokeScript, notesPlayedList, wrongSound, correctSound, keyboardOverlay,
           helperArrowPiano, onAllNotesPlayed, showGuitarNotes, guitarNoteHighlighter)

private:
    void log(const engine::ShortMessage& message) const;
    void takeNoteOn(int note, int volume, int onChannel);
    void takeNoteOff(int note, int onChannel);
    void setUpGame();
    void judge(int note);
    void pointAt(int note);
    GuitarNoteHighlighter* fingerboardFor(int onChannel);

    bool onboardingPianoGameSetup = false;
    Strokes strokes_;
};

}  // namespace Kelvaro
