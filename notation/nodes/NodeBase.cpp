/*
 * Finds the musical surroundings of an element, measures it and its neighbours, and colours what
 * it draws. The searches go up or down the object tree from the element's own object, and the
 * bounds are built on them. Before each picture `onBeforeDraw` picks a colour and hands it to the
 * drawable; the first time, `lookAround` stores what that needs. All other searches here run anew
 * at each call, apart from the references that `NodeHelper` keeps.
 */
#include "notation/nodes/NodeBase.h"

#include "engine/graphics/shapes/LineStrip.h"
#include "notation/Measuring.h"
#include "notation/nodes/Elements.h"
#include "notation/nodes/Measure.h"
#include "notation/nodes/Note.h"
#include "notation/nodes/Rest.h"
#include "notation/nodes/Staff.h"
#include "notation/nodes/Use.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

Note* NodeBase::IsNote() const { return get<Note>(); }
Rest* NodeBase::IsRest() const { return get<Rest>(); }
Note* NodeBase::IsChildOfNote() const { return object().getAbove<Note>(); }
Rest* NodeBase::IsChildOfRest() const { return object().getAbove<Rest>(); }
Beam* NodeBase::IsInBeam() const { return object().getAbove<Beam>(); }
Staff* NodeBase::IsInStaff() const { return object().getAbove<Staff>(); }
Measure* NodeBase::getMeasure() const { return object().getAbove<Measure>(); }
std::vector<Note*> NodeBase::FindNotesList() const { return object().getAll<Note>(); }

std::vector<BarLineAttr*> NodeBase::FindBarLineAttrsList() const {
    // Outside a measure the list is empty, so `getBarLineAttr` returns null and the combined
    // bounds stay those of a default box.
    const Measure* measure = getMeasure();
    if (!measure) return {};
    return measure->object().getAll<BarLineAttr>(/*inactiveToo=*/true);
}

BarLineAttr* NodeBase::getBarLineAttr(BarLineAttrSide side) const {
    for (BarLineAttr* barLine : FindBarLineAttrsList())
        if (barLine->side == side) return barLine;
    return nullptr;
}

Bounds NodeBase::FindBounds() const { return NotationHelper::estimateGameObjectBounds(object(), true); }

Bounds NodeBase::FindNoteHeadBounds() const {
    // The first `Use` below counts as the head. An element without one is measured as a whole.
    const Use* head = object().getBelow<Use>(/*inactiveToo=*/true);
    return head ? NotationHelper::estimateGameObjectBounds(head->object(), false) : FindBounds();
}

Bounds NodeBase::FindBarLineAttrsBounds() const {
    Bounds box;
    for (const BarLineAttr* barLine : FindBarLineAttrsList())
        box = NotationHelper::CombineBounds(box, barLine->FindBounds());
    return box;
}

Bounds NodeBase::FindNoteHiderBounds() const {
    const Bounds head = FindNoteHeadBounds(), bars = FindBarLineAttrsBounds();
    // Across, the box follows the head; in height and depth its centre is that of the bar lines.
    return {{head.center.x, bars.center.y, bars.center.z}, head.extents * Vec3(1, 3, 1)};
}

Bounds NodeBase::FindNoteTicksBounds(Ticks ticksFrom, Ticks ticksTo) const {
    Bounds box = FindNoteHeadBounds();
    const INotationView* controller = notationController();
    box.extents.x =
        controller ? controller->CalculateBoundsFromTicks(ticksFrom, ticksTo, false).extents.x : 0;
    // Moving the centre by half the width puts the left edge on the middle of the head: with the
    // head at 10 and an extent of 3, the box runs from 10 to 16. Without a controller its width is
    // 0.
    box.center.x += box.extents.x;
    return box;
}

Bounds NodeBase::FindNoteTicksBounds(const NoteBase& note) const {
    return FindNoteTicksBounds(note.ticksOn, note.ticksOff);
}

Color NodeBase::getNoteRenderColor() const {
    // Before the first picture `event_` isn't filled yet, so it is searched for. A note or rest
    // finds itself here, so its class needs its own `getRenderColor`: the base version, for a
    // visible element, would call this method again without end.
    NodeBase* event = hasLookedAround_ ? event_.get() : object().getAbove<NoteBase>();
    return event ? event->getRenderColor() : getBaseRenderColor();
}

Color NodeBase::getNoteDebugColor() const {
    const NodeBase* event = object().getAbove<NoteBase>();
    return event ? event->getDebugColor() : Color::black();
}

void NodeBase::lookAround() {
    // A flag of its own is needed because none is a valid result for all that is looked up.
    // Whatever is attached or moved afterwards goes unnoticed.
    hasLookedAround_ = true;
    event_ = object().getAbove<NoteBase>();
    drawn_ = nodeRenderer();
    line_ = get<engine::LineStrip>();
    // Staff lines are left out and keep their full opacity while the rest of the scrolling panel
    // fades.
    fadesOut_ = drawn_ && !get<StaffLine>() && object().getAbove<NotationScrollPanel>();
}

void NodeBase::onBeforeDraw() {
    if (!hasLookedAround_) lookAround();
    if (!drawn_) return;
    const INotationView* controller = notationController();
    // Debug colours come first, so they show invisible elements too.
    Color shown = controller && controller->showDebugColors ? getNoteDebugColor()
                  : invisible                               ? InvisibleColor
                                                            : getNoteRenderColor();
    // The fade is applied to a colour picked afresh for each picture, so it doesn't build up.
    if (fadesOut_ && controller) shown.a *= controller->LeftFadeOf(*drawn_);
    drawn_->color = shown;
    // The engine's lines keep their width however they are scaled; those of a page grow with it.
    if (line_) line_->widthMultiplier = glm::length(transform().vectorToWorld({0, 1, 0}));
}

}  // namespace Kelvaro::Notation
