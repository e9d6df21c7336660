/*
 * Passes the simple element kinds to `REGISTER`, and finds when a group of notes begins; `Beam`
 * and `Measure` share that search.
 */
#include "notation/nodes/Elements.h"

#include <algorithm>

#include "notation/nodes/Note.h"

namespace Kelvaro::Notation {

REGISTER(Accid);
REGISTER(Beam);
REGISTER(BoundaryEnd);
REGISTER(BoundaryStart);
REGISTER(Clef);
REGISTER(Ellipse);
REGISTER(KeySig);
REGISTER(Layer);
REGISTER(LedgerLine);
REGISTER(LedgerLines);
REGISTER(MeterSig);
REGISTER(PageBreak);
REGISTER(Path);
REGISTER(Pedal);
REGISTER(Polygon);
REGISTER(RectNode);
REGISTER(Section);
REGISTER(Stem);
REGISTER(Syl);
REGISTER(SystemNode);
REGISTER(Tie);
REGISTER(Verse);

int Beam::timeOn() const { return earliestTimeOn(FindNotesList()); }

int earliestTimeOn(const std::vector<Note*>& notes) {
    // The empty case has to be caught first, since `std::ranges::min` needs at least one element.
    return notes.empty() ? -1 : std::ranges::min(notes, {}, &Note::timeOn)->timeOn;
}

}  // namespace Kelvaro::Notation
