/*
 * Turns a tap on a flag into a marked flag and a language load, through the
 * KelvaroLanguageSelection that must be above it.
 */
#include "accounts/language/languageFlag.h"

#include "accounts/language/KelvaroLanguageSelection.h"

namespace Kelvaro {

REGISTER(languageFlag);

void languageFlag::updateFlagSelection() {
    auto& chooser = *object().getAbove<KelvaroLanguageSelection>();
    chooser.updateFlagSelection(*this);
    chooser.updateLanguageSelection(languageId);
}

void languageFlag::updateFlagName() {
    if (!setLanguageNameManually) languageName->text = languageId;
}

}  // namespace Kelvaro
