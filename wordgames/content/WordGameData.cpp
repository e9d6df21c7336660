/*
 * Registers the data classes that hold the word games' content.
 */
#include "wordgames/content/WordGameData.h"

namespace Kelvaro {

REGISTER(WordSoupData);
REGISTER(SentenceDataSO);
REGISTER(QuizDataSO);
REGISTER(CharacterStoryDataSO);

}  // namespace Kelvaro
