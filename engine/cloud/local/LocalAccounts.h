#pragma once

#include <optional>
#include <string>

#include "engine/cloud/CloudBackend.h"
#include "engine/cloud/local/Sqlite.h"

namespace engine {

/// The accounts, and the tokens that stand for them. Of passwords and tokens it keeps only hashes.
class LocalAccounts {
public:
    /// Whom a token stands for: an account by its id, or a person as a provider knows them.
    struct Holder {
        std::string id;
        std::string email;
    };

    static constexpr const char* sessionToken = "session";

    explicit LocalAccounts(Sqlite& file);

    // These give the id of the account, or throw a `CloudError` that says why there is none.

    std::string createWithPassword(const std::string& email, const std::string& password, DateTime now);
    /// One that can be entered with a token only.
    std::string create(const std::string& email, DateTime now, bool isAnonymous = false);
    /// An account that isn't there yet is made for anonymous people and for those a provider vouches for.
    std::string authenticate(const CloudCredential& credential, DateTime now);

    /// Notes the time, and tells who it is.
    CloudUser enter(const std::string& id, DateTime now);
    /// With all its tokens.
    void remove(const std::string& id);
    /// No mail leaves this device; the wish is only noted.
    void notePasswordReset(const std::string& email, DateTime now);

    /// `kind` is `sessionToken`, `CloudCredential::customToken` or the id of a provider.
    std::string issueToken(const std::string& kind, const Holder& holder, std::optional<DateTime> expires);
    std::optional<Holder> findToken(const std::string& kind, const std::string& token, DateTime now);
    void revokeToken(const std::string& token);

private:
    std::string checkPassword(const std::string& email, const std::string& password);
    std::string findOrCreate(const std::string& providerId, const Holder& person, DateTime now);
    void link(const std::string& id, const std::string& providerId, const Holder& person);
    bool isTaken(const std::string& email);

    Sqlite& file_;
};

}  // namespace engine
