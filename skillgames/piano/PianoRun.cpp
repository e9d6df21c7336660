/*
 * Gives the runs their shared access to the game beside them and to its piano, player and page,
 * and settles when a wrong pitch counts. The accessors dereference without a check, so the game
 * must be set up before they are used.
 */
#include "skillgames/piano/PianoRun.h"

#include "shared/Narrator.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

namespace Kelvaro::SkillGame {

SkillGameManagerPiano& PianoRun::game() const { return *get<SkillGameManagerPiano>(); }

PianoScript& PianoRun::piano() const { return *game().pianoScript; }

MidiSeqKaraokeScript& PianoRun::player() const { return *game().mainMidiSeqKaraokeScript; }

Notation::NotationController& PianoRun::notation() const { return *game().mainNotationController; }

int PianoRun::trackNr() const { return game().mainMidiTrackNr; }

bool PianoRun::isQuiet() const {
    const auto* coach = get<Narrator>();
    return !coach || coach->isSilent();
}

void PianoRun::judgeWrong(int midiNoteNr) {
    if (isFromMicrophone())
        doubtfulPitch_ = midiNoteNr;
    else
        playedWrong(midiNoteNr);
}

// The doubt is cleared whichever tone is held, so a pitch is charged at most once, and a different
// tone drops it. With no doubt pending the comparison is false.
void PianoRun::toneHeld(int midiNoteNr) {
    if (std::exchange(doubtfulPitch_, std::nullopt) == midiNoteNr) playedWrong(midiNoteNr);
}

void PianoRun::offerKeys(const PianoScript::UsedNotes& used) const {
    piano().adjustOffsetToRange(player().FindNoteRangeForTrack(trackNr()));
    piano().deHighlightAllPianoNotes();
    piano().enabledUsedNotes(used);
}

}  // namespace Kelvaro::SkillGame
