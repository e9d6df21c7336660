#include "courses/learningcards/LearningCardAssets.h"

namespace Kelvaro {

REGISTER(LearningCardInstrumentSO);
REGISTER(LearningCardInformationSO);
REGISTER(LearningCardNotesSO);

}  // namespace Kelvaro
