#pragma once

#include "playerdata/records/JLevelProgress.h"

namespace Kelvaro {

/// How a level was played, as far as its stars depend on it.
struct LevelPlay {
    int rounds = 0;
    float seconds = 0;            // of all rounds together
    int secondsPerRound = 0;      // the target; below 0 the level isn't timed
    float correctPercentage = 0;  // rounds without a fault
    float hintPercentage = 0;     // rounds without a hint
};

/// One star for staying below the time target, one for more than 60 % of the rounds without a fault,
/// one for more than 60 % without a hint. `faults` and `rereads` of the result hold those two shares,
/// so in both the higher number is the better one.
JLevelProgress judgeLevel(const LevelPlay& play);

/// The best of two results, star by star, each with the figure that it was earned on. A star that
/// either has stays; between equals the better figure decides. No old result gives the new one.
JLevelProgress mergeToBestProgress(JLevelProgress newProgress, const JLevelProgress* oldProgress);

}  // namespace Kelvaro
