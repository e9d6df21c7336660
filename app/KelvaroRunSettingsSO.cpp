/*
 * Registers `KelvaroRunSettingsSO`; there is no other behaviour here.
 */
#include "app/KelvaroRunSettingsSO.h"

namespace Kelvaro {

REGISTER(KelvaroRunSettingsSO);

}  // namespace Kelvaro
