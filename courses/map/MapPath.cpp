#include "courses/map/MapPath.h"

namespace Kelvaro {

REGISTER(MapPath);

}  // namespace Kelvaro
