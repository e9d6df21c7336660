/*
 * Registers the component, whose star limits and singing result are worked out in the header.
 */
#include "skillgames/SkillGameManagerPiano.h"

namespace Kelvaro {

REGISTER(SkillGameManagerPiano);

}  // namespace Kelvaro
