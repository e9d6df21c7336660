#pragma once

#include <cstdint>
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
    static constexpr const char* customToken = "custom";
    static constexpr const char* anonymous = "anonymous";

    std::string providerId;  // one of the above, or who issued the token: "google.com", "facebook.com"
    std::string secret;      // the password or the token
    std::string email;       // with a password
};

struct CloudSession {
    CloudUser user;
    std::string token;  // shown with every request until the user signs out

    FIELDS(user, token)
};

/// Who asks, and when.
struct CloudCaller {
    std::string session;  // its token; empty: nobody is signed in
    DateTime date;
};

/// What stands behind `Cloud`. It is called off the main thread, one request at a time, may take as
/// long as it needs, and throws a `CloudError` for what it can't or won't do.
class CloudBackend {
public:
    virtual ~CloudBackend() = default;

    /// Throws where the service can't be used.
    virtual void check() = 0;

    virtual CloudSession signIn(const CloudCaller& caller, const CloudCredential& credential) = 0;
    virtual CloudSession createUser(const CloudCaller& caller, const std::string& email,
                                    const std::string& password) = 0;
    virtual void signOut(const CloudCaller& caller) = 0;
    virtual void deleteUser(const CloudCaller& caller) = 0;
    virtual void sendPasswordReset(const CloudCaller& caller, const std::string& email) = 0;

    /// Null where there is no such node.
    virtual Json read(const CloudCaller& caller, const CloudPath& path) = 0;
    /// All of them or none.
    virtual void write(const CloudCaller& caller, const CloudChanges& changes) = 0;
    /// Another number after every change of the database, whoever made it.
    virtual std::int64_t version() = 0;

    virtual Json call(const CloudCaller& caller, const std::string& function, const Json& data) = 0;
};

}  // namespace engine
