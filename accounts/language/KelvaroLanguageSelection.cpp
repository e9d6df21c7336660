/*
 * Shows the current language on the chooser's listed pictures and labels, and switches the app to
 * another one. Enabling the component finds the language and marks its flag; a tap comes in
 * through languageFlag, which marks the flag and then starts the load. Texts and user are
 * refreshed when the load calls back, and the window closes last.
 */
#include "accounts/language/KelvaroLanguageSelection.h"

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/localization/LocalizationManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(KelvaroLanguageSelection);

void KelvaroLanguageSelection::UpdateSelectedLanguage() {
    if (!GameManagerScript::instance) return;
    locale = GameManagerScript::instance->getLocaleSetting();
    // "Automatic" is not the name of a dictionary; the search fills in locale, which the loop
    // below compares with each languageId.
    if (locale == "Automatic")
        LocalizationManager::FindSystemLanguageFile(LocalizationManager::FindReleaseDefaultLanguage(),
                                                    locale);
    for (languageFlag* flag : flags->getAll<languageFlag>(/*inactiveToo=*/true))
        if (flag->languageId == locale) updateFlagSelection(*flag);
}

void KelvaroLanguageSelection::updateFlagSelection(languageFlag& chosen) {
    if (!KelvaroManager::InAppFablink) showFlag(chosen);
}

void KelvaroLanguageSelection::showFlag(languageFlag& chosen) {
    chosen.updateFlagName();
    for (const auto& place : flagButtons) place->picture = chosen.flag->picture;
    // The key goes along with the text, so that a later change of language can translate the copy
    // too.
    const auto* localized = chosen.languageName->get<KelvaroLocalizedText>();
    for (const auto& place : languageNames) {
        place->text = chosen.languageName->text;
        if (localized)
            place->object().getOrAdd<KelvaroLocalizedText>().translationKey = localized->translationKey;
    }
}

void KelvaroLanguageSelection::updateLanguageSelection(const std::string& languageCode) {
    engine::logInfo("KelvaroLanguageSelection.updateLanguageSelection languageCode = '{0}' for {1}",
                    languageCode, _setFor == SetForType::User ? "User" : "Player");
    // The load may outlast the chooser, so the callback holds a Ref and tests it before closing;
    // texts and user are refreshed either way.
    LocalizationManager::instance->LoadLocalizedTextAsync(
        languageCode, ".json", /*save=*/true, [self = engine::Ref(this)] {
            LocalizationManager::instance->findAllAndUpdateText();
            userManager().RefreshUser();
            if (self) self->closeLanguageSelection();
        });
}

void KelvaroLanguageSelection::closeLanguageSelection() {
    SetFor(SetForType::User);
    object().child(0)->hide();
    engine::logInfo("Closed Language Selection");
}

}  // namespace Kelvaro
