/*
 * Runs the first-run screens on top of the pager: it decides which screens a step passes by, where
 * a sign-in leads and what the parental gate lets through. onCreate reads static flags of
 * UserManagerScript to choose the first screen. A sign-in arrives at goToLastScreen, which picks
 * what follows from the last auth state and the account type. Gated actions wait in behindGate_
 * until the answer is right, and onDestroy marks the opening as shown.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/outside/PushMessages.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;

REGISTER(OnboardingQuorvanManager);

void OnboardingQuorvanManager::onCreate() {
    UserManagerScript::onboardingCreatingSchoolAccount = false;
    if (UserManagerScript::instance) userManager().SetOnboardingManager(&object());
    // Whoever has come to sign in knows the app already.
    const bool isAboutSchool = std::exchange(UserManagerScript::onboardingForSchoolDetails, false);
    // A name that isn't in the list gives the number of screens, and the bound below then leaves
    // the pager on its first screen. The school flag is already cleared by the exchange, so it
    // counts for one opening.
    const int question = indexOf(isAboutSchool ? "SchoolScreen" : userTypeScreen);
    if ((isAboutSchool || UserManagerScript::onboardingThroughSignIn) && question < std::ssize(screens)) {
        beginAt(question);
        if (airballoon) airballoon->hide();
    }
    // No slide has run yet to do it, so buttons and dots must be set here.
    showScreenAccompany();
    showDot();
}

void OnboardingQuorvanManager::onStart() {
    if (!GameManagerScript::instance) return;
    KAmplitude::logEvent("Onboarding - Swipe");
    if (!UserManagerScript::onboardingThroughSignIn)
        KAmplitude::setUserProperty("App Install Date", engine::Time::date.shortText());
}

void OnboardingQuorvanManager::onDestroy() {
    UserManagerScript::onboardingCreatingSchoolAccount = isNewAccountWished = false;
    if (GameManagerScript::instance) GameManagerScript::instance->MarkOpeningScreenShown();
}

void OnboardingQuorvanManager::setKelvaroUserType(KelvaroUserType newKelvaroUserType) {
    kelvaroUserType = newKelvaroUserType;
    hasSaidWho = true;
    const bool isTeacher = kelvaroUserType == KelvaroUserType::teacher;
    // Written for either answer, so that changing from teacher to another type takes the school
    // account back.
    UserManagerScript::onboardingCreatingSchoolAccount = isTeacher;
    engine::logInfo("onboardingCreatingSchoolAccount = {0}", isTeacher);
    KAmplitude::logEvent("Onboarding_Selected_User_Type", {{"UserType", userTypeName()}});
}

std::string OnboardingQuorvanManager::userTypeName() const {
    return std::string(engine::EnumNames<KelvaroUserType>::of(kelvaroUserType));
}

// The pager

bool OnboardingQuorvanManager::isPassedBy(const std::string& screenName) const {
    // Only steps forward and back ask this; showScreenWithName still reaches SchoolScreen after a
    // school signs up.
    return screenName == "SchoolScreen" || (screenName == "SignUpScreen" && accountCreated) ||
           (screenName == "NotificationScreen" && screenAfterSignIn() != screenName);
}

/// Nobody is asked for notifications that can't come.
const char* OnboardingQuorvanManager::screenAfterSignIn() {
    return engine::pushMessages().reachThisDevice ? "NotificationScreen" : "LastScreen";
}

void OnboardingQuorvanManager::logOnboardingScreenVisited() {
    // The number is the index in screens, so reordering them shifts the steps, while the name
    // stays. raise() and showVideoScreen() bypass moveTo and so log nothing.
    KAmplitude::logEvent(
        fmt::format("Onboarding - Step {}", showingScreenNr),
        {{"Step Name", screens.at(showingScreenNr)->object().name}, {"User Type", userTypeName()}});
}

void OnboardingQuorvanManager::goToSignInScreenModally() {
    if (const int index = indexOf("SignUpScreen"); index > 1 && index < std::ssize(screens)) raise(index);
}

// The end

void OnboardingQuorvanManager::goToLastScreen() {
    const UserManagerScript& user = userManager();
    const auto& state = user.session.fib_lastAuthState;
    // Without an auth state this is an ordinary step on. With one, a new school goes to
    // SchoolScreen, a returning school finishes, and other accounts go to the notification screen
    // or the last one.
    if (!state) return showNextScreen();
    if (user.IsUserSignedIn()) reportSignIn(state->signedUpUser());
    if (!user.IsSchoolAccount()) return void(run(showAfterSlide(screenAfterSignIn())));
    GameManagerScript::instance->MarkOpeningScreenShown();
    // Only a school that exists can be told where it is.
    if (state->signedUpUser())
        run(showAfterSlide("SchoolScreen"));
    else
        finish();
}

/// The service may answer at any moment, and that mustn't be dropped as a tap would be.
engine::Routine OnboardingQuorvanManager::showAfterSlide(std::string screenName) {
    while (isAnimating()) co_await engine::nextFrame();
    // The slide is over, so the pager accepts the call. The name is the routine's own copy, as a
    // reference could dangle while it waits.
    showScreenWithName(screenName);
}

void OnboardingQuorvanManager::reportSignIn(bool isSignUp) const {
    const UserManagerScript& user = userManager();
    engine::Json properties{{"IsSchoolAccount", userTypeName()}, {"SignUp", isSignUp}, {"LogIn", !isSignUp}};
    const std::string accountType = user.GetCurrentAccountType();
    if (!user.IsSchoolAccount() && !accountType.empty()) properties["AccountType"] = accountType;
    if (user.IsSchoolOrFamilyAccount())
        engine::logInfo("{0} Account {1}", user.IsSchoolAccount() ? "School" : "Family",
                        isSignUp ? "Signup" : "Login");
    KAmplitude::logEvent("Onboarding_Login_Or_Signup_Success", properties);
}

void OnboardingQuorvanManager::goToLastScreenAfterSkippingSignUp() {
    KAmplitude::logEvent("OnboardingSignUp - Skipped");
    goToLastScreen();
}

void OnboardingQuorvanManager::call_ShowStartScene(bool useLoadingScene, bool force_showStartScene) {
    // Unless forced, a request for the start scene is handled as the end of a sign-in, and
    // useLoadingScene goes unused.
    if (!force_showStartScene) {
        engine::logInfo("OnboardingQuorvanManager.call_ShowStartScene - on Onboarding - return?");
        return goToLastScreen();
    }
    engine::logInfo(
        "OnboardingQuorvanManager.call_ShowStartScene - on Onboarding - but forcing showStartScene - no "
        "return");
    userManager().OpenMainScene(useLoadingScene);
}

void OnboardingQuorvanManager::finish() { object().getOrAdd<SceneHelper>().finishedOnboardingWithNoThanks(); }

// The gate

void OnboardingQuorvanManager::showParentalGate(bool openLink,
                                                engine::Ref<ISignInButton> newGoogleSignInButton,
                                                SignInType signInType, bool goToSignIn, bool pressedSupport) {
    // Copies its arguments, since it runs only once the gate is answered, and replaces any action
    // still waiting. Support comes before sign-in, and that before the button, whose Ref is tested
    // at that later moment.
    behindGate_ = [=, this] {
        auto& helper = object().getOrAdd<SceneHelper>();
        if (openLink) followLink();
        if (pressedSupport)
            kelvaroUserType == KelvaroUserType::teacher ? helper.contactSchools() : helper.contactUs();
        else if (goToSignIn)
            goToSignInScreen();
        else if (newGoogleSignInButton)
            newGoogleSignInButton->signInWith(signInType);
    };
    KAmplitude::logEvent("Parent control open");
    parentalGate->show();
}

void OnboardingQuorvanManager::hideParentalGate() {
    KAmplitude::logEvent("Parent control fail");
    // Dropped, so that a later right answer can't set it off.
    behindGate_ = nullptr;
    parentalGate->hide();
}

void OnboardingQuorvanManager::answerToParentGateWasCorrect() {
    KAmplitude::logEvent("Parent control success");
    parentalGate->hide();
    // Emptied before it runs, so that a gate opened by the action itself keeps its new one, and a
    // second answer finds nothing.
    if (const auto action = std::exchange(behindGate_, nullptr)) action();
}

void OnboardingQuorvanManager::openLink(const std::string& id) {
    // The gate's action carries only a flag, so the id waits in this member until followLink()
    // reads it.
    linkId_ = id;
    showParentalGate(true, nullptr, SignInType::NotKnown, false, false);
}

void OnboardingQuorvanManager::followLink() {
    if (linkId_ == "Terms") return object().getOrAdd<SceneHelper>().viewTerms();
    if (linkId_ == "PrivacyPolicy") return object().getOrAdd<SceneHelper>().viewPrivacyPolicy();
    engine::device().openUrl(linkId_);
}

// The spinner

void OnboardingQuorvanManager::ShowSpinner() {
    if (kelvaroLoadingSpinner) kelvaroLoadingSpinner->object().show();
}

void OnboardingQuorvanManager::DismissSpinner() {
    if (kelvaroLoadingSpinner) kelvaroLoadingSpinner->object().hide();
}

void OnboardingQuorvanManager::SetSpinnerCustomTimeOut(float value) {
    if (kelvaroLoadingSpinner) kelvaroLoadingSpinner->setCustomTimeOut(value);
}

}  // namespace Kelvaro
