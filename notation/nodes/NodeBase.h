#pragma once

#include <vector>

#include "notation/nodes/Node.h"

namespace Kelvaro::Notation {

class BarLineAttr;
class Beam;
class Measure;
class Note;
class NoteBase;
class Rest;
class Staff;

enum class BarLineAttrSide { Left, Right };

/// What gives an element its meaning. Before each picture it colours what its object draws; all parts of a
/// note or a rest take that one's colour.
class NodeBase : public NodeHelper {
public:
    static constexpr Color InvisibleColor = Color::clear();

    Color color = Color::black();  // only notes are drawn in it
    bool invisible = false;

    /// Takes from the element's attributes what its kind needs.
    virtual void SetNode(const Node& /*node*/) {}

    // What it is, or is part of: its own object counts. None where there is no such thing.

    Note* IsNote() const;
    Rest* IsRest() const;
    Note* IsChildOfNote() const;
    Rest* IsChildOfRest() const;
    Beam* IsInBeam() const;
    Staff* IsInStaff() const;
    Measure* getMeasure() const;
    std::vector<Note*> FindNotesList() const;
    /// Those of its measure.
    std::vector<BarLineAttr*> FindBarLineAttrsList() const;
    BarLineAttr* getBarLineAttr(BarLineAttrSide side) const;
    BarLineAttr* getBarLineAttrLeft() const { return getBarLineAttr(BarLineAttrSide::Left); }
    BarLineAttr* getBarLineAttrRight() const { return getBarLineAttr(BarLineAttrSide::Right); }

    // Where it is in the world.

    Bounds FindBounds() const;
    Bounds FindNoteHeadBounds() const;
    Bounds FindBarLineAttrsBounds() const;
    /// As wide as the head and three times as high, in the middle of the staff.
    Bounds FindNoteHiderBounds() const;
    /// From the middle of the head on, as long as that time is on the staff.
    Bounds FindNoteTicksBounds(Ticks ticksFrom, Ticks ticksTo) const;
    Bounds FindNoteTicksBounds(const NoteBase& note) const;

    // Colours.

    virtual Color getRenderColor() { return invisible ? InvisibleColor : getNoteRenderColor(); }
    virtual Color getDebugColor() const { return Color::black(); }
    virtual Color getBaseRenderColor() const { return Color::black(); }
    /// That of its note or rest, else its base colour.
    Color getNoteRenderColor() const;
    Color getNoteDebugColor() const;

    void onBeforeDraw() override;

    FIELDS(color, invisible)

private:
    void lookAround();

    // A built notation keeps its shape, so these are looked up for the first picture only.
    bool hasLookedAround_ = false;
    bool fadesOut_ = false;  // as it scrolls towards the clef
    Ref<NodeBase> event_;    // its note or rest
    Ref<engine::Drawable> drawn_;
    Ref<engine::LineStrip> line_;
};

}  // namespace Kelvaro::Notation
