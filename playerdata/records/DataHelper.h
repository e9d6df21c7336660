#pragma once

#include "playerdata/SaveCallOrigin.h"
#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro::Util {

/// Makes the best of two copies of a player: the one on this device and the one in the cloud.
///
/// Only progress is merged: results, star flags, keys and top levels. No star is ever lost by it.
/// Both operations tell whether the copies differ in a way that is worth showing or saving; with
/// `skipMerge` they only tell.
struct DataHelper {
    /// Does nothing for a save that isn't about progress.
    static bool MergeBestPlayerData(PData& _cpdata, const PData& remotePlayerData,
                                    SaveCallOrigin saveCallOrigin, bool skipMerge);
    static bool MergeBestPlayerDataProgress(PData& _cpdata, const PData& remotePlayerData, bool skipMerge);
};

}  // namespace Kelvaro::Util
