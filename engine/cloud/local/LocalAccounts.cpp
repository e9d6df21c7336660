/*
 * Keeps accounts, the identities that lead to them and the hashes of tokens in three SQLite
 * tables. authenticate() turns a credential into an account id, enter() notes the sign-in and
 * gives the user, and issueToken() makes the token that later requests show. No method here opens
 * a transaction, so steps that belong together, such as the account, its password and its identity
 * in createWithPassword(), hold together only inside one of the caller's.
 */
#include "engine/cloud/local/LocalAccounts.h"

#include "engine/core/Pattern.h"
#include "engine/core/Secure.h"

namespace engine {

using enum CloudError::Code;

namespace {

void checkEmail(const std::string& email) {
    static const Pattern address("\\A[^@\\s]+@[^@\\s.]+(\\.[^@\\s.]+)+\\z");
    if (email.empty()) throw CloudError(MissingEmail, "an e-mail address is needed");
    if (!address.isFoundIn(email)) throw CloudError(InvalidEmail, "that is no e-mail address");
}

void checkBothGiven(const std::string& email, const std::string& password) {
    checkEmail(email);
    if (password.empty()) throw CloudError(MissingPassword, "a password is needed");
}

CloudError noSuchUser() { return {UserNotFound, "there is no such account"}; }

}  // namespace

LocalAccounts::LocalAccounts(Sqlite& file) : file_(file) {
    file_.run(R"(CREATE TABLE IF NOT EXISTS accounts (
        id TEXT PRIMARY KEY, email TEXT UNIQUE COLLATE NOCASE, passwordHash TEXT, isAnonymous INTEGER,
        created TEXT, lastSignIn TEXT, resetAsked TEXT))");
    // remove() counts on the cascade to clear these rows. SQLite follows it only while foreign
    // keys are enforced on the connection.
    file_.run(R"(CREATE TABLE IF NOT EXISTS identities (
        providerId TEXT, person TEXT, email TEXT, account TEXT REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (providerId, person)))");
    // The holder can be a person at a provider and not an account, so it is no foreign key, and no
    // cascade reaches this table.
    file_.run(R"(CREATE TABLE IF NOT EXISTS tokens (
        hash TEXT PRIMARY KEY, kind TEXT, holder TEXT, email TEXT, expires TEXT))");
}

bool LocalAccounts::isTaken(const std::string& email) {
    return !file_.run("SELECT 1 FROM accounts WHERE email = ?", {email}).empty();
}

std::string LocalAccounts::create(const std::string& email, DateTime now, bool isAnonymous) {
    const std::string id = createUuid();
    // nullif stores an empty address as NULL. UNIQUE allows many NULLs but just one empty text, so
    // without it the second anonymous account would fail.
    file_.run("INSERT INTO accounts (id, email, isAnonymous, created) VALUES (?, nullif(?, ''), ?, ?)",
              {id, email, isAnonymous ? "1" : "0", now.text()});
    return id;
}

std::string LocalAccounts::createWithPassword(const std::string& email, const std::string& password,
                                              DateTime now) {
    constexpr std::size_t shortest = 6;
    checkBothGiven(email, password);
    if (password.size() < shortest) throw CloudError(WeakPassword, "the password is too short");
    // Asked before the insert, so that the caller hears this error and not that of the UNIQUE
    // column.
    if (isTaken(email)) throw CloudError(EmailAlreadyInUse, "an account has this e-mail address already");
    const std::string id = create(email, now);
    file_.run("UPDATE accounts SET passwordHash = ? WHERE id = ?", {hashPassword(password), id});
    // A password has no outside person behind it. The account's own id takes that place and keeps
    // the primary key of identities unique.
    link(id, CloudCredential::password, {id, email});
    return id;
}

void LocalAccounts::link(const std::string& id, const std::string& providerId, const Holder& person) {
    file_.run("INSERT INTO identities VALUES (?, ?, ?, ?)", {providerId, person.id, person.email, id});
}

std::string LocalAccounts::authenticate(const CloudCredential& credential, DateTime now) {
    const std::string& provider = credential.providerId;
    if (provider == CloudCredential::anonymous) return create("", now, /*isAnonymous=*/true);
    if (provider == CloudCredential::password) return checkPassword(credential.email, credential.secret);
    // The provider's id serves as the kind of token, so a token issued for one provider isn't
    // found under another.
    const auto holder = findToken(provider, credential.secret, now);
    // Session tokens lie in the same table and would be found, so they are turned away by kind:
    // they carry on a session but can't begin one.
    if (!holder || provider == sessionToken) throw CloudError(InvalidToken, "the token is not valid");
    // A custom token holds the id of an account. A provider's token holds the provider's id for a
    // person, which identities has to translate.
    return provider == CloudCredential::customToken ? holder->id : findOrCreate(provider, *holder, now);
}

