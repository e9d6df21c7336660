/*
 * Gets an identity token from a provider by sending the person through the system's browser.
 * `askForToken` stops the sign-in under way and starts the flow kept under the id; for providers
 * with settings that is `askInBrowser`. This makes a `BrowserSignIn` on a network thread, opens
 * its page, and then waits on a network thread for the code and trades it for the token. One
 * `BrowserSignIn` has to serve both steps, since its port, state, verifier and nonce must be the
 * same in each.
 */
#include "engine/cloud/providers/SignInProviders.h"

#include <sodium.h>

#include <chrono>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/providers/OpenId.h"
#include "engine/cloud/web/LoopbackPort.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/JsonText.h"
#include "engine/core/Secure.h"
#include "engine/device/Device.h"

namespace engine {

using enum CloudError::Code;

namespace {

/// One sign-in as installed apps make it: the browser brings a code to a port of this machine, and only
/// who knows the verifier (PKCE) gets a token for that.
class BrowserSignIn {
public:
    // Discovery waits for the network, so this is not for the main thread. It reads `provider_`,
    // which therefore has to be declared before `addresses_`.
    BrowserSignIn(SignInProvider provider, const std::stop_token& stop)
        : provider_(std::move(provider)), addresses_(OpenIdAddresses::discover(provider_, stop)) {}

    // The provider's address may bring a query of its own, which is then carried on with "&". The
    // state returns with the browser's visit and the nonce inside the token; `awaitCode` and
    // `awaitToken` compare them.
    std::string pageToOpen() const {
        return addresses_.authorization +
               (addresses_.authorization.find('?') == std::string::npos ? "?" : "&") +
               formText({{"response_type", "code"},
                         {"client_id", provider_.clientId},
                         {"redirect_uri", redirect()},
                         {"scope", "openid email"},
                         // On a shared tablet the browser may know the child before.
                         {"prompt", provider_.id == SignInProvider::google ? "select_account" : "login"},
                         {"state", state_},
                         {"nonce", nonce_},
                         {"code_challenge", challenge()},
                         {"code_challenge_method", "S256"}});
    }

    // Waits for the browser's code while the form is being built, then trades it for the token.
    // The redirect has to be the same text as in `pageToOpen`, or the provider refuses the code.
    std::string awaitToken(const std::stop_token& stop) const {
        WebFields form{{"grant_type", "authorization_code"},
                       {"code", awaitCode(stop)},
                       {"redirect_uri", redirect()},
                       {"client_id", provider_.clientId},
                       {"code_verifier", verifier_}};
        if (!provider_.clientSecret.empty()) form.emplace_back("client_secret", provider_.clientSecret);
        const Json answer = askProvider({.url = addresses_.token,
                                         .method = "POST",
                                         .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                                         .body = formText(form)},
                                        stop);
        const std::string token = textIn(answer, "id_token");
        if (token.empty()) throw CloudError(Failure, "the provider has given no token");
        // The claims lie between the first and the last dot: in "aa.bbb.c" these are at 2 and 6,
        // which gives the 3 characters from 3, "bbb". A text without dots is taken whole.
        const std::string claims = token.substr(token.find('.') + 1, token.rfind('.') - token.find('.') - 1);
        // Claims that can't be decoded or parsed have no nonce and end here as well.
        if (textIn(parseCloudJson(fromBase64Url(claims)).value_or(nullptr), "nonce") != nonce_)
            throw CloudError(Failure, "the provider's token is for another sign-in");
        return token;
    }

private:
    std::string redirect() const { return port_.address() + "/signed-in"; }

    // The SHA-256 of the verifier's text, 32 bytes, becomes 43 characters. The verifier itself is
    // first sent in `awaitToken`, where the provider can hash it and compare.
    std::string challenge() const {
        std::string hash(crypto_hash_sha256_BYTES, '\0');
        crypto_hash_sha256(reinterpret_cast<unsigned char*>(hash.data()),
                           reinterpret_cast<const unsigned char*>(verifier_.data()), verifier_.size());
        return toBase64Url(hash);
    }

    std::string awaitCode(const std::stop_token& stop) const {
        const auto latest = std::chrono::steady_clock::now() + std::chrono::minutes(5);
        std::optional<std::string> code;
        // `receive` comes back after about a tenth of a second without a visitor, so a stop or the
        // time limit is noticed soon.
        while (!code && !stop.stop_requested() && std::chrono::steady_clock::now() < latest)
            port_.receive([&](const LoopbackPort::Visit& visit) -> std::string {
                auto told = parseForm(visit.query);
                // A visit with another state, such as the browser asking for an icon, gets no
                // page, and the waiting goes on.
                if (told["state"] != state_) return {};
                // When the person refuses, the provider sends the state without a code. The empty
                // code still ends the loop, and is reported below as cancelled, like a stop or the
                // time running out.
                code = told["code"];
                return webPage(code->empty() ? "Not signed in" : "Thank you!",
                               "<p>You can close this page and go back to the app.</p>");
            });
        if (code.value_or("").empty()) throw CloudError(Cancelled, "the sign-in was cancelled");
        return *code;
    }

    // Members are made in this order, so the port is opened after discovery has succeeded, and is
    // already listening when the page's address is first asked for.
    const SignInProvider provider_;
    const OpenIdAddresses addresses_;
    const LoopbackPort port_;
    const std::string state_ = createToken(), verifier_ = createToken(), nonce_ = createToken();
};

}  // namespace

// A provider without its settings is passed over silently, and `isOffered` stays false for it. The
// flow keeps its own copy of the provider but points to this object, which has to outlive it.
void SignInProviders::offer(const SignInProvider& provider) {
    if (provider.isSet()) offer(provider.id, [this, provider] { return askInBrowser(provider); });
}

// The earlier sign-in is cancelled even if the new id turns out not to be offered.
Task<std::string> SignInProviders::askForToken(std::string id) {
    cancel();
    if (!isOffered(id)) throw CloudError(InvalidRequest, "this way of signing in isn't offered");
    co_return co_await flows_.at(id)();
}

Task<std::string> SignInProviders::askInBrowser(SignInProvider provider) {
    auto begin = [provider](std::stop_token stop) { return std::make_shared<BrowserSignIn>(provider, stop); };
    const auto beginning = threads_.run(begin, &stopper_);
    // Taken before the wait, so that a `cancel` during discovery is seen below.
    const std::stop_token cancelled = stopper_.get_token();
    const auto signIn = co_await beginning;
    // Without this a cancelled sign-in would still open the browser.
    if (cancelled.stop_requested()) throw CloudError(Cancelled, "the sign-in was cancelled");
    if (!device().openUrl(signIn->pageToOpen())) throw CloudError(Failure, "there is no browser");
    // The copied pointer keeps the port open until the waiting has ended.
    auto finish = [signIn](std::stop_token stop) { return signIn->awaitToken(stop); };
    co_return co_await threads_.run(finish, &stopper_);
}

}  // namespace engine
