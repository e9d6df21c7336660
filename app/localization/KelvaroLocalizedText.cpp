/*
 * Puts the translation of a key on the label beside it, in the font that the language needs.
 * Enabling, starting, write and the manager's findAllAndUpdateText all pass through updateText to
 * translate, which leaves the label alone when it finds no translation.
 */
#include "app/localization/KelvaroLocalizedText.h"

#include "app/localization/LocalizationManager.h"
#include "app/startup/KelvaroManager.h"

namespace Kelvaro {

REGISTER(KelvaroLocalizedText);

void KelvaroLocalizedText::write(engine::Label& label, const std::string& text, const std::string& key) {
    // Set first, so that it stands when the key has no translation.
    label.text = text;
    auto* localized = label.get<KelvaroLocalizedText>();
    if (!localized) return;
    localized->translationKey = key;
    localized->updateText(/*manualUpdate=*/true);
}

void KelvaroLocalizedText::updateText(bool manualUpdate) {
    if (isEnabled() && LocalizationManager::instance)
        updateText(*LocalizationManager::instance, manualUpdate);
}

void KelvaroLocalizedText::updateText(LocalizationManager& manager, bool manualUpdate) {
    if (!KelvaroManager::InAppFablink) translate(manager, manualUpdate);
}

void KelvaroLocalizedText::translate(const LocalizationManager& manager, bool manualUpdate) {
    if ((manuallyUpdateOnly && !manualUpdate) || !isEnabled()) return;
    const std::string value = manager.GetLocalizedValue(translationKey);
    auto* label = get<engine::TextElement>();
    if (value.empty() || !label) return;
    // Kept once, before the first overwrite, so that a later language without a font of its own
    // gives the label's back.
    if (!_font) _font = label->font;
    label->font = manager.isFontOverwriteActive() ? manager.getOverwriteFont() : *_font;
    label->text = value;
    label->isRightToLeft = manager.checkForRTLUse() && !manager.checkIfValueIsEmptyForKey(translationKey);
}

}  // namespace Kelvaro
