/*
 * Registers a colour and a library of colours with the engine.
 */
#include "courses/KelvaroColorSO.h"

namespace Kelvaro {

REGISTER(KelvaroColorSO);
REGISTER(KelvaroColorLibrarySO);

}  // namespace Kelvaro
