/*
 * Registers LearningCardSO with the engine; its fields are described in the header.
 */
#include "courses/content/LearningCardSO.h"

namespace Kelvaro {

REGISTER(LearningCardSO);

}  // namespace Kelvaro
