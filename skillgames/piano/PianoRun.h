#pragma once

#include <optional>

#include "instruments/keyboard/PianoScript.h"
#include "playalong/NotationController.h"

namespace Kelvaro::SkillGame {

class SkillGameManagerPiano;

/// One way to play a piece. It stands beside its game, which loads each piece and hands on the keys.
class PianoRun : public engine::Component {
public:
    /// Before the piece's page is built.
    virtual void shapeNotation(Notation::NotationController& view) = 0;
    /// Song and page are there.
    virtual void begin() = 0;
    /// The piece is given up, or the level is over.
    virtual void end() = 0;

    virtual std::optional<NoteToPlay> noteToPlay() const = 0;
    // Only in the child's turn. The first gives the note that has been played, none for a wrong key.
    virtual const Notation::Note* keyPressed(int midiNoteNr) = 0;
    virtual void keyReleased(int midiNoteNr) = 0;
    virtual void struckInVain() {}
    /// Where the teacher's notes are heard.
    virtual int teachersChannel() const = 0;

protected:
    SkillGameManagerPiano& game() const;
    PianoScript& piano() const;
    MidiSeqKaraokeScript& player() const;
    Notation::NotationController& notation() const;
    int trackNr() const;
    /// Narrows the keyboard to the notes of the child's track, and enables only these.
    void offerKeys(const PianoScript::UsedNotes& used) const;
};

}  // namespace Kelvaro::SkillGame
