/*
 * Handles the two halves of a scrolling view. The fixed half draws its staff lines out to the
 * view's edge and finds where its signs end; the scrolling half masks the music to a window and
 * finds points along its time nodes. Places that come in world space are converted to local space
 * before they are stored.
 */
#include "notation/view/NotationPanels.h"

#include "engine/graphics/Mask.h"
#include "notation/Measuring.h"
#include "notation/nodes/Use.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(NotationFixedPanel);
REGISTER(NotationScrollPanel);

void NotationFixedPanel::UpdateFullStaffLines() {
    const Vec3 end = notationController ? notationController->backgroundPanelBounds.max() : Vec3(0);
    for (const auto& line : staffLines) FixStaffLinesEnd(*line, end);
}

void NotationFixedPanel::FixStaffLinesEnd(StaffLine& staffLine, Vec3 end) {
    if (auto* line = staffLine.get<engine::LineStrip>())
        line->points.at(1) = {staffLine.transform().toLocal(end).x, 0, 0};
}

float NotationFixedPanel::signsRightEdge() const {
    // Without any sign this start value is returned, so callers must expect minus infinity.
    float edge = -std::numeric_limits<float>::infinity();
    for (const Use* sign : object().getAll<Use>(/*inactiveToo=*/true))
        edge = std::max(edge, sign->FindBounds().max().x);
    return edge;
}

void NotationScrollPanel::showOnly(const Bounds& window) {
    const Bounds own = NotationHelper::BoundsToLocalBounds(transform(), window);
    object().getOrAdd<engine::Mask>().ownArea = {Vec2(own.min()), Vec2(own.size())};
}

Vec3 NotationScrollPanel::GetPointOnPath(float percent) const {
    if (NodeData.empty()) return Vec3(0);
    // With 5 nodes, 0.6 gives place 2.4, which is 40% of the way from node 2 to node 3. At 1 both
    // indices are the last node, so nothing is read past the end.
    const float place = std::clamp(percent, 0.f, 1.f) * float(NodeData.size() - 1);
    return glm::mix(NodeData[std::size_t(place)], NodeData[std::size_t(std::ceil(place))],
                    place - std::floor(place));
}

}  // namespace Kelvaro::Notation
