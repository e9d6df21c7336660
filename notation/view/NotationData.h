#pragma once

#include <vector>

#include "notation/nodes/Measure.h"
#include "notation/nodes/Note.h"
#include "notation/nodes/Rest.h"

namespace Kelvaro::Notation {

class SystemNode;

/// Finds the nodes of a notation, shown or not, in the order of the page. Ask again after each load.
class NotationData final : public engine::Component {
public:
    std::vector<Measure*> FindMeasureList() const { return all<Measure>(); }
    Measure* FindFirstMeasure() const { return object().getBelow<Measure>(/*inactiveToo=*/true); }
    Measure* TryFindLastMeasure() const;
    std::vector<BarLineAttr*> FindBarLineAttrList() const { return all<BarLineAttr>(); }
    /// The first that is drawn: the one before a repeat is empty.
    BarLineAttr* FindFirstBarLine() const;
    SystemNode* FindSystemNode() const;
    std::vector<NoteBase*> FindNoteBaseList() const { return all<NoteBase>(); }
    std::vector<Note*> FindNoteList() const { return all<Note>(); }
    std::vector<Rest*> FindRestList() const { return all<Rest>(); }

    // By their start.
    std::vector<Note*> FindSortedNoteList() const;
    std::vector<NoteBase*> FindSortedNoteBaseList() const;

private:
    template <class T>
    std::vector<T*> all() const {
        return object().getAll<T>(/*inactiveToo=*/true);
    }
};

}  // namespace Kelvaro::Notation
