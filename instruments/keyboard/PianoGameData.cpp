/*
 * Registers PianoGameData, which its header declares, with the engine.
 */
#include "instruments/keyboard/PianoGameData.h"

namespace Kelvaro {

REGISTER(PianoGameData);

}  // namespace Kelvaro
