#pragma once

#include "playerdata/records/PlayerFields.h"

namespace Kelvaro::Util {

/// Makes the best of two copies of a player: the one on this device and the one in the cloud.
struct DataHelper {
    /// Results, star flags and top levels; no star is ever lost by it. Tells whether the copies differ in a
    /// way that is worth showing or saving.
    static bool MergeBestPlayerData(Gains& own, const Gains& other);
};

}  // namespace Kelvaro::Util
