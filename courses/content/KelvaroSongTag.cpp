/*
 * Registers the tag that courses are filtered by with the engine.
 */
#include "courses/content/KelvaroSongTag.h"

namespace Kelvaro {

REGISTER(KelvaroSongTag);

}  // namespace Kelvaro
