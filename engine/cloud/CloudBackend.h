#pragma once

#include <cstdint>
#include <map>
#include <stop_token>
#include <string>
#include <utility>
#include <vector>

#include "engine/cloud/CloudError.h"
#include "engine/cloud/CloudUser.h"

namespace engine {

/// The keys that lead to a node of the database, from the root down.
using CloudPath = std::vector<std::string>;
/// New values for some nodes; null removes one.
using CloudChanges = std::vector<std::pair<CloudPath, Json>>;

/// What somebody shows to be let in.
struct CloudCredential {
    static constexpr const char* password = "password";
    static constexpr const char* customToken = "custom";    // of a login link
    static constexpr const char* printedToken = "printed";  // of one on paper, for as many as scan it

    std::string providerId;  // one of the above, or the `SignInProvider` that issued the token
    std::string secret;      // the password or the token
    std::string email;       // with a password
};

struct CloudSession {
    CloudUser user;
    std::string token;  // shown with every request until the user signs out

    FIELDS(user, token)
};

/// Who asks, and when. A server takes nobody's word for `date` and `origin`.
struct CloudCaller {
    std::string session;  // its token; empty: nobody is signed in
    DateTime date;
    std::string copy;         // a secret that tells this device's app from all others
    std::string origin;       // the network address
    std::stop_token givenUp;  // nobody waits for the answer any more
};

/// Which nodes a device listens to, and what it knows of them.
struct CloudQuestion {
    struct Node {
        CloudPath path;
        std::string fingerprint;  // empty: nothing yet
    };
    std::vector<Node> nodes;
    std::int64_t version = -1;  // at which all of them were as it knows them
    bool mayWait = false;       // a server may keep the answer until there is something to tell
};

struct CloudNews {
    struct Node {
        Json value;
        std::string error;  // why it can't be read
        std::string fingerprint;
    };
    std::map<std::size_t, Node> nodes;  // those that differ, by their place in the question
    std::int64_t version = 0;           // another number after every change of the database
    DateTime date;                      // by the service's clock
};

/// What stands behind `Cloud`. It is called off the main thread, from several threads at once, and throws
/// a `CloudError` for what it can't or won't do: `Offline` where no answer came.
class CloudBackend {
public:
    virtual ~CloudBackend() = default;

    /// The address of the server; empty for a service on this device.
    virtual std::string address() const { return {}; }
    /// Throws where a service on this device can't be used.
    virtual void check() {}

    virtual CloudSession signIn(const CloudCaller& caller, const CloudCredential& credential) = 0;
    virtual CloudSession createUser(const CloudCaller& caller, const std::string& email,
                                    const std::string& password) = 0;
    virtual void signOut(const CloudCaller& caller) = 0;
    virtual void deleteUser(const CloudCaller& caller) = 0;
    /// False where letters are kept as files, for want of a mail server.
    virtual bool sendPasswordReset(const CloudCaller& caller, const std::string& email) = 0;

    /// Null where there is no such node.
    virtual Json read(const CloudCaller& caller, const CloudPath& path) = 0;
    /// All of them or none.
    virtual void write(const CloudCaller& caller, const CloudChanges& changes) = 0;
    /// Writes only if the node still holds the value with that fingerprint, and says whether it did.
    virtual bool replace(const CloudCaller& caller, const CloudPath& path, const std::string& fingerprint,
                         const Json& value) = 0;
    virtual CloudNews news(const CloudCaller& caller, const CloudQuestion& question) = 0;

    virtual Json call(const CloudCaller& caller, const std::string& function, const Json& data) = 0;
};

}  // namespace engine
