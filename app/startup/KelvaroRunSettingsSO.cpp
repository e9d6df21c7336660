/*
 * Registers the settings type that holds the two managers' templates.
 */
#include "app/startup/KelvaroRunSettingsSO.h"

namespace Kelvaro {

REGISTER(KelvaroRunSettingsSO);

}  // namespace Kelvaro
