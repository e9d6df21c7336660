#include "skillgames/LearningCardSO.h"

namespace Kelvaro {

REGISTER(LearningCardSO);

}  // namespace Kelvaro
