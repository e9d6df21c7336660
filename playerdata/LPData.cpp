/*
 * Carries one flag between memory and the engine's settings; a change is kept only once
 * `SaveLocalData` has run.
 */
#include "playerdata/LPData.h"

#include "engine/files/Settings.h"

namespace Kelvaro {

void LPData::LoadLocalData() { isOpeningScreenShown = engine::settings().flag("lp_isOpeningScreenShown"); }

void LPData::SaveLocalData() const {
    engine::settings().setFlag("lp_isOpeningScreenShown", isOpeningScreenShown);
    engine::settings().save();
}

}  // namespace Kelvaro
