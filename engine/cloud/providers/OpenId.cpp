/*
 * Asks OpenID Connect providers for JSON and finds their addresses from the issuer alone.
 * `discover` builds on `askProvider`, which turns a cancelled, failed or unreadable exchange into
 * a `CloudError`, so callers always get an object. The base64url pair serves the parts of tokens
 * and the PKCE challenge, which are written without padding.
 */
#include "engine/cloud/providers/OpenId.h"

#include <sodium.h>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/web/WebClient.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/JsonText.h"

namespace engine {

using enum CloudError::Code;

Json askProvider(const WebRequest& request, const std::stop_token& givenUp) {
    const WebResponse response = WebClient().send(request, givenUp);
    // This comes first, or a request that was given up could be reported as a failure of the
    // provider.
    if (givenUp.stop_requested()) throw CloudError(Cancelled, "the sign-in was cancelled");
    if (response.result == WebResponse::Result::ConnectionError)
        throw CloudError(Failure, "the provider can't be reached: " + response.error);
    // Text that isn't JSON becomes null and so fails the object test below.
    Json answer = parseCloudJson(response.text).value_or(nullptr);
    if (response.result != WebResponse::Result::Success || !answer.is_object())
        throw CloudError(Failure, "the provider has refused, with status " + std::to_string(response.status));
    return answer;
}

OpenIdAddresses OpenIdAddresses::discover(const SignInProvider& provider, const std::stop_token& givenUp) {
    const std::string base = provider.issuer + (provider.issuer.ends_with('/') ? "" : "/");
    const Json told = askProvider({base + ".well-known/openid-configuration"}, givenUp);
    OpenIdAddresses addresses{textIn(told, "authorization_endpoint"), textIn(told, "token_endpoint"),
                              textIn(told, "jwks_uri")};
    // The issuer is compared exactly as it was set, so a final slash on one side alone is refused,
    // though `base` takes either form.
    if (textIn(told, "issuer") != provider.issuer)
        throw CloudError(Failure, "the provider is not the one that the settings name");
    if (!isSafeAddress(addresses.authorization) || !isSafeAddress(addresses.token))
        throw CloudError(Failure, "the provider doesn't sign people in by the code flow");
    return addresses;
}

std::string toBase64Url(const std::string& bytes) {
    constexpr int form = sodium_base64_VARIANT_URLSAFE_NO_PADDING;
    // The length counts a closing zero: 32 bytes need 44 characters here, of which 43 are text.
    // The result is built from the returned C string, which drops that zero.
    std::string text(sodium_base64_encoded_len(bytes.size(), form), '\0');
    return sodium_bin2base64(text.data(), text.size(), reinterpret_cast<const unsigned char*>(bytes.data()),
                             bytes.size(), form);
}

std::string fromBase64Url(const std::string& text) {
    // Decoded bytes are fewer than the characters they come from, so the text's size is room
    // enough.
    std::string bytes(text.size(), '\0');
    std::size_t count = 0;
    const int status =
        sodium_base642bin(reinterpret_cast<unsigned char*>(bytes.data()), bytes.size(), text.data(),
                          text.size(), nullptr, &count, nullptr, sodium_base64_VARIANT_URLSAFE_NO_PADDING);
    // Bytes decoded before a bad character are dropped too.
    return bytes.substr(0, status == 0 ? count : 0);
}

}  // namespace engine
