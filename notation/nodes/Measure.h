#pragma once

#include "notation/nodes/ITimeNode.h"
#include "notation/nodes/NodeBase.h"

namespace Kelvaro::Notation {

class Measure final : public NodeBase {
public:
    int measureNr = -1;  // from 1

    void SetNode(const Node& node) override { measureNr = node.GetAttributeValueAsInt("measureNr", "-1"); }
    bool IsPlaying() const;
    /// The measure begins with this note, and not with a rest.
    bool IsFirstNoteInSingleStaff(const Note* note) const;
    int CalculateTimeOn() const;
    std::vector<Staff*> FindStaffsList() const;

    MORE_FIELDS(NodeBase, measureNr)
};

/// A bar line. The last one is where the time line ends.
class BarLineAttr final : public NodeBase, public ITimeNode {
public:
    BarLineAttrSide side = BarLineAttrSide::Right;
    float timeOn = 0;
    Ticks ticksOn = 0;

    float absoluteTime() const override { return timeOn; }
    Ticks absoluteTicks() const override { return ticksOn; }
    Node* node() const override { return NodeBase::node(); }
};

}  // namespace Kelvaro::Notation
