/*
 * Turns the provider ids of a cloud account into a sign-in type. A missing user gives
 * `NotSignedIn`. If the user's own id isn't recognised, the last listed provider decides, and
 * after that `Kelvaro` stands in, so `FindProviderSignInTypeStatic` doesn't return `NotKnown`.
 */
#include "playerdata/SignInType.h"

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
    if (type == SignInType::NotKnown && !user->providers.empty())
        type = ProviderIdToSignInType(user->providers.back().providerId);
    return type == SignInType::NotKnown ? SignInType::Kelvaro : type;
}

}  // namespace Kelvaro
