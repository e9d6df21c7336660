/*
 * Decides whether an ID token vouches for a person. It is taken apart and its claims are compared
 * with the provider's settings before its signature is checked, so a token that is expired or
 * meant for another app never causes a request for keys. Each provider's keys are kept between
 * calls and shared by all copies of the function that `tokenCheck` gives.
 */
#include "service/TokenCheck.h"

extern "C" {
#include <jose/jws.h>
}

#include <mutex>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/providers/OpenId.h"
#include "engine/core/JsonText.h"
#include "engine/core/Pattern.h"
#include "engine/core/SharedLibrary.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

struct Jose : SharedLibrary {
    Jose() : SharedLibrary("libjose.so.0") {}

    LIBRARY_FUNCTION(json_loads);
    LIBRARY_FUNCTION(json_delete);
    LIBRARY_FUNCTION(jose_jws_ver);

    /// Whether one of the keys has made the signature.
    bool verifies(const Json& signedText, const Json& keys) const {
        // The library wants jansson's own values, so ours go there as text. `json_decref` is
        // inline in jansson's header and can't be looked up, hence `json_delete`; nobody else
        // holds these values.
        auto convert = [&](const Json& value) {
            return std::unique_ptr<json_t, void (*)(json_t*)>(json_loads(jsonText(value).c_str(), 0, nullptr),
                                                              json_delete);
        };
        const auto ofText = convert(signedText), ofKeys = convert(keys);
        return ofText && ofKeys && jose_jws_ver(nullptr, ofText.get(), nullptr, ofKeys.get(), /*all=*/false);
    }
};

/// "header.claims.signature"
struct IdToken {
    explicit IdToken(const std::string& text) {
        const std::size_t first = text.find('.'), last = text.rfind('.');
        // True for one dot, and for none, where both are `npos`. The members then stay null, and
        // `isFor` refuses the token.
        if (first == last) return;
        const std::string head = text.substr(0, first), body = text.substr(first + 1, last - first - 1);
        // The signature covers the encoded parts, so they are passed on undecoded.
        signedText = {{"protected", head}, {"payload", body}, {"signature", text.substr(last + 1)}};
        header = parseCloudJson(fromBase64Url(head)).value_or(nullptr);
        claims = parseCloudJson(fromBase64Url(body)).value_or(nullptr);
    }

    bool isFor(const SignInProvider& provider, DateTime now) const {
        // Never "none", and no shared secret: the keys are public.
        static const Pattern publicKeyAlgorithm("\\A(RS|PS|ES)(256|384|512)\\z");
        if (!claims.is_object() || !publicKeyAlgorithm.isFoundIn(textIn(header, "alg"))) return false;
        const Json audience = claims.value("aud", Json()), expires = claims.value("exp", Json());
        const double seconds = std::chrono::duration<double>(now.moment().time_since_epoch()).count();
        // A list of audiences passes only if this app is its sole entry. With "exp" 1000 the token
        // is good at 999.5 seconds and no longer at 1000.
        return textIn(claims, "iss") == provider.issuer &&
               (audience == provider.clientId || audience == Json::array({provider.clientId})) &&
               expires.is_number() && expires > seconds && !textIn(claims, "sub").empty();
    }

    VouchedPerson person() const {
        // With an address that the provider doubts, anybody could take its owner's place.
        const bool isDoubted = claims.value("email_verified", Json(false)) != true;
        return {textIn(claims, "sub"), isDoubted ? "" : textIn(claims, "email")};
    }

    Json signedText, header, claims;
};

// `asking_` is held throughout a fetch, so one caller at a time asks the provider. `mutex_` guards
// just the copying of `keys_`, so callers whose token fits the known keys needn't wait for a
// fetch.
class ProviderKeys {
public:
    ProviderKeys(SignInProvider settings, std::stop_token givenUp)
        : provider(std::move(settings)), givenUp_(std::move(givenUp)) {}

    const SignInProvider provider;

    /// Providers change their keys, so a token that fits none is a reason to look again, though not often.
    /// Good tokens don't wait for that, and others not long for a provider that is silent.
    bool haveSigned(const IdToken& token, DateTime now) {
        constexpr double soonest = 60, latest = 3600;  // seconds
        constexpr std::chrono::seconds longestInLine(2);
        static const Jose jose;
        Keys keys = known();
        if (now.secondsSince(keys.fetched) < latest && jose.verifies(token.signedText, keys.list))
            return true;
        const std::unique_lock lock(asking_, longestInLine);
        if (!lock) throw CloudError(CloudError::Code::Offline, "the provider doesn't answer");
        // Whoever was ahead in line may have fetched them meanwhile.
        keys = known();
        if (now.secondsSince(keys.fetched) >= soonest) {
            // Notes the attempt before it is made. If the fetch throws, the old list stays, and
            // the next attempt comes 60 seconds later at the earliest. After a fetch at 0, a token
            // at 30 that fits no key is refused without asking; at 70 it leads to a new fetch.
            keep({keys.list, now});
            keep(keys = {askProvider({OpenIdAddresses::discover(provider, givenUp_).keys}, givenUp_), now});
        }
        return jose.verifies(token.signedText, keys.list);
    }

private:
    struct Keys {
        Json list;
        DateTime fetched;
    };

    Keys known() {
        const std::lock_guard lock(mutex_);
        return keys_;
    }
    void keep(const Keys& keys) {
        const std::lock_guard lock(mutex_);
        keys_ = keys;
    }

    const std::stop_token givenUp_;
    std::timed_mutex asking_;
    std::mutex mutex_;
    Keys keys_;
};

}  // namespace

LocalOutside::Vouch tokenCheck(const std::vector<SignInProvider>& providers, const std::stop_token& givenUp) {
    std::map<std::string, std::shared_ptr<ProviderKeys>> known;
    // A provider that isn't set up is left out, so its id is answered like an unknown one.
    for (const SignInProvider& provider : providers)
        if (provider.isSet()) known[provider.id] = std::make_shared<ProviderKeys>(provider, givenUp);
    return [known](const std::string& id, const std::string& text,
                   DateTime now) -> std::optional<VouchedPerson> {
        const auto keys = known.find(id);
        const IdToken token(text);
        if (keys == known.end() || !token.isFor(keys->second->provider, now) ||
            !keys->second->haveSigned(token, now))
            return std::nullopt;
        return token.person();
    };
}

}  // namespace Kelvaro::Backend
