/*
 * Picks a staff's lines by number or from the middle, and puts a line's first point back to its
 * cached place.
 */
#include "notation/nodes/Staff.h"

#include "engine/graphics/shapes/LineStrip.h"

namespace Kelvaro::Notation {

REGISTER(Staff);
REGISTER(StaffLine);

void StaffLine::ResetLineRendererPosition() {
    auto* line = get<engine::LineStrip>();
    if (line && line->points.size() > 1) line->points[0] = cachedLocalPos;
}

std::vector<StaffLine*> Staff::FindStaffLinesNrList(int lineNr) const {
    auto lines = FindStaffLinesList();
    std::erase_if(lines, [&](const StaffLine* line) { return line->lineNr != lineNr; });
    return lines;
}

StaffLine* Staff::FindCenterStaffLine() const {
    const auto lines = FindStaffLinesList();
    // Five lines give index 2, the third; an even count gives the upper index of the middle two.
    return lines.empty() ? nullptr : lines[lines.size() / 2];
}

}  // namespace Kelvaro::Notation
