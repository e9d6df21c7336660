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
    engine::Event<> onResetMailSent, onLetterKept;  // the second where the service has no mail server
    engine::Event<>
        onAddressTaken;  // by an account with another password than the one that was to be signed up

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

    FIELDS(provider, emailField, passwordField, waiting, onResetMailSent, onLetterKept, onAddressTaken)
    OPERATIONS(signInWithProviderOnboardingButton, cancelSignIn, login, signUp, loginStudent, forgotPassword)

private:
    using Reason = FIBSignInResult::Reason;

    bool isFilledIn() const;
    // These two say first what doesn't go along into the account with this address: one that is there, and
    // a new one.
    void whenPlayMayStay(const std::string& address, std::function<void()> signIn);
    void whenStarsMayBeElsewhere(const std::string& address, std::function<void()> signIn);
    void askWhetherStudentComesAlong(std::function<void()> signIn);
    void createAccount(const std::string& address);
    void askProvider(SignInType type);
    void enter(const std::string& address, const std::function<void()>& onMismatch);
    void checkStudentRemoteAccessLogin(const std::string& mismatch);
    void enterAsStudent(const std::string& mismatch);
    void handleSignInWorked(SignInType signInType);
    void handleError(const FIBSignInResult& result);
};

}  // namespace Kelvaro
