#pragma once

#include "skillgames/piano/PianoRun.h"

namespace Kelvaro::SkillGame {

/// The teacher plays the whole piece; then the child does, note by note and at its own pace.
class IPlayYouPlayRun final : public PianoRun {
public:
    void shapeNotation(Notation::NotationController& view) override;
    void begin() override;
    void end() override;

    std::optional<NoteToPlay> noteToPlay() const override;
    bool isWaiting() const override { return wanted(); }
    /// On an instrument of one's own it may be in another one.
    bool takesAnyOctave() const override { return piano().press.isOnOwnInstrument(); }
    const Notation::Note* keyPressed(int midiNoteNr) override;
    void keyReleased(int midiNoteNr) override;
    int teachersChannel() const override { return trackNr(); }

protected:
    void playedWrong(int midiNoteNr) override;

private:
    engine::Routine playInTurns();
    void beginUsersTurn();
    void CheckNextPianoMidiNote();
    void ShowHintForNextMidiNote();
    void finishPiece();
    bool isKeyOf(const engine::MidiEvent& note, int midiNoteNr) const;
    bool isLeftOfTeacher(int midiNoteNr) const;
    bool playsOn(int midiNoteNr);
    const engine::MidiEvent* wanted() const { return player().GetMidiEventForTrack(trackNr(), eventNr_); }

    int eventNr_ = -1;        // of the note that is to be played next; -1 when none is left
    int playedOnTo_ = -1;     // the event up to which the child has played on, past the one that is wanted
    double turnBeganAt_ = 0;  // on the audio clock
};

}  // namespace Kelvaro::SkillGame
