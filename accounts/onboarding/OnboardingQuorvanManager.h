#pragma once

#include <functional>
#include <string>

#include "accounts/onboarding/OnboardingPager.h"
#include "app/ui/KelvaroLoadingSpinner.h"
#include "engine/core/EnumNames.h"
#include "playerdata/signin/SignInType.h"
#include "shared/IOnboarding.h"

namespace Kelvaro {

/// What signs in through a provider, once the gate has been answered.
class ISignInButton {
public:
    virtual ~ISignInButton() = default;
    virtual void signInWith(SignInType type) = 0;
};

/// The first-run screens, which are also the way to sign in later: who the person is, what waits behind
/// the gate, and where a sign-in leads. However they are left, they don't come again.
class OnboardingQuorvanManager : public OnboardingPager, public IOnboarding {
public:
    KelvaroUserType kelvaroUserType = KelvaroUserType::family;
    engine::Ref<KelvaroLoadingSpinner> kelvaroLoadingSpinner;
    Part parentalGate;

    /// A teacher who signs up founds a school.
    void setKelvaroUserType(KelvaroUserType newKelvaroUserType);
    KelvaroUserType userType() const override { return kelvaroUserType; }
    void askWhoIsSettingUp() override { showScreenWithName(userTypeScreen); }

    /// Or past it, for whoever has an account by now.
    void goToSignInScreen() { showScreenWithName(accountCreated ? screenAfterSignIn() : "SignUpScreen"); }
    void goToSignInScreenModally();
    void userPlayedWrongNote() { showNextScreen(); }

    // The end.

    void goToLastScreen() override;
    void goToLastScreenAfterSkippingSignUp();
    /// A child plays. What comes next asks a grown-up.
    void skipSurveyAsAChild() { finish(); }
    void call_ShowStartScene(bool useLoadingScene, bool force_showStartScene) override;
    void finish();

    // The gate. One thing waits behind it at a time.

    void showParentalGate(bool openLink, engine::Ref<ISignInButton> newGoogleSignInButton,
                          SignInType signInType, bool goToSignIn, bool pressedSupport);
    void hideParentalGate();
    void answerToParentGateWasCorrect();
    void alreadyHaveAnAccount() { showParentalGate(false, nullptr, SignInType::NotKnown, true, false); }
    void openSupport() { showParentalGate(false, nullptr, SignInType::NotKnown, false, true); }
    /// An address, "Terms" or "PrivacyPolicy".
    void openLink(const std::string& id);

    void ShowSpinner() override;
    void DismissSpinner() override;
    void SetSpinnerCustomTimeOut(float value);

    void onCreate() override;
    void onStart() override;
    void onDestroy() override;

    MORE_FIELDS(OnboardingPager, kelvaroUserType, kelvaroLoadingSpinner, parentalGate)
    OPERATIONS(showNextScreen, showPreviousScreen, showStartScreen, skipXScreensAndThenShowNext,
               showScreenWithName, showVideoScreen, setKelvaroUserType, goToSignInScreen,
               goToSignInScreenModally, userPlayedWrongNote, goToLastScreen,
               goToLastScreenAfterSkippingSignUp, skipSurveyAsAChild, finish, hideParentalGate,
               answerToParentGateWasCorrect, alreadyHaveAnAccount, openSupport)

private:
    static constexpr const char* userTypeScreen = "UserTypeScreen";

    bool isPassedBy(const std::string& screenName) const override;
    bool waitsForChoice(const std::string& screenName) const override { return screenName == userTypeScreen; }
    void logOnboardingScreenVisited() override;
    static const char* screenAfterSignIn();
    engine::Routine showAfterSlide(std::string screenName);
    void reportSignIn(bool isSignUp) const;
    void followLink();
    std::string userTypeName() const;

    std::function<void()> behindGate_;
    std::string linkId_;
};

}  // namespace Kelvaro
