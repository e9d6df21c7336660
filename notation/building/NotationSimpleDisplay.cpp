/*
 * Keeps a copy of one staff on display: each frame it compares the wanted measure and staff with
 * those last shown, and where they differ clears its children and copies anew from the notation
 * above.
 */
#include "notation/building/NotationSimpleDisplay.h"

#include "engine/core/Log.h"
#include "notation/building/PostProcessing.h"
#include "notation/nodes/Measure.h"
#include "notation/nodes/Staff.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(NotationSimpleDisplay);

void NotationSimpleDisplay::CleanDisplay() { object().clear(); }

void NotationSimpleDisplay::onFrame() {
    auto* controller = object().getAbove<INotationView>();
    if (!controller || shown_ == std::pair(measureNr, staffNr)) return;
    CleanDisplay();
    // Stays unset on the early returns below, so a number out of range leaves the display empty
    // and is looked up again each frame.
    InvalidateDisplay();
    const auto measures = controller->notationData().FindMeasureList();
    if (measureNr < 0 || measureNr >= std::ssize(measures))
        return engine::logInfo("NotationDisplay: No measure to display");
    const auto staves = measures[measureNr]->FindStaffsList();
    if (staffNr < 0 || staffNr >= std::ssize(staves))
        return engine::logInfo("NotationDisplay: No staff to display");
    engine::logInfo("Displaying staff nr {0}", staffNr);
    NotationHelper::copyDrawn(staves[staffNr]->object(), object()).transform.setPosition(Vec3(0));
    shown_ = {measureNr, staffNr};
}

}  // namespace Kelvaro::Notation
