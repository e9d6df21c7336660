#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "engine/midi/ShortMessage.h"
#include "engine/ui/Control.h"
#include "instruments/keyboard/IKeyListener.h"
#include "instruments/keyboard/IPerformPlayer.h"
#include "instruments/keyboard/IPianoGame.h"
#include "instruments/keyboard/PianoKeyScript.h"
#include "instruments/keyboard/PianoOverlays.h"
#include "instruments/keyboard/Strokes.h"
#include "shared/PianoScriptBase.h"
#include "shared/Range.h"

namespace Kelvaro {

/// How a key came to be pressed.
struct KeyPress {
    enum class By { Finger, MidiKeyboard, Microphone };

    By by = By::Finger;
    double age = 0;  // seconds: what is sung or clapped takes a while to be heard

    bool isOnOwnInstrument() const { return by != By::Finger; }
};

/// The keyboard on the screen. Fingers, a MIDI keyboard and whoever calls `playPianoNote` sound through
/// it, and the game that it serves hears of each note. README.md shows how to put one into a scene.
///
/// A key's *index* is its distance from `pianoOffset`; a *note* is a MIDI note.
class PianoScript : public SharedInterfaces::PianoScriptBase, public PianoOverlays {
public:
    enum class PianoState { Disabled, Enabled };
    using UsedNotes = std::map<int, int>;  // how often each note comes

    int pianoOffset = 60;    // the note of index 0
    int pianoKeyCount = 24;  // from there upwards
    std::vector<Part> pianoKeys;
    std::vector<Part> pianoKeys_Small;  // those of them that make the small keyboard
    bool smallKeyboardAllowed = true, smallKeyboardInUse = false;
    engine::ColorBlock whitePianoNoteColorBlock, blackPianoNoteColorBlock;
    engine::Ref<engine::Label> textLeft, textRight;  // the lowest and the highest note
    bool usePianoKeyHighlightedByID = true;
    bool pianoOnScreen = false;  // slid up from where it stood, or there from the start
    bool useLog = false;

    // Whom it serves.
    bool pianoSkillGame = false;
    Part skillGameManager;  // with a component that is an `IPianoGame`
    bool allowPianoGameMultiplePresses = false;
    bool kelvaroPerform = false;  // it plays the composer's selected musician
    engine::Ref<IPerformPlayer> kelvaroPerformPlayer;

    // In a game.
    engine::Ref<IKeyListener> pitchDetectDemo;
    /// Of the key that the game is being told of.
    KeyPress press;
    bool isPressed = false;
    engine::Ref<PianoKeyScript> pressedPianoKeyScript;
    /// Each frame: the key that is held, or none. For what shows how long that has been.
    engine::Event<SharedInterfaces::IPianoKeyScript*> onHeldKey;

    /// Whether keys may be tapped.
    PianoState pianoState() const { return pianoState_; }
    void setPianoState(PianoState state);
    engine::Event<> PianoStateChange;

    // Playing. Without `midiOut` it is only seen and judged, as for a note that was sung.

    void playPianoNote(int index, bool midiOut = true, const KeyPress& how = {});
    void stopPianoNote(int index, bool midiOut = true);
    /// For the buttons of drum and clapper.
    void hitRhythmInstrument() { playPianoNote(0); }
    void releaseRhythmInstrument() { stopPianoNote(0); }
    void ProcessPianoSkillGamePitch(int note);
    /// While the keyboard is hidden only whoever performs is heard. The band composer hands over its own
    /// port's, other keyboards hear the scene's.
    void takeFromMidiKeyboard(const engine::ShortMessage& message);

    // Keys. None, or nothing done, where there is no such key.

    PianoKeyScript* getPianoKeyByNoteNr(int index) const;
    PianoKeyScript* GetPianoKeyScriptByPitch(int note) const;
    SharedInterfaces::IPianoKeyScript* GetIPianoKeyScriptByPitch(int note) override {
        return GetPianoKeyScriptByPitch(note);
    }
    bool isPianoNoteValid(int note) const { return GetPianoKeyScriptByPitch(note); }
    void SetPianoKeyPressedByNoteNr(int index, bool isDown);
    void highlightPianoNote(int note) { highlight(note, true); }
    void deHighlightPianoNote(int note) { highlight(note, false); }
    void deHighlightAllPianoNotes();
    void enablePianoNote(int note) { setKeys({{note, 1}}, PianoKeyScript::KeyState::Enabled); }
    void disablePianoNote(int note) { setKeys({{note, 1}}, PianoKeyScript::KeyState::Disabled); }
    void enabledUsedNotes(const UsedNotes& notes) { setKeys(notes, PianoKeyScript::KeyState::Enabled); }
    void disableUsedNotes(const UsedNotes& notes) { setKeys(notes, PianoKeyScript::KeyState::Disabled); }
    void enableAllPianoButtons() { setAllKeys(PianoKeyScript::KeyState::Enabled); }
    void disableAllPianoButtons() { setAllKeys(PianoKeyScript::KeyState::Disabled); }

