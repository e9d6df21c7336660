#pragma once

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "service/Guesses.h"
#include "service/store/LocalAccounts.h"
#include "service/store/LocalTree.h"

namespace Kelvaro::Backend {

class LocalCloud;

/// One request, as the rules and functions of an app see it. It happens wholly or not at all.
class LocalRequest {
public:
    LocalRequest(LocalCloud& service, const engine::CloudCaller& caller);

    LocalAccounts& accounts;
    LocalTree& tree;
    std::string userId;  // empty: nobody is signed in
    const engine::DateTime date;
    const std::string& copy;  // as `CloudCaller` has it

    // These three take long, and other requests are served meanwhile. Then this one is taken anew from its
    // start, with the answer at hand, so that it goes by nothing that has changed since.

    std::string hash(const std::string& secret);
    /// After a few wrong guesses at the same `subject`, or many from the same place, it throws for a while.
    bool isRightGuess(const std::string& subject, const std::string& hash, const std::string& guess,
                      Guesses::Secret secret = Guesses::Secret::Chosen);
    /// Whom the provider's token stands for; none where it isn't good.
    std::optional<VouchedPerson> askProvider(const std::string& providerId, const std::string& token);

    /// For what is made up, such as a new password: the same one each time that the request is taken anew.
    std::string remember(const std::string& name, const std::function<std::string()>& makeUp);

    /// The caller has shown that this account is theirs, short of signing in.
    void noteProof(const std::string& provenUserId);
    /// Gives that account once, to the same copy of the app, within a minute; else nothing.
    std::string takeProof();

private:
    friend class LocalCloud;

    /// Thrown where an answer is missing; whoever catches it gets that, and takes the request anew.
    struct SlowWork {
        std::function<void()> run;
    };

    template <class Answer>
    Answer answerTo(const std::string& question, const std::function<Answer()>& findOut);
    /// Once, however often the request is taken anew.
    void countAttempt(const std::string& subject);
    Guesses::Attempt attemptAt(const std::string& subject);
    /// From now on strangers' guesses at this subject don't hold up the caller's device.
    void trustDevice(const std::string& subject);
    /// Takes that back from all devices, which may be strangers' who had the account before its owner.
    void distrustDevices(const std::string& subject);

    LocalCloud& service_;
    const engine::CloudCaller& caller_;
    std::map<std::string, std::any> answers_;
    std::set<std::string> counted_;
};

/// What an app adds to the service: who may get at which nodes, and the functions.
struct LocalProject {
    enum class Access { Read, Write };
    using Function = std::function<engine::Json(LocalRequest& request, const engine::Json& data)>;

    std::function<bool(LocalRequest& request, Access access, const engine::CloudPath& path)> allows;
    std::map<std::string, Function> functions;
    /// Takes away all that the app keeps of the caller, whose account is about to go. It may refuse.
    std::function<void(LocalRequest& request)> forgetUser;
    /// For the first time somebody has shown that the account's address is theirs. Whoever had the account
    /// until now must have no way left into it. Tells whether there was any but the account's own.
    std::function<bool(LocalRequest& request, const std::string& userId)> endOldLogins;
    /// Tells the same, and ends nothing.
    std::function<bool(LocalRequest& request, const std::string& userId)> hasOldLogins;
    std::string name;  // as mails call the app
    /// Whether the node may hold that, whoever writes it.
    std::function<bool(const engine::CloudPath& path, const engine::Json& value)> fits;
};

struct Mail {
    std::string to, subject, text;
};

/// What the service needs of the world around it. What is missing here isn't done.
struct LocalOutside {
    using Vouch = std::function<std::optional<VouchedPerson>(const std::string& providerId,
                                                             const std::string& token, engine::DateTime now)>;
    Vouch vouch;
    std::function<void(const Mail&)> sendMail;
    /// Those to this address that are kept. Its account is gone.
    std::function<void(const std::string& to)> removeMails;
    /// Throws where mails can't be sent just now. None: they are kept, and a person has to look for them.
    std::function<void()> checkMailServer;
    /// Where a browser finds the service's pages.
    std::function<std::string()> pagesAddress;
    /// Hears after each request which nodes have changed; a session that has ended is its `sessionNode`.
    std::function<void(const std::vector<engine::CloudPath>&)> onChange;
};

}  // namespace Kelvaro::Backend
