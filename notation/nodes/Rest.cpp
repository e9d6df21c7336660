/*
 * Registers the rest's type; its behaviour is in the header.
 */
#include "notation/nodes/Rest.h"

namespace Kelvaro::Notation {

REGISTER(Rest);

}  // namespace Kelvaro::Notation
