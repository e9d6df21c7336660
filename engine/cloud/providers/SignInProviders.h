#pragma once

#include <functional>
#include <map>
#include <stop_token>
#include <string>

#include "engine/cloud/CloudSettings.h"
#include "engine/cloud/NetworkThreads.h"

namespace engine {

/// The door to those who vouch for a person, such as Google. It gives a token, with which `CloudAuth`
/// signs in: `auth.signIn({id, co_await providers.askForToken(id)})`.
class SignInProviders {
public:
    using Flow = std::function<Task<std::string>()>;

    explicit SignInProviders(NetworkThreads& threads) : threads_(threads) {}

    /// Through the system's browser, and only if the provider has its settings.
    void offer(const SignInProvider& provider);
    /// In some other way.
    void offer(const std::string& id, Flow flow) { flows_[id] = std::move(flow); }
    bool isOffered(const std::string& id) const { return flows_.contains(id); }

    /// Ends when the person has answered, at the latest after five minutes. Fails with a `CloudError`:
    /// `Cancelled` where they refuse, and after `cancel` or another `askForToken`.
    Task<std::string> askForToken(std::string id);
    void cancel() { stopper_.request_stop(); }

private:
    Task<std::string> askInBrowser(SignInProvider provider);

    NetworkThreads& threads_;
    std::map<std::string, Flow> flows_;
    std::stop_source stopper_;
};

}  // namespace engine
