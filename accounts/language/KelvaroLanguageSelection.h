#pragma once

#include <string>
#include <vector>

#include "accounts/language/languageFlag.h"
#include "app/localization/LanguageChoice.h"

namespace Kelvaro {

/// The choice of the app's language. Its first child is the window with the flags.
class KelvaroLanguageSelection : public engine::Component, public LanguageChoice {
public:
    engine::Ref<engine::SceneObject> flags;  // each child is a `languageFlag`
    /// Wherever the chosen language is shown.
    std::vector<engine::Ref<engine::Image>> flagButtons;
    std::vector<engine::Ref<engine::Label>> languageNames;
    std::string locale;  // the dictionary in use

    /// Until a chooser closes. A current player gets the choice in any case.
    static void SetFor(SetForType setForType) { _setFor = setForType; }

    void UpdateSelectedLanguage();
    /// In products of several languages.
    void updateFlagSelection(languageFlag& chosen);
    void showFlag(languageFlag& chosen);
    /// Loads and saves it, has every text follow, and closes.
    void updateLanguageSelection(const std::string& languageCode);
    void closeLanguageSelection();

    void onEnable() override { UpdateSelectedLanguage(); }

    FIELDS(flags, flagButtons, languageNames)
    OPERATIONS(closeLanguageSelection)
};

}  // namespace Kelvaro
