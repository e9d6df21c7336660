#pragma once

#include <vector>

#include "accounts/signin/googleSignInButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/forms/ProgressBar.h"
#include "engine/ui/forms/Toggle.h"

namespace Kelvaro {

/// The sign-in screen: which of its views is seen, and what its form is for at the moment.
class LoginMenuNavigationScript : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    /// In the order of `views`. The menu and the form take each other's place; the others lie over them.
    enum View { menuView, signedInView, studentView, mailSentView, formView };

    std::vector<engine::Ref<engine::CanvasGroup>> views;
    float rateOfFadeIn = 1, rateOfFadeOut = 2;  // of the whole, in a second
    engine::Ref<engine::Label> useremail;       // of who is signed in already

    // The form.
    engine::Ref<googleSignInButton> form;
    std::vector<Part> loginInShowOrHide, signUpShowOrHide;
    Part forgotYourPassShowOrHide, mainEmailAndPassGO, backButton;
    engine::Ref<engine::InputField> forgotEmailField;
    Part emailInputHelperGood, capitalLetterOk, numberOk, charactersCountOk;
    engine::Ref<engine::ProgressBar> passwordFillImage;
    engine::Ref<engine::Toggle> marketing;
    Part signUpButtons, signUpButtonsGrayed;
    /// While a form is open, its own way back is the only one: whatever else pages the screen steps aside.
    engine::Event<> onFormOpened, onFormClosed;

    void ShowOption(int visibleOption);
    void logAnalytic(int visibleOption);
    void goToMainMenu();
    // Behind the parental gate.
    void useAnotherAccount();
    void viewTerms();
    void viewPrivacyPolicy();

    /// Once it is known whom it is for.
    void createAccount();
    void showLogIn() { showForm(Mode::signIn); }
    void hideLogIn() { showForm(Mode::signUp); }
    void showForgotYourPass();
    void hideForgotYourPass() { showForm(Mode::signIn); }
    /// News are allowed only for the account that is made while the box can be seen.
    void toggleMarketingPermission();

    /// While somebody types, only what is right is marked; what is wrong, when they leave the field.
    void showWhatIsOk();
    void checkIfEmailIsOkVoid();
    void checkPasswordForErrors();
    /// Signs in, or up if the form allows it; else says what is wrong.
    void submit();

    void onEnable() override;
    void onStart() override;
    void onFrame() override;
    void onDisable() override;

    FIELDS(views, rateOfFadeIn, rateOfFadeOut, useremail, form, loginInShowOrHide, signUpShowOrHide,
           forgotYourPassShowOrHide, mainEmailAndPassGO, backButton, forgotEmailField, emailInputHelperGood,
           capitalLetterOk, numberOk, charactersCountOk, passwordFillImage, marketing, signUpButtons,
           signUpButtonsGrayed, onFormOpened, onFormClosed)
    OPERATIONS(ShowOption, logAnalytic, goToMainMenu, useAnotherAccount, viewTerms, viewPrivacyPolicy,
               createAccount, showLogIn, hideLogIn, showForgotYourPass, hideForgotYourPass,
               toggleMarketingPermission, showWhatIsOk, checkIfEmailIsOkVoid, checkPasswordForErrors, submit)

private:
    enum class Mode { signUp, signIn, forgotten };

    void showForm(Mode mode);
    bool isWanted(int view) const { return view == base_ || view == top_; }
    bool checkIfEmailIsOk() const;
    bool checkIfPasswordIsOk() const;
    void warnOfEmail();
    void warnOfPassword();

    int base_ = menuView, top_ = menuView;
    Mode mode_ = Mode::signUp;
};

}  // namespace Kelvaro
