#pragma once

#include <algorithm>

namespace Kelvaro::Notation {

/// How much of one note has been sung, and what that is worth.
struct NoteScore {
    long ticksOn = 0, ticksOff = 0;
    long firstCorrectTick = -1;  // where the latest right stretch began
    long lastCorrectTick = -1;   // up to where it was last sung right
    long correctTicks = 0;

    /// From 0 to 1. It is kind: any right moment gives 0.4, three tenths of the note all, and a start
    /// in its first quarter and an end in its last a quarter each.
    constexpr float CalculateScore() const {
        const auto length = float(ticksOff - ticksOn);
        if (correctTicks <= 0 || length == 0) return 0;
        const bool startsWell = firstCorrectTick >= 1 && float(firstCorrectTick - ticksOn) / length < 0.25f;
        const bool endsWell = lastCorrectTick >= 1 && float(lastCorrectTick - ticksOn) / length > 0.75f;
        const float sung = 2 * (float(correctTicks) / length + 0.2f);
        return std::clamp(0.25f * float(startsWell + endsWell) + sung, 0.f, 1.f);
    }
};

}  // namespace Kelvaro::Notation
