#pragma once

#include <string>

#include "engine/cloud/CloudUser.h"

namespace Kelvaro {

/// How somebody has signed in. `Kelvaro` is with e-mail and password.
enum class SignInType { NotSignedIn, Google, Facebook, Kelvaro, Apple, NotKnown, Skolon };

SignInType ProviderIdToSignInType(const std::string& providerId);
/// Of several ways the one added last; `Kelvaro` where that isn't known.
SignInType FindProviderSignInTypeStatic(const engine::CloudUserRef& user);
/// "User is logged in via Google"
const char* UserLoggedInViaFromSigninType(SignInType type);

}  // namespace Kelvaro
