/*
 * Turns the provider ids of a cloud user into a SignInType, and a SignInType into a sentence about
 * it.
 */
#include "playerdata/signin/SignInType.h"

namespace Kelvaro {

SignInType ProviderIdToSignInType(const std::string& providerId) {
    if (providerId == "facebook.com") return SignInType::Facebook;
    if (providerId == "google.com") return SignInType::Google;
    if (providerId == "password") return SignInType::Kelvaro;
    if (providerId == "apple") return SignInType::Apple;
    return SignInType::NotKnown;
}

SignInType FindProviderSignInTypeStatic(const engine::CloudUserRef& user) {
    if (!user) return SignInType::NotSignedIn;
    SignInType type = ProviderIdToSignInType(user->providerId);
    // The list counts only when the user's own id says nothing: with an unknown id and the
    // providers google.com, apple, the last one gives Apple.
    if (type == SignInType::NotKnown && !user->providers.empty())
        type = ProviderIdToSignInType(user->providers.back().providerId);
    // Somebody who is signed in never comes out as NotKnown; NotSignedIn is kept for an empty
    // user.
    return type == SignInType::NotKnown ? SignInType::Kelvaro : type;
}

const char* UserLoggedInViaFromSigninType(SignInType type) {
    switch (type) {
        case SignInType::Apple:
            return "User is logged in via Apple";
        case SignInType::Facebook:
            return "User is logged in via Facebook";
        case SignInType::Google:
            return "User is logged in via Google";
        case SignInType::Kelvaro:
            return "User is logged in via email/password";
        case SignInType::Skolon:
            return "User is logged in via Skolon";
        case SignInType::NotSignedIn:
            return "User is not logged in";
        default:
            return "SignInType.NotKnown";
    }
}

}  // namespace Kelvaro
