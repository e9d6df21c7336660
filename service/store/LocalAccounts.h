#pragma once

#include <optional>
#include <string>

#include "engine/cloud/CloudBackend.h"
#include "service/store/Sqlite.h"

namespace Kelvaro::Backend {

/// Somebody as a provider knows them.
struct VouchedPerson {
    std::string id;
    std::string email;
};

/// The accounts, and the tokens that stand for them. Of passwords and tokens it keeps only hashes.
/// What can't be done throws a `CloudError` that says why.
class LocalAccounts {
public:
    struct Login {
        std::string id;
        std::string passwordHash;  // empty: it signs in in another way
        bool isProven = false;     // a mail or a provider has shown whose address it is
    };

    static constexpr const char* sessionToken = "session";

    explicit LocalAccounts(Sqlite& file);

    /// Shared by the accounts that are made now, for what `LocalTree` keeps of them. Empty: each has its own.
    std::string purse;
    std::string purseOf(const std::string& id);

    static void checkEmail(const std::string& email);
    static void checkNewPassword(const std::string& password);
    void checkIsFree(const std::string& email);

    // These give the id of the account.

    std::string createWithPassword(const std::string& email, const std::string& passwordHash,
                                   engine::DateTime now);
    /// One that can be entered with a token only.
    std::string create(const std::string& email, engine::DateTime now);
    std::string findOrCreate(const std::string& providerId, const VouchedPerson& person,
                             engine::DateTime now);

    std::optional<Login> findLogin(const std::string& email);
    /// Empty where it has none.
    std::string emailOf(const std::string& id);
    /// Whoever was let in before is so no longer.
    void setPassword(const std::string& id, const std::string& passwordHash);
    /// The address belongs to whoever has the account now. False where that was known.
    bool proveAddress(const std::string& id);
    /// Notes the time, and tells who it is.
    engine::CloudUser enter(const std::string& id, engine::DateTime now);
    /// With all its tokens.
    void remove(const std::string& id);

    // `kind` is `sessionToken`, `CloudCredential::customToken` or the like; a token serves as one kind only.
    // Of each kind the newest thousand of an account are good, and of a student's the newest two hundred: a
    // class may share one login.

    std::string issueToken(const std::string& kind, const std::string& id,
                           std::optional<engine::DateTime> expires);
    void keepToken(const std::string& kind, const std::string& token, const std::string& id,
                   std::optional<engine::DateTime> expires);
    /// A session lasts until it hasn't been used for about a year. Its token names this service; that of
    /// another one isn't an ended session, but throws.
    std::string beginSession(const std::string& id, engine::DateTime now);
    std::optional<std::string> findSession(const std::string& token, engine::DateTime now);
    /// The account that it stands for.
    std::optional<std::string> findToken(const std::string& kind, const std::string& token,
                                         engine::DateTime now);
    /// The same, for the last time.
    std::optional<std::string> takeToken(const std::string& kind, const std::string& token,
                                         engine::DateTime now);
    /// The same for a login link, which is good for the first device that uses it. As that may get no answer,
    /// it can try again for ten minutes. `copy` tells it from all others.
    std::optional<std::string> useLink(const std::string& token, const std::string& copy,
                                       engine::DateTime now);
    /// Whom that would sign in.
    std::optional<std::string> findLink(const std::string& token, const std::string& copy,
                                        engine::DateTime now);
    /// Signs the account out everywhere, and spoils its login links.
    void revokeTokens(const std::string& id);

    /// What counts as changed when this session ends. No node of the database can have that path.
    static engine::CloudPath sessionNode(const std::string& token);
    /// Those of the tokens that were taken or revoked since the last call.
    std::vector<engine::CloudPath> takeEndedSessions() { return std::exchange(ended_, {}); }
    /// The addresses of the accounts that have been removed since this was last emptied.
    std::vector<std::string> removed;
    /// Whether `issueToken` was called since this was last set back. On a full disk one can still sign in
    /// with a password, to delete the account.
    bool hasIssued = false;

private:
    void makeTables();
    void demandRoomForNewcomer();
    void link(const std::string& id, const std::string& providerId, const VouchedPerson& person);

    Sqlite& file_;
    std::string serviceId_;
    std::vector<engine::CloudPath> ended_;
};

}  // namespace Kelvaro::Backend
