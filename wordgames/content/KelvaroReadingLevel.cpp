/*
 * Names a level's game by its enum value, and reports the first fault among the contents it hands
 * to `firstFault`.
 */
#include "wordgames/content/KelvaroReadingLevel.h"

namespace Kelvaro {

REGISTER(KelvaroReadingLevel);

std::string_view KelvaroReadingLevel::game() const {
    return engine::EnumNames<KelvaroReadingLevelType>::of(kelvaroReadingLevelType);
}

std::string KelvaroReadingLevel::contentFault() const {
    return engine::firstFault(
        {spellingObjects.get(), catagory.get(), sentenceDataSO.get(), quizDataSO.get(), wordSoupData.get()});
}

}  // namespace Kelvaro
