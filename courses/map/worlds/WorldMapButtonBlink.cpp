#include "courses/map/worlds/WorldMapButtonBlink.h"

namespace Kelvaro {

REGISTER(WorldMapButtonBlink);

}  // namespace Kelvaro
