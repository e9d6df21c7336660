#pragma once

#include "engine/cloud/CloudBackend.h"
#include "engine/tasks/Task.h"
#include "playerdata/FIBResults.h"
#include "playerdata/signin/SignInType.h"

namespace Kelvaro {

class Session;

/// The ways to sign in. Each ends with a user or an error text, never with an exception; until one has
/// worked, who was signed in stays so. `SignInCompletion` takes over from there.
class SignInRoads {
public:
    using Result = engine::Task<FIBSignInResult>;

    explicit SignInRoads(Session& session) : session_(session) {}

    /// Whether a screen should have a button for it.
    static bool IsOffered(SignInType type);
    static bool IsValidEmail(const std::string& email);
    /// Callers may know errors by these texts, so their spelling is fixed.
    static std::string GetErrorMessage(const engine::CloudError& error);

    /// With e-mail and password.
    Result handleSignInButtonAlt(const std::string& email, const std::string& password);
    Result handleSignUpButtonEmail(const std::string& email, const std::string& password);
    Result handleSignInButtonGoogle();
    Result handleSignInButtonFacebook();
    Result handleSignInButtonSkolon();
    Result handleSignInButtonApple();
    /// Ends the wait for a person who is at a provider's page.
    void cancel();

    Result SignInFirebaseUserWithToken(const std::string& token);

private:
    using Ask = std::function<engine::Task<CloudUserRef>(engine::CancelToken)>;

    /// "`prefix`Wrong password". An answer that comes after it has given up signs nobody in.
    Result SignInFirebaseUser(Ask ask, std::string prefix);
    Result SignInFirebaseUserWithCredential(const engine::CloudCredential& credential);

    Session& session_;
    bool isProcessingFacebookAuth = false;
};

}  // namespace Kelvaro
