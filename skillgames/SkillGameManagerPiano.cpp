#include "skillgames/SkillGameManagerPiano.h"

namespace Kelvaro {

REGISTER(scoreScript);
REGISTER(SkillGameManagerPiano);

}  // namespace Kelvaro
