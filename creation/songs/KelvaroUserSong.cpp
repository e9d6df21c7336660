/*
 * Registers the component for entries in a list of songs with the engine.
 */
#include "creation/songs/KelvaroUserSong.h"

namespace Kelvaro {

REGISTER(KelvaroUserSong);

}  // namespace Kelvaro
