#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/cloud/local/LocalAccounts.h"
#include "engine/cloud/local/LocalTree.h"

namespace engine {

class LocalCloud;

/// One request, as the rules and functions of an app see it. It happens wholly or not at all.
class LocalRequest {
public:
    LocalRequest(LocalCloud& service, const CloudCaller& caller);

    LocalAccounts& accounts;
    LocalTree& tree;
    std::string userId;  // empty: nobody is signed in
    const DateTime date;

    // These three take long, and other requests are served meanwhile. So they come before the request
    // changes anything, and what was read before them may have changed.

    std::string hash(const std::string& secret);
    /// After a few wrong guesses at the same `subject`, or many from the same place, it throws for a while.
    bool isRightGuess(const std::string& subject, const std::string& hash, const std::string& guess);
    /// Whom the provider's token stands for; none where it isn't good.
    std::optional<VouchedPerson> askProvider(const std::string& providerId, const std::string& token);

    /// The caller has shown that this account is theirs, short of signing in.
    void noteProof(const std::string& provenUserId);
    /// Gives that account once, to the same copy of the app, within a minute; else nothing.
    std::string takeProof();

private:
    friend class LocalCloud;

    void letOthersIn(const std::function<void()>& slowWork);
    void countAttempt(const std::string& subject);

    LocalCloud& service_;
    const CloudCaller& caller_;
};

/// What an app adds to the service: who may get at which nodes, and the functions.
struct LocalProject {
    enum class Access { Read, Write };
    using Function = std::function<Json(LocalRequest& request, const Json& data)>;

    std::function<bool(LocalRequest& request, Access access, const CloudPath& path)> allows;
    std::map<std::string, Function> functions;
    /// Takes away all that the app keeps of the caller, whose account is about to go. It may refuse.
    std::function<void(LocalRequest& request)> forgetUser;
    std::string name;  // as mails call the app
};

struct Mail {
    std::string to, subject, text;
};

/// What the service needs of the world around it. What is missing here isn't done.
struct LocalOutside {
    using Vouch = std::function<std::optional<VouchedPerson>(const std::string& providerId,
                                                             const std::string& token, DateTime now)>;
    Vouch vouch;
    std::function<void(const Mail&)> sendMail;
    /// Where a browser finds the service's pages.
    std::function<std::string()> pagesAddress;
    /// Hears after each request which nodes have changed; a session that has ended is its `sessionNode`.
    std::function<void(const std::vector<CloudPath>&)> onChange;
};

}  // namespace engine
