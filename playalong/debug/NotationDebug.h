#pragma once

#include "notation/Types.h"

namespace Kelvaro::Notation {
class NotationController;
}

/// For developers who look into a notation.
namespace Kelvaro::Notation::NotationDebug {

/// Lights the notes of that event, and frames the measure of the last of them.
void HighlightByMidiEvent(const NotationController& controller, int nr);
/// Logs how evenly the bar lines stand.
void TimingQualityCheck(const NotationController& controller);

}  // namespace Kelvaro::Notation::NotationDebug
