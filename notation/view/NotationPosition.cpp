/*
 * Only registers the components; their code stands in the header.
 */
#include "notation/view/NotationPosition.h"

namespace Kelvaro::Notation {

REGISTER(NotationPosition);
REGISTER(TimeNodePosition);
REGISTER(NotationRef);

}  // namespace Kelvaro::Notation
