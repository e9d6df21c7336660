/*
 * Collects a school's name, country and city and sends them to the account service; the button
 * works only while all three are filled and no request is under way. Opening the screen fills
 * empty fields from the stored account, and a tap sends what the fields then hold. Success
 * finishes the first-run pager, while failure keeps the typed text and shows a notice, so that the
 * teacher can try again.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingScreen.h"
#include "engine/core/JsonText.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

/// A teacher says which school has been founded. It ends the first-run screens, and can be opened again from
/// the adult's screen.
class SchoolDetailsScreen : public OnboardingScreen {
public:
    engine::Ref<engine::InputField> schoolInput, countryInput, cityInput;
    engine::Ref<engine::Button> upadeSchoolAccountDetailsButton;
    engine::Ref<engine::SceneObject> failure;  // says that it didn't get there

    void checkIfSchoolAccountDetailsAreIn() {
        upadeSchoolAccountDetailsButton->interactable = !isSending_ && !schoolInput->text.empty() &&
                                                        !countryInput->text.empty() &&
                                                        !cityInput->text.empty();
    }

    void UpdateSchoolAccountDetails() {
        setSending(true);
        failure->hide();
        const AccountDetails details{
            .school = schoolInput->text, .country = countryInput->text, .city = cityInput->text};
        // The answer may come after the screen is gone, so self is checked before anything of it
        // is touched.
        userManager().services.FIBUpdateSchoolUser(details).then([self = engine::Ref(this)](auto sending) {
            if (!self) return;
            if (sending.result().Success()) return self->manager().finish();
            self->setSending(false);
            self->failure->show();
        });
    }

    // Leaving skips the form: nothing typed is sent, and false is returned because the pager has
    // already been finished here.
    bool leave() override {
        manager().finish();
        return false;
    }
    void onEnable() override {
        // Runs before the account arrives, so the button is right from the start and not only
        // after the answer.
        checkIfSchoolAccountDetailsAreIn();
        userManager().session.GetCurrentUserReference().get().then([self = engine::Ref(this)](auto account) {
            if (self && account.isDone()) self->showWhatIsKnown(account.result().value);
        });
    }

    FIELDS(schoolInput, countryInput, cityInput, upadeSchoolAccountDetailsButton, failure)
    OPERATIONS(checkIfSchoolAccountDetailsAreIn, UpdateSchoolAccountDetails)

private:
    void showWhatIsKnown(const engine::Json& account) {
        // Only empty fields are filled, so what was typed before the answer came is kept: with
        // Paris typed and Lyon stored, Paris stays.
        for (const auto& [field, key] :
             {std::pair(schoolInput, "school"), {cityInput, "city"}, {countryInput, "country"}})
            if (field->text.empty()) field->text = engine::textIn(account, key);
        checkIfSchoolAccountDetailsAreIn();
    }

    void setSending(bool isSending) {
        // Has to be set before the check below, which reads it to decide whether the button works.
        isSending_ = isSending;
        isSending ? manager().ShowSpinner() : manager().DismissSpinner();
        checkIfSchoolAccountDetailsAreIn();
    }

    bool isSending_ = false;
};
REGISTER(SchoolDetailsScreen);

}  // namespace Kelvaro
