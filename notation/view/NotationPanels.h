#pragma once

#include <vector>

#include "notation/nodes/Staff.h"

namespace Kelvaro::Notation {

/// Keeps clef, key and time at the left while the music scrolls.
class NotationFixedPanel final : public engine::Component {
public:
    Ref<INotationView> notationController;
    std::vector<Ref<StaffLine>> staffLines;

    /// Draws its lines out to the right edge of the view.
    void UpdateFullStaffLines();
    static void FixStaffLinesEnd(StaffLine& staffLine, Vec3 end);
    /// In the world: where the last of its signs ends.
    float signsRightEdge() const;
};

/// The window in which the music scrolls.
class NotationScrollPanel final : public engine::Component {
public:
    Ref<INotationView> notationController;
    Ref<SceneObject> scrollerContent;  // what moves
    std::vector<Vec3> NodeData;        // the left edges of the time nodes, in its own space
    bool usePositionPerc = false;      // off while it is being laid out

    void RegisterScrollerContent() { scrollerContent = object().child(0); }
    /// Nothing of the music is seen outside this part of the world.
    void showOnly(const Bounds& window);
    /// From 0 to 1, each time node as far from the next.
    Vec3 GetPointOnPath(float percent) const;
    int PathNodesCount() const { return int(NodeData.size()); }
};

}  // namespace Kelvaro::Notation
