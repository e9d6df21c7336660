/*
 * Plain data with no behaviour, so registration is all there is here.
 */
#include "app/ui/ButtonLayoutScript.h"

namespace Kelvaro {

REGISTER(ButtonLayoutScript);

}  // namespace Kelvaro
