/*
 * Signs a user in by e-mail, by provider or by token, and turns what goes wrong on the way into a
 * result with a text and no user. The e-mail roads check the address first; the provider roads
 * first ask for a token, and Skolon's is traded for a user token by a cloud function. After that
 * they meet in `SignInFirebaseUser`, which checks the device lock, waits for the cloud and brings
 * the session up to date.
 */
#include "playerdata/signin/SignInRoads.h"

#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "playerdata/cloud/CloudRequests.h"
#include "playerdata/cloud/Session.h"
#include "shared/Product.h"

namespace Kelvaro {

using engine::cloud;
using engine::CloudCredential;
using engine::CloudError;
using engine::SignInProvider;
using Result = SignInRoads::Result;

namespace {

FIBSignInResult refused(const std::string& text, std::optional<CloudError::Code> reason = {}) {
    return FIBSignInResult::Create(text, nullptr, reason);
}

/// Words of these characters with single points between them.
bool isDotted(std::string_view text, std::string_view signs) {
    // The character is unsigned because `std::isalnum` must not get a negative value. Bytes from
    // 0x80 up pass, so letters in UTF-8 are allowed.
    const auto isAllowed = [&](unsigned char c) {
        return std::isalnum(c) || c >= 0x80 || c == '.' || signs.find(char(c)) != signs.npos;
    };
    // "a.b" passes, while ".a", "a." and "a..b" don't.
    return !text.empty() && text.front() != '.' && text.back() != '.' && text.find("..") == text.npos &&
           std::all_of(text.begin(), text.end(), isAllowed);
}

}  // namespace

bool SignInRoads::IsOffered(SignInType type) {
    switch (type) {
        case SignInType::Kelvaro:
            return true;
        case SignInType::Google:
            return cloud().providers.isOffered(SignInProvider::google);
        case SignInType::Facebook:
            return cloud().providers.isOffered(SignInProvider::facebook);
        case SignInType::Skolon:
            return cloud().providers.isOffered(SignInProvider::skolon);
        default:
            return false;
    }
}

// Splits at the first "@". A second one falls into the domain, where "-" is the only extra sign,
// so "a@b@c" is refused. The domain needs no point: "a@b" passes.
bool SignInRoads::IsValidEmail(const std::string& email) {
    const std::size_t at = email.find('@');
    return at != email.npos && isDotted(email.substr(0, at), "!#$%&'*+-/=?^_`{|}~") &&
           isDotted(email.substr(at + 1), "-");
}

std::string SignInRoads::GetErrorMessage(const CloudError& error) {
    using enum CloudError::Code;
    switch (error.code) {
        case AccountExistsWithDifferentCredentials:
            return "Account exists with different credentials";
        case EmailAlreadyInUse:
            return "Email already in use";
        case InvalidEmail:
            return "Invalid email";
        case WrongPassword:
            return "Wrong password";
        case WeakPassword:
            return "Password has to be 6 characters";
        case MissingEmail:
            return "Missing email";
        case MissingPassword:
            return "Missing password";
        case Cancelled:
            return "Authentication cancelled";
        case Failure:
            return "The service failed";
        default:
            return "An error occured";
    }
}

// The step that all roads end in

Result SignInRoads::SignInFirebaseUser(Ask ask, std::string prefix) {
    // Asked before `ask` is called, so a locked device sends no request.
    if (session_.isLocked()) co_return refused(CloudErrors::deviceLocked);
    auto wish = engine::CancelToken::make();
    try {
        const CloudUserRef user = co_await within(patience, ask(wish));
        // Whether this account may enter can be asked only here, once the cloud has told which one
        // it is.
        if (!session_.mayEnter(user)) co_return refused(CloudErrors::deviceLocked);
        session_.FIBAuthStateChanged();
        // The account may no longer be the session's by now. With the token road's prefix the text
        // is "Token error: Authentication cancelled".
        if (!session_.isStill(user)) co_return refused(prefix + "Authentication cancelled");
        // Nobody waits for this write, so the sign-in is complete without it.
        session_.GetCurrentUserReference().child("lastLogin").set(cloud().now().shortText()).then([](auto) {
        });
        co_return FIBSignInResult::Create("", user);
    } catch (const CloudError& error) {
        // The wait can end in an error while the request is still under way, so it is told to
        // stop.
        wish.cancel();
        engine::logInfo("UM.SignInFirebaseUser - failed: {0}", error.what());
        co_return refused(errorText(error, prefix + GetErrorMessage(error)), error.code);
    }
}

Result SignInRoads::SignInFirebaseUserWithCredential(const CloudCredential& credential) {
    // The lambda holds a copy of the credential, as the caller's may be gone while the request
    // runs.
    return SignInFirebaseUser([=](auto wish) { return cloud().auth.signIn(credential, wish); },
                              "Credential error: ");
}

Result SignInRoads::SignInFirebaseUserWithToken(const std::string& token) {
    // This isn't a coroutine, so a result that is known at once is wrapped as a finished task.
    if (token.empty()) return Result::of(refused("Empty token"));
    return SignInFirebaseUser(
        [=](auto wish) {
            return cloud().auth.signIn({CloudCredential::customToken, token}, wish);
        },
        "Token error: ");
}

// E-mail

Result SignInRoads::handleSignInButtonAlt(const std::string& email, const std::string& password) {
    if (!IsValidEmail(email)) return Result::of(refused("Invalid email", CloudError::Code::InvalidEmail));
    return SignInFirebaseUserWithCredential({CloudCredential::password, password, email});
}

Result SignInRoads::handleSignUpButtonEmail(const std::string& email, const std::string& password) {
    if (!IsValidEmail(email)) return Result::of(refused("Invalid email", CloudError::Code::InvalidEmail));
    // Asked only afterwards, it would have made the account.
    if (!session_.mayFound(email)) return Result::of(refused(CloudErrors::deviceLocked));
    // With no prefix the text stands alone, as in "Email already in use", where the sign-in road
    // would give "Credential error: Wrong password".
    return SignInFirebaseUser([=](auto wish) { return cloud().auth.createUser(email, password, wish); }, "");
}

// Providers

Result SignInRoads::handleSignInButtonGoogle() {
    CloudCredential credential{SignInProvider::google};
    try {
        credential.secret = co_await cloud().providers.askForToken(SignInProvider::google);
    } catch (const CloudError& error) {
        co_return refused(errorText(error, "Error signin in with Google"));
    }
    co_return co_await SignInFirebaseUserWithCredential(credential);
}

Result SignInRoads::handleSignInButtonFacebook() {
    // Sets the flag and tells what it was in one step. A second call during the first is refused
    // and leaves the flag as it is.
    if (std::exchange(isProcessingFacebookAuth, true))
        co_return refused("User currently trying to login to Facebook");
    CloudCredential credential{SignInProvider::facebook};
    // A `CloudError` is kept here instead of being returned at once, so that the flag is lowered
    // on that path too.
    std::string failure;
    try {
        credential.secret = co_await cloud().providers.askForToken(SignInProvider::facebook);
    } catch (const CloudError& error) {
        const bool isCancelled = error.code == CloudError::Code::Cancelled;
        failure = errorText(error, isCancelled ? "User cancelled login" : "Error login in to Facebook");
    }
    // Lowered before the sign-in itself: the flag covers only the time in which Facebook is asked
    // for a token.
    isProcessingFacebookAuth = false;
    if (!failure.empty()) co_return refused(failure);
    co_return co_await SignInFirebaseUserWithCredential(credential);
}

Result SignInRoads::handleSignInButtonSkolon() {
    constexpr const char* failure = "Error signin in with Skolon";
    engine::Json request{{"provider", "Skolon"}, {"accessToken", ""}, {"appType", Product::appType}};
    try {
        request["accessToken"] = co_await cloud().providers.askForToken(SignInProvider::skolon);
    } catch (const CloudError& error) {
        co_return refused(errorText(error, failure));
    }
    const auto reply = co_await callFunction("loginUserByProvider", request, failure);
    if (!reply.Success()) co_return refused(*reply.ErrorText());
    const std::string token = engine::textIn(reply.Value(), "userToken");
    // A reply can succeed and still hold no token; that counts as the same failure.
    if (token.empty()) co_return refused(failure);
    co_return co_await SignInFirebaseUserWithToken(token);
}

Result SignInRoads::handleSignInButtonApple() { return Result::of(refused("Not implemented")); }

// Reaches only a provider that is being asked for a token. A request in `SignInFirebaseUser` has
// its own `wish`, which this doesn't touch.
void SignInRoads::cancel() { cloud().providers.cancel(); }

}  // namespace Kelvaro
