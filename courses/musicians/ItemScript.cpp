#include "courses/musicians/ItemScript.h"

namespace Kelvaro {

REGISTER(ItemScript);

}  // namespace Kelvaro
