#pragma once

#include "notation/nodes/Elements.h"

namespace Kelvaro::Notation {

class StaffLine final : public NodeBase {
public:
    int lineNr = 0;          // its place among the staff's children
    Vec3 cachedLocalPos{0};  // where the short copy beside the clef ends

    Color getRenderColor() override { return Color::black(); }
    void ResetLineRendererPosition();

    MORE_FIELDS(NodeBase, lineNr, cachedLocalPos)
};

/// One staff within one measure.
class Staff final : public NodeBase {
public:
    Ref<Measure> measure;
    int staffNr = -1;

    void SetNode(const Node& node) override { staffNr = node.GetAttributeValueAsInt("staffNr", "-1"); }

    std::vector<StaffLine*> FindStaffLinesList() const {
        return object().getAll<StaffLine>(/*inactiveToo=*/true);
    }
    std::vector<StaffLine*> FindStaffLinesNrList(int lineNr) const;
    StaffLine* FindCenterStaffLine() const;
    Clef* getClef() const { return object().getBelow<Clef>(/*inactiveToo=*/true); }
    KeySig* getKeySig() const { return object().getBelow<KeySig>(/*inactiveToo=*/true); }
    MeterSig* getMeterSig() const { return object().getBelow<MeterSig>(/*inactiveToo=*/true); }

    MORE_FIELDS(NodeBase, staffNr)
};

}  // namespace Kelvaro::Notation
