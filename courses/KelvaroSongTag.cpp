#include "courses/KelvaroSongTag.h"

namespace Kelvaro {

REGISTER(KelvaroSongTag);

}  // namespace Kelvaro
