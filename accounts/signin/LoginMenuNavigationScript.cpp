/*
 * Decides what the sign-in screen shows and what its form does. base_ holds the menu or the form,
 * top_ the view last asked for, and onFrame fades every view in or out by whether it is one of
 * these two. On enabling, the state of the user picks the first view. showForm sets one of three
 * modes, and submit() hands over to the form's login() or signUp(). The marketing permission
 * depends on base_ and mode_, so it is worked out again after either changes.
 */
#include "accounts/signin/LoginMenuNavigationScript.h"

#include <algorithm>

#include "accounts/windows/Messages.h"
#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneHelper.h"
#include "engine/core/Time.h"
#include "engine/text/TypedAddress.h"
#include "playerdata/UserManagerScript.h"
#include "shared/IOnboarding.h"
#include "shared/PasswordRules.h"

namespace Kelvaro {

REGISTER(LoginMenuNavigationScript);

namespace {

bool isForStudent(const IOnboarding& onboarding) {
    return onboarding.userType() == IOnboarding::KelvaroUserType::student;
}

}  // namespace

void LoginMenuNavigationScript::onEnable() {
    ShowOption(menuView);
    if (!UserManagerScript::instance) return;
    const UserManagerScript& user = userManager();
    const auto* onboarding = user.TryGetOnboardingQuorvanManager();
    // Read and cleared in one step, before any branch, so that a wish is used up even if somebody
    // turns out to be signed in and does not come back on a later visit.
    const bool isNewAccountWished = std::exchange(IOnboarding::isNewAccountWished, false);
    if (user.IsUserSignedIn()) {
        useremail->text = user.IsRemotePlayer() ? user.pdata().studentsName : user.udata().userEmail;
        ShowOption(signedInView);
    } else if (onboarding && isForStudent(*onboarding)) {
        ShowOption(studentView);
    } else if (isNewAccountWished) {
        createAccount();
    }
}

void LoginMenuNavigationScript::onStart() { KelvaroAnalytics::KAmplitude::logEvent("Sign up screen show"); }

void LoginMenuNavigationScript::onDisable() {
    // The screen may be left with a form open; whatever stepped aside for it has to come back.
    onFormClosed();
    if (UserManagerScript::instance) userManager().marketingPermissionToggleValue = false;
}

// Views

void LoginMenuNavigationScript::ShowOption(int visibleOption) {
    top_ = visibleOption;
    // Other views leave base_ alone and lie over it. From the form, mailSentView gives base_ =
    // formView and top_ = mailSentView, and both are wanted; menuView then sets both to the menu,
    // and the other two fade out.
    if (top_ == menuView || top_ == formView) base_ = top_;
    (top_ == menuView || top_ == signedInView ? onFormClosed : onFormOpened)();
    toggleMarketingPermission();
    for (int view = 0; view < std::ssize(views); ++view) {
        engine::CanvasGroup& group = *views[view];
        group.takesHits = isWanted(view);
        // A view that is active already keeps its alpha, so one caught while fading out turns
        // round from where it is instead of starting again at 0.
        if (!isWanted(view) || group.object().isActive()) continue;
        group.alpha = 0;
        group.object().show();
        if (auto* first = group.object().getBelow<engine::InputField>()) first->select();
    }
}

void LoginMenuNavigationScript::onFrame() {
    for (int view = 0; view < std::ssize(views); ++view) {
        engine::CanvasGroup& group = *views[view];
        const float rate = isWanted(view) ? rateOfFadeIn : -rateOfFadeOut;
        // The rates are parts of the whole per second: 1 fades in within a second, -2 fades out
        // within half of one. The clamp lets alpha reach exactly 0, which the test for hiding
        // below relies on.
        group.alpha = std::clamp(group.alpha + rate * float(engine::Time::delta), 0.f, 1.f);
        if (!isWanted(view) && group.alpha == 0) group.object().hide();
    }
}

void LoginMenuNavigationScript::logAnalytic(int visibleOption) {
    if (visibleOption == 2) KelvaroAnalytics::KAmplitude::logEvent("Sign in screen show");
    if (visibleOption == 3) KelvaroAnalytics::KAmplitude::logEvent("Forgot Password screen show");
}

void LoginMenuNavigationScript::goToMainMenu() {
    GameManagerScript& game = *GameManagerScript::instance;
    game.MarkOpeningScreenShown();
    game.loadSpecificLevelThroughLoadingScene(game.startSceneName, engine::ScreenOrientation::LandscapeLeft);
}

void LoginMenuNavigationScript::useAnotherAccount() {
    askParent([this] { ShowOption(menuView); });
}

void LoginMenuNavigationScript::viewTerms() {
    askParent([this] { get<SceneHelper>()->viewTerms(); });
}

void LoginMenuNavigationScript::viewPrivacyPolicy() {
    askParent([this] { get<SceneHelper>()->viewPrivacyPolicy(); });
}

// The form

void LoginMenuNavigationScript::createAccount() {
    IOnboarding* onboarding = userManager().TryGetOnboardingQuorvanManager();
    // The form opens only when an adult is known to set up the account. Otherwise the wish is
    // noted and the question asked first; onEnable finds the wish afterwards and calls this again.
    if (onboarding && onboarding->hasSaidWho && !isForStudent(*onboarding)) {
        hideLogIn();
        return ShowOption(formView);
    }
    IOnboarding::isNewAccountWished = true;
    if (onboarding)
        onboarding->askWhoIsSettingUp();
    else
        get<SceneHelper>()->goToLoginScreen();
}

void LoginMenuNavigationScript::showForm(Mode mode) {
    mode_ = mode;
    for (const Part& part : loginInShowOrHide) part->setActive(mode == Mode::signIn);
    for (const Part& part : signUpShowOrHide) part->setActive(mode == Mode::signUp);
    for (const Part& part : {mainEmailAndPassGO, backButton}) part->setActive(mode != Mode::forgotten);
    forgotYourPassShowOrHide->setActive(mode == Mode::forgotten);
    form->emailField->error = form->passwordField->error = "";
    toggleMarketingPermission();
    showWhatIsOk();
}

void LoginMenuNavigationScript::showForgotYourPass() {
    showForm(Mode::forgotten);
    forgotEmailField->text = form->emailField->text;
    forgotEmailField->select();
}

void LoginMenuNavigationScript::toggleMarketingPermission() {
    const bool isInView = base_ == formView && mode_ == Mode::signUp;
    // The box counts only while the sign-up form is the base view. Its tick may outlast a change
    // to signing in, but the permission does not.
    if (UserManagerScript::instance)
        userManager().marketingPermissionToggleValue = isInView && marketing->isOn;
}

bool LoginMenuNavigationScript::checkIfEmailIsOk() const {
    const std::string text = engine::typedAddress(form->emailField->text);
    return SignInRoads::IsValidEmail(text) && text.find('.', text.find('@')) != text.npos;
}

bool LoginMenuNavigationScript::checkIfPasswordIsOk() const {
    return PasswordRules::metBy(form->passwordField->text).areAllMet();
}

void LoginMenuNavigationScript::showWhatIsOk() {
    const auto rules = PasswordRules::metBy(form->passwordField->text);
    capitalLetterOk->setActive(rules.hasCapital);
    numberOk->setActive(rules.hasNumber);
    charactersCountOk->setActive(rules.isLongEnough);
    passwordFillImage->value = std::min(rules.strength(), 1.f);
    emailInputHelperGood->setActive(mode_ == Mode::signUp && checkIfEmailIsOk());
    // The button needs all the password rules and a complete address; its grey twin takes its
    // place otherwise, so that exactly one of the two is active.
    const bool isReady = rules.areAllMet() && checkIfEmailIsOk();
    signUpButtons->setActive(isReady);
    signUpButtonsGrayed->setActive(!isReady);
}

void LoginMenuNavigationScript::checkIfEmailIsOkVoid() {
    if (mode_ == Mode::signUp && !form->emailField->text.empty()) warnOfEmail();
}

void LoginMenuNavigationScript::checkPasswordForErrors() {
    if (mode_ == Mode::signUp && !form->passwordField->text.empty()) warnOfPassword();
}

void LoginMenuNavigationScript::warnOfEmail() {
    if (!checkIfEmailIsOk())
        form->emailField->error = worded("signin_email_incomplete", "This address is not complete.");
}

void LoginMenuNavigationScript::warnOfPassword() {
    if (!checkIfPasswordIsOk())
        form->passwordField->error = worded("signin_password_weak", "The password needs all three of these:");
}

void LoginMenuNavigationScript::submit() {
    if (mode_ == Mode::signIn) return form->login();
    // Both warnings come before the decision, so that a bad address and a weak password are marked
    // in the same try.
    warnOfEmail();
    warnOfPassword();
    // Takes the box as it is at this moment, since signUp() goes on from here.
    toggleMarketingPermission();
    if (checkIfEmailIsOk() && checkIfPasswordIsOk()) form->signUp();
}

}  // namespace Kelvaro