    // Octaves and ranges.

    /// By an octave, between 36 and 84.
    void offSetUp();
    void offSetDown();
    void moveOffset(int semitones) { pianoOffset += semitones; }
    void setOffset(int offset);
    void resetOffset() { setOffset(pianoOffsetDefault); }
    int getPianoOffsetUpper() const { return pianoOffset + pianoKeyCount - 1; }
    /// Takes the small keyboard where that has all the notes. Like the next it disables every key:
    /// the caller enables those that it needs.
    void adjustOffsetToRange(const SharedUtil::RangeInt& range);
    void adjustKeyboardToRange(const SharedUtil::RangeInt&) { disableAllPianoButtons(); }
    /// One octave takes the whole width.
    void SetupSmallKeyboard();
    void adjustOffsetToRangeNew(const SharedUtil::RangeInt& range) {
        pianoOffset = 24 * ((range.Minimum + 12) / 24) + 12;
    }

    // Sliding, down below the screen's edge and up from there.

    void showPianoKeyboardOnScreen();
    /// No musician is selected afterwards.
    void hidePianoKeyboardOffScreen();
    void openClosePiano() { pianoOnScreen ? hidePianoKeyboardOffScreen() : showPianoKeyboardOnScreen(); }

    // The game. Without one the answers are no, 0 and none.

    IPianoGame* skillGameManagerPiano() const;
    bool IsClapGame() override;
    bool IsKaraokeGame() override;
    int getNextPianoNoteToPlay() const;
    std::optional<NoteToPlay> FindNextPianoNoteAsNoteToPlay() const;
    bool isPianoNoteCorrect(int index) const { return index + pianoOffset == getNextPianoNoteToPlay(); }
    /// That the rhythm instrument stands for while it is held.
    const std::optional<NoteToPlay>& getLastPlayedPianoNote() const { return lastPlayedPianoNote; }
    void MidiOutMonitorNoteOn(int note, int volume, int channel);
    void MidiOutMonitorNoteOff(int note, int volume, int channel);

    // The clapper in a clap game, else the drum.
    void showRhythmInstrument() { IsClapGame() ? showRhythmClapper() : showRhythmDrum(); }
    void disableRhythmInstrumentWhileListening() {
        IsClapGame() ? disableRhythmClapperWhileListening() : disableRhythmDrumWhileListening();
    }
    void enableRhythmInstrumentForPlaying() {
        IsClapGame() ? enableRhythmClapperForPlaying() : enableRhythmDrumForPlaying();
    }

    void onCreate() override;
    void onFrame() override;
    void onAppFocus(bool hasFocus) override;
    void onDisable() override;

    MORE_FIELDS(PianoOverlays, pianoOffset, pianoKeyCount, pianoKeys, pianoKeys_Small, smallKeyboardAllowed,
                whitePianoNoteColorBlock, blackPianoNoteColorBlock, textLeft, textRight, pianoOnScreen,
                useLog, pianoSkillGame, skillGameManager, allowPianoGameMultiplePresses, kelvaroPerform)
    OPERATIONS(hitRhythmInstrument, releaseRhythmInstrument, offSetUp, offSetDown, resetOffset,
               showPianoKeyboardOnScreen, hidePianoKeyboardOffScreen, openClosePiano, showRhythmInstrument)

private:
    /// As it began, so that it ends even if offset or musician have changed meanwhile.
    struct Sounding {
        int note, channel;
        int heard;  // of that note: there may be only one drum
    };

    // PianoScript.cpp
    void highlight(int note, bool isOn);
    void setKeys(const UsedNotes& notes, PianoKeyScript::KeyState state);
    void setAllKeys(PianoKeyScript::KeyState state);
    void showRange();
    void slideTo(bool isOnScreen);
    void leaveSmallKeyboard();
    void placeSmallKeys(const std::function<float(float)>& place);

    // PianoScriptPlaying.cpp
    bool beginsStroke(int note);
    bool clapsNow(bool midiOut);
    void sound(int index, int channel, int heard);
    void endSound(int index);
    void silence();
    Musician* performer() const;
    void perform(Musician& musician, int index);
    void pressInGame(int index, bool isNew);
    void releaseInGame(int index);

    std::map<int, engine::Ref<PianoKeyScript>> pianoKeyScripts;  // by index
    std::map<int, Sounding> sounding_;                           // by index
    std::map<int, int> midiKeysDown_;                            // the index of each note, as it was pressed
    Strokes strokes_;                                            // in the child's turn
    std::optional<NoteToPlay> lastPlayedPianoNote;
    PianoState pianoState_ = PianoState::Enabled;
    int pianoOffsetDefault = 60;
    float startPositionY = 0;
    engine::Vec2 smallKeyboardEdges_{0};  // of its octave on the whole keyboard
    bool stoodOnScreen_ = false;
};

}  // namespace Kelvaro
