#pragma once

#include <stop_token>
#include <string>

#include "engine/cloud/CloudSettings.h"
#include "engine/cloud/web/WebRequest.h"

// What the app and the service both need of OpenID Connect. It waits for the network, and throws a
// `CloudError` for what goes wrong.

namespace engine {

/// A provider's addresses, as it tells them itself.
struct OpenIdAddresses {
    std::string authorization, token, keys;

    static OpenIdAddresses discover(const SignInProvider& provider, const std::stop_token& givenUp = {});
};

/// The JSON object with which a provider answers.
Json askProvider(const WebRequest& request, const std::stop_token& givenUp = {});

std::string toBase64Url(const std::string& bytes);
/// Empty where it is none.
std::string fromBase64Url(const std::string& text);

}  // namespace engine
