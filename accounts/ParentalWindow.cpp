#include "accounts/ParentalWindow.h"

namespace Kelvaro {

REGISTER(ParentalWindow);

}  // namespace Kelvaro