std::string LocalAccounts::checkPassword(const std::string& email, const std::string& password) {
    checkBothGiven(email, password);
    const auto rows = file_.run("SELECT id, passwordHash FROM accounts WHERE email = ?", {email});
    if (rows.empty()) throw noSuchUser();
    if (!matchesPassword(rows[0][1], password)) throw CloudError(WrongPassword, "the password is wrong");
    return rows[0][0];
}

std::string LocalAccounts::findOrCreate(const std::string& providerId, const Holder& person, DateTime now) {
    const auto rows = file_.run("SELECT account FROM identities WHERE providerId = ? AND person = ?",
                                {providerId, person.id});
    // The identity decides before the address does, so people get back to their account even if
    // their address at the provider has changed.
    if (!rows.empty()) return rows[0][0];
    // An equal address alone doesn't let a new person into an existing account. An empty one is
    // never taken, as it is stored as NULL, so people without an address still get an account.
    if (isTaken(person.email))
        throw CloudError(AccountExistsWithDifferentCredentials, "this address signs in in another way");
    const std::string id = create(person.email, now);
    link(id, providerId, person);
    return id;
}

CloudUser LocalAccounts::enter(const std::string& id, DateTime now) {
    // One statement notes the time and reads the account. No row means that there is none, for
    // instance when a custom token names an account that has been removed.
    const auto rows =
        file_.run("UPDATE accounts SET lastSignIn = ? WHERE id = ? RETURNING email, isAnonymous, created",
                  {now.text(), id});
    if (rows.empty()) throw noSuchUser();
    CloudUser user{.id = id,
                   .email = rows[0][0],
                   .isAnonymous = rows[0][1] == "1",
                   .providerId = "local",
                   .created = DateTime::parse(rows[0][2]).value_or(now),
                   .lastSignIn = now};
    // The rowid grows with each insert, so the ways to sign in come in the order in which they
    // were linked.
    for (auto& row :
         file_.run("SELECT providerId, email FROM identities WHERE account = ? ORDER BY rowid", {id}))
        user.providers.push_back({row[0], row[1]});
    return user;
}

void LocalAccounts::remove(const std::string& id) {
    // Tokens need a statement of their own, or sessions would outlive the account; its identities
    // go by the cascade.
    file_.run("DELETE FROM tokens WHERE holder = ?", {id});
    file_.run("DELETE FROM accounts WHERE id = ?", {id});
}

void LocalAccounts::notePasswordReset(const std::string& email, DateTime now) {
    checkEmail(email);
    if (!isTaken(email)) throw noSuchUser();
    file_.run("UPDATE accounts SET resetAsked = ? WHERE email = ?", {now.text(), email});
}

// A token is long and random, so a quick hash without salt hides it.

std::string LocalAccounts::issueToken(const std::string& kind, const Holder& holder,
                                      std::optional<DateTime> expires) {
    const std::string token = createToken();
    // Only the hash is stored, so the token can't be read again after this call. A missing expiry
    // becomes NULL, which findToken() takes as valid for good.
    file_.run("INSERT INTO tokens VALUES (?, ?, ?, ?, nullif(?, ''))",
              {sha256(token), kind, holder.id, holder.email, expires ? expires->text() : ""});
    return token;
}

std::optional<LocalAccounts::Holder> LocalAccounts::findToken(const std::string& kind,
                                                              const std::string& token, DateTime now) {
    // Times are compared as text, so what DateTime::text() gives has to sort in the order of time.
    // A token that expires exactly now is no longer found.
    const auto rows = file_.run(
        "SELECT holder, email FROM tokens WHERE hash = ? AND kind = ? AND (expires IS NULL OR expires > ?)",
        {sha256(token), kind, now.text()});
    if (rows.empty()) return std::nullopt;
    return Holder{rows[0][0], rows[0][1]};
}

void LocalAccounts::revokeToken(const std::string& token) {
    // A token that isn't there deletes nothing and is no error, so revoking twice does no harm.
    file_.run("DELETE FROM tokens WHERE hash = ?", {sha256(token)});
}

}  // namespace engine
