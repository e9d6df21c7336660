/*
 * Fills the address field from the account at start, and on request saves what was typed, reports
 * it to analytics and shows a confirmation for a while. The language button first settles whose
 * language is being chosen, then shows the selection. The field may be missing, and then the
 * address part does nothing.
 */
#include "accounts/language/KelvaroLanguageSelection.h"
#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

/// The small form of the adult's screen: an address for reports, and the language.
class KelvaroProfile : public engine::Component {
public:
    engine::Ref<engine::InputField> emailInputField;  // none: the first one below
    engine::Ref<engine::SceneObject> emailChangedConfirmMessage, languageSelection;

    void onStart() override {
        if (!emailInputField) emailInputField = object().getBelow<engine::InputField>();
        // The form can start without a user manager, and then the field keeps its own text.
        if (emailInputField && UserManagerScript::instance)
            emailInputField->text = userManager().udata().userEmail;
    }

    void UpdateUserEmail() {
        constexpr float timeForMessage = 2;  // seconds
        // Without a field nothing is saved and no confirmation appears.
        if (!emailInputField) return;
        const std::string& email = emailInputField->text;
        UserManagerScript& user = userManager();
        user.SaveUserData([&](UData& account) { account.SetUserEmail(email); }, {"userEmail"}, false);
        // Asked after the save, so that it goes by the account as it stands with the new address.
        if (user.udata().userIsDebugger) GameManagerScript::instance->enableKelvaroDebugMode();
        KelvaroAnalytics::KAmplitude::setUserProperty("isVariantParentReportEmail", true);
        KelvaroAnalytics::KAmplitude::setUserProperty("email", email);
        emailChangedConfirmMessage->show();
        callLater(&KelvaroProfile::hideEmailChangedMessage, timeForMessage);
    }
    void hideEmailChangedMessage() { emailChangedConfirmMessage->hide(); }

    void openLanguageSelection() {
        // Set before the selection is shown. With no current player the earlier target is left as
        // it is.
        if (userManager().HasCurrentPlayerId())
            KelvaroLanguageSelection::SetFor(KelvaroLanguageSelection::SetForType::Player);
        languageSelection->show();
    }

    FIELDS(emailInputField, emailChangedConfirmMessage, languageSelection)
    OPERATIONS(UpdateUserEmail, openLanguageSelection)
};
REGISTER(KelvaroProfile);

}  // namespace Kelvaro
