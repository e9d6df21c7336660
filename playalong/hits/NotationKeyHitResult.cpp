/*
 * Finds the note that is next in the hit window and weighs a played key against the MIDI event
 * that note was made from. The tests run from what is missing, through the wildcard, to exact
 * pitch and then pitch in any octave; the first that applies decides.
 */
#include "playalong/hits/NotationKeyHitResult.h"

#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

NotationKeyHitResult NotationKeyHitResult::NotationHit(const NotationController* nc,
                                                       const MidiSeqKaraokeScript& player, int trackNr,
                                                       int noteKey, bool allowAllOct) {
    Note* next = nc && nc->notationHitWindow ? nc->notationHitWindow->firstNotHitNote() : nullptr;
    return NoteHit(next, player, trackNr, noteKey, allowAllOct);
}

NotationKeyHitResult NotationKeyHitResult::NoteHit(Note* note, const MidiSeqKaraokeScript& player,
                                                   int trackNr, int noteKey, bool allowAllOct) {
    if (!note) return {false, false, nullptr, "False Hit"};
    const engine::MidiEvent* wanted = player.GetMidiEventForTrack(trackNr, note->midiEventNoteOnNr);
    if (!wanted) return {false, false, note, "MidiEvent not found"};
    // Any negative key passes here, which also keeps it away from the remainders below.
    if (noteKey < 0) return {true, false, note, "Anykey valid"};
    if (noteKey == wanted->data1) return {true, true, note, "Notekey correct"};
    // With allowAllOct, 72 passes for 60, as both leave 0.
    if (allowAllOct && noteKey % 12 == wanted->data1 % 12)
        return {true, true, note, "Notekey correct (allOctValid)"};
    return {false, true, note, "Notekey incorrect"};
}

}  // namespace Kelvaro::Notation
