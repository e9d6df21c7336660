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
    /// The song stands until that note is played.
    virtual bool isWaiting() const { return false; }
    /// Whether the key that is being pressed counts for its note in all octaves.
    virtual bool takesAnyOctave() const = 0;
    // Only in the child's turn. The first gives the note that has been played, none for a wrong key.
    virtual const Notation::Note* keyPressed(int midiNoteNr) = 0;
    virtual void keyReleased(int midiNoteNr) = 0;
    /// A wrong pitch through the microphone may be talk, or what is left of the band. Only once it is held as
    /// a note it costs as much as a wrong key.
    void toneHeld(int midiNoteNr);
    virtual void struckInVain() {}
    /// Nobody speaks. What is said of a missing microphone comes before the music, like the task.
    bool isQuiet() const;
    /// Where the teacher's notes are heard.
    virtual int teachersChannel() const = 0;

protected:
    /// For `keyPressed`: has it cost what it costs, now or once it is known to be played.
    void judgeWrong(int midiNoteNr);
    virtual void playedWrong(int /*midiNoteNr*/) {}
    bool isFromMicrophone() const { return piano().press.by == KeyPress::By::Microphone; }

    SkillGameManagerPiano& game() const;
    PianoScript& piano() const;
    MidiSeqKaraokeScript& player() const;
    Notation::NotationController& notation() const;
    int trackNr() const;
    /// Narrows the keyboard to the notes of the child's track, and enables only these.
    void offerKeys(const PianoScript::UsedNotes& used) const;

private:
    std::optional<int> doubtfulPitch_;
};

}  // namespace Kelvaro::SkillGame
