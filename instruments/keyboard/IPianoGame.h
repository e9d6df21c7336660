#pragma once

#include <optional>

#include "engine/core/Object.h"

namespace Kelvaro {

class Musician;

/// A written note that the child is to play.
struct NoteToPlay {
    int midiNumber = 0;
    engine::Ref<engine::Object> note;  // the notation's own
};

/// The game that a keyboard serves. Notes are MIDI notes; a duration of -1 isn't known yet.
class IPianoGame {
public:
    virtual ~IPianoGame() = default;

    virtual bool IsClapGame() const = 0;
    virtual bool IsKaraokeGame() const = 0;
    virtual bool isPlayersTurn() const = 0;
    /// Whether the key that is being pressed counts for its note in all octaves, and so is one stroke with
    /// them.
    virtual bool takesAnyOctave() const { return false; }
    /// Through the microphone, as well as by its keys.
    virtual bool isHeard() const { return true; }
    virtual Musician* mainCharacter() const = 0;
    virtual int getNextPianoNoteToPlay() = 0;
    virtual std::optional<NoteToPlay> FindNextPianoNoteAsNoteToPlay() = 0;

    /// Claps have no pitch: from now on every key is the right one.
    virtual void acceptAnyNote() {}

    /// Once for each stroke; see `Strokes`.
    virtual void notePlayed(int note, float duration) = 0;
    virtual void noteReleased(int note, float duration) = 0;
    /// Of what the microphone presses some is talk, or left over from the band. This key's pitch has been
    /// held as only one that is played or sung is.
    virtual void toneHeld(int /*note*/) {}
    /// Clapper or drum, where no note is wanted.
    virtual void struckInVain() {}
    /// Whatever the app plays, as it is heard.
    virtual void MidiOutMonitorNoteOn(int /*note*/, int /*volume*/, int /*channel*/) {}
    virtual void MidiOutMonitorNoteOff(int /*note*/, int /*volume*/, int /*channel*/) {}
};

}  // namespace Kelvaro
