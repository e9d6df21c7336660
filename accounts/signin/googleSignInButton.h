#pragma once

#include <optional>
#include <string>

#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/windows/Waiting.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/FIBResults.h"
#include "playerdata/signin/SignInType.h"

namespace Kelvaro {

/// One way into an account: a provider's button, or a form. Until it has worked, whoever was signed in stays
/// so, and what was typed stays too.
class googleSignInButton : public engine::Component, public ISignInButton {
public:
    SignInType provider = SignInType::Kelvaro;  // its object hides where that isn't offered
    engine::Ref<engine::InputField> emailField, passwordField;
    engine::Ref<Waiting> waiting;
    engine::Event<> onResetMailSent;

    /// A provider's page lies outside the app, so the parental gate comes first.
    void signInWithProviderOnboardingButton();
    void signInWith(SignInType type) override;
    void cancelSignIn();

    /// What is no e-mail address is tried as a student's user name.
    void login();
    void signUp();
    void loginStudent();
    void forgotPassword();

    void onStart() override;

    FIELDS(provider, emailField, passwordField, waiting, onResetMailSent)
    OPERATIONS(signInWithProviderOnboardingButton, cancelSignIn, login, signUp, loginStudent, forgotPassword)

private:
    bool isFilledIn() const;
    /// Says first what doesn't go along.
    void whenPlayMayStay(std::function<void()> signIn);
    void askProvider(SignInType type);
    void enter();
    void checkStudentRemoteAccessLogin(const std::string& mismatch);
    void handleSignInWorked(SignInType signInType);
    void handleError(const std::optional<std::string>& error);
};

}  // namespace Kelvaro
