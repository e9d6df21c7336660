// Between the keyboard and the piano game's run.

#include "playerdata/UserManagerScript.h"
#include "skillgames/piano/SkillGameManagerPiano.h"
#include "skillgames/piano/UserTempo.h"

namespace Kelvaro::SkillGame {

bool SkillGameManagerPiano::isHeard() const {
    return _isClapGame || _isKaraokeGame || userManager().pdata().inputMethod == noteRecognition;
}

std::optional<NoteToPlay> SkillGameManagerPiano::FindNextPianoNoteAsNoteToPlay() {
    return IsUserPlaying() ? pianoRun->noteToPlay() : std::nullopt;
}

int SkillGameManagerPiano::getNextPianoNoteToPlay() {
    return FindNextPianoNoteAsNoteToPlay().value_or(NoteToPlay()).midiNumber;
}

/// Within a chord each octave is a note of its own.
bool SkillGameManagerPiano::takesAnyOctave() const {
    const auto next = pianoRun->noteToPlay();
    const auto* note = next ? dynamic_cast<const Notation::Note*>(next->note.get()) : nullptr;
    return pianoRun->takesAnyOctave() && !(note && note->ticksOn == latestPlayed_);
}

/// A MIDI keyboard can't be locked, so keys also come while it isn't the child's turn.
void SkillGameManagerPiano::notePlayed(int note, float) {
    if (!IsUserPlaying() || _isKaraokeGame) return;
    hearingDelay = float(pianoScript->press.age);
    const Notation::Note* written = pianoRun->keyPressed(note);
    if (written) latestPlayed_ = written->ticksOn;
    if (PianoKeyScript* key = pianoScript->pressedPianoKeyScript.get(); key && written) {
        const double seconds =
            mainMidiSeqKaraokeScript->TicksToTime(double(written->ticksOff - written->ticksOn));
        key->isCorrectNote = true;
        key->setCorrectNoteDuration(float(1000 * seconds / speed));
    }
}

void SkillGameManagerPiano::noteReleased(int note, float) {
    // A keyboard that takes several keys at once never says that none is held.
    if (noteDurationDisplay) noteDurationDisplay->SetPressedKey(nullptr);
    if (IsUserPlaying() && !_isKaraokeGame) pianoRun->keyReleased(note);
}

void SkillGameManagerPiano::toneHeld(int note) {
    if (IsUserPlaying()) pianoRun->toneHeld(note);
}

void SkillGameManagerPiano::struckInVain() {
    if (IsUserPlaying()) pianoRun->struckInVain();
}

void SkillGameManagerPiano::MidiOutMonitorNoteOn(int note, int, int channel) {
    if (pianoGameState == PianoGameState::PlayingBeforeUser && channel == pianoRun->teachersChannel())
        pianoScript->highlightPianoNote(note);
}

/// The end of the teacher's last note may be heard in the child's turn, where it would put out the hint.
void SkillGameManagerPiano::MidiOutMonitorNoteOff(int note, int, int channel) {
    if (pianoGameState == PianoGameState::PlayingBeforeUser && channel == pianoRun->teachersChannel())
        pianoScript->deHighlightPianoNote(note);
}

}  // namespace Kelvaro::SkillGame
