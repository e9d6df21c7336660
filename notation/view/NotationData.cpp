/*
 * Searches the tree below its object afresh at each call and keeps no list, so results follow the
 * tree as it is then.
 */
#include "notation/view/NotationData.h"

#include <algorithm>

#include "notation/nodes/Elements.h"

namespace Kelvaro::Notation {

REGISTER(NotationData);

Measure* NotationData::TryFindLastMeasure() const {
    const auto measures = FindMeasureList();
    return measures.empty() ? nullptr : measures.back();
}

BarLineAttr* NotationData::FindFirstBarLine() const {
    // Null also when bar lines exist but none has a child.
    for (BarLineAttr* barLine : FindBarLineAttrList())
        if (barLine->object().childCount() > 0) return barLine;
    return nullptr;
}

SystemNode* NotationData::FindSystemNode() const { return object().getBelow<SystemNode>(); }

std::vector<Note*> NotationData::FindSortedNoteList() const {
    auto notes = FindNoteList();
    // Stable, so notes that start together, as in a chord, keep the page's order. Those still at
    // -1 come first.
    std::ranges::stable_sort(notes, {}, &Note::timeOn);
    return notes;
}

std::vector<NoteBase*> NotationData::FindSortedNoteBaseList() const {
    auto events = FindNoteBaseList();
    std::ranges::stable_sort(events, {}, &NoteBase::timeOn);
    return events;
}

}  // namespace Kelvaro::Notation
