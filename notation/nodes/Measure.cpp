/*
 * Answers questions about one measure by searching the objects below it anew at each call, and
 * asks the controller whether it is playing; without a controller it isn't.
 */
#include "notation/nodes/Measure.h"

#include "notation/nodes/Elements.h"
#include "notation/nodes/Note.h"
#include "notation/nodes/Staff.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(Measure);
REGISTER(BarLineAttr);

bool Measure::IsPlaying() const { return notationController() && notationController()->isPlaying(true); }

bool Measure::IsFirstNoteInSingleStaff(const Note* note) const {
    // Inactive objects are searched too, so hiding the first note doesn't make the next one the
    // first.
    return note && object().getBelow<NoteBase>(/*inactiveToo=*/true) == note;
}

int Measure::CalculateTimeOn() const { return earliestTimeOn(FindNotesList()); }

std::vector<Staff*> Measure::FindStaffsList() const { return object().getAll<Staff>(); }

}  // namespace Kelvaro::Notation
