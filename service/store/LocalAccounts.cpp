/*
 * Keeps accounts, the ways in which they sign in, and tokens of several kinds in one SQLite file.
 * An account is made with a password or from what a provider vouches for, and tokens then lead
 * back to it by their hash. Tokens that are taken, revoked or crowded out are noted in ended_
 * until takeEndedSessions hands them on, while those that merely expire are not. The tokens refer
 * to their holder without a foreign key, so whoever removes an account has to revoke them too.
 */
#include "service/store/LocalAccounts.h"

#include <algorithm>

#include "engine/core/Pattern.h"
#include "engine/core/Secure.h"
#include "engine/text/Characters.h"

using namespace engine;

namespace Kelvaro::Backend {

using enum CloudError::Code;

namespace {

constexpr double day = 24 * 60 * 60, year = 365 * day;
constexpr const char* usedLink = "used link";  // with the copy that has used it

CloudPath nodeOfHash(const std::string& hash) { return {"/sessions", hash}; }

}  // namespace

LocalAccounts::LocalAccounts(Sqlite& file) : file_(file) {
    // In one transaction, because a column that exists is taken as proof that it has been filled
    // as well.
    file_.transact([this] { makeTables(); });
}

void LocalAccounts::makeTables() {
    // NOCASE makes addresses that differ only in the case of ASCII letters the same, here and in
    // each comparison with this column. UNIQUE lets any number of accounts have NULL, that is, no
    // address.
    file_.run(R"(CREATE TABLE IF NOT EXISTS accounts (
        id TEXT PRIMARY KEY, email TEXT UNIQUE COLLATE NOCASE, passwordHash TEXT, isAnonymous INTEGER,
        created TEXT, lastSignIn TEXT))");
    // The key lets a provider's person belong to one account only. SQLite follows the cascade only
    // on a connection that has foreign keys switched on.
    file_.run(R"(CREATE TABLE IF NOT EXISTS identities (
        providerId TEXT, person TEXT, email TEXT, account TEXT REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (providerId, person)))");
    // Times are compared as text, so all of them have to be written in one form that sorts by
    // time. NULL stands for no end.
    file_.run(R"(CREATE TABLE IF NOT EXISTS tokens (
        hash TEXT PRIMARY KEY, kind TEXT, holder TEXT, expires TEXT))");
    file_.run("CREATE INDEX IF NOT EXISTS tokensByHolder ON tokens (holder)");
    file_.run("CREATE INDEX IF NOT EXISTS tokensByEnd ON tokens (expires)");
    file_.run("CREATE INDEX IF NOT EXISTS identitiesByAccount ON identities (account)");
    file_.run("CREATE TABLE IF NOT EXISTS service (only INTEGER PRIMARY KEY, id TEXT NOT NULL)");
    // The fixed key 0 lets this succeed once per file. Later starts make an id in vain and keep
    // the first, without which old sessions would seem to be another service's.
    file_.run("INSERT OR IGNORE INTO service VALUES (0, ?)", {createToken().substr(0, 16)});
    serviceId_ = file_.run("SELECT id FROM service").at(0).at(0);
    const auto has = [this](std::string_view column) {
        return !file_.run("SELECT 1 FROM pragma_table_info('accounts') WHERE name = ?", {column}).empty();
    };
    if (!has("purse")) {
        file_.run("ALTER TABLE accounts ADD COLUMN purse TEXT");
        // randomblob is evaluated for each row, so the older accounts each get a purse of their
        // own, 16 hex digits long.
        file_.run("UPDATE accounts SET purse = lower(hex(randomblob(8)))");
    }
    // What follows runs only once per file. A later change to the tables has to stand above this
    // line or have a test of its own.
    if (has("isProven")) return;
    file_.run("ALTER TABLE accounts ADD COLUMN isProven INTEGER");
    // Sessions of that time had no end.
    file_.run(
        "UPDATE tokens SET expires = strftime('%Y-%m-%dT%H:%M:%fZ', 'now', '+1 year') "
        "WHERE kind = 'session' AND expires IS NULL");
}

void LocalAccounts::checkEmail(const std::string& email) {
    // It goes into the head of a mail as it is.
    static const Pattern address(
        R"(\A[^@\s<>,;[:cntrl:]]+@[^@\s.<>,;[:cntrl:]]+(\.[^@\s.<>,;[:cntrl:]]+)+\z)");
    constexpr std::size_t longest = 254;
    if (email.empty()) throw CloudError(MissingEmail, "an e-mail address is needed");
    if (email.size() > longest || !address.isFoundIn(email))
        throw CloudError(InvalidEmail, "that is no e-mail address");
}

void LocalAccounts::checkNewPassword(const std::string& password) {
    constexpr std::size_t shortest = 6;
    if (password.empty()) throw CloudError(MissingPassword, "a password is needed");
    // Counted in bytes and without outer blanks: "  abc  " has seven but counts as three. Blanks
    // alone are too short, not missing.
    if (withoutOuterBlanks(password).size() < shortest)
        throw CloudError(WeakPassword, "the password is too short");
}

void LocalAccounts::checkIsFree(const std::string& email) {
    if (findLogin(email)) throw CloudError(EmailAlreadyInUse, "an account has this e-mail address already");
}

std::string LocalAccounts::create(const std::string& email, DateTime now) {
    const std::string id = createUuid();
    // An empty address becomes NULL, as a second empty text would break UNIQUE. The account has no
    // password and no identity yet.
    file_.run(
        "INSERT INTO accounts (id, email, isAnonymous, created, purse) VALUES (?, nullif(?, ''), 0, ?, ?)",
        {id, email, now.text(), purse.empty() ? createToken().substr(0, 16) : purse});
    return id;
}

std::string LocalAccounts::purseOf(const std::string& id) {
    const auto rows = file_.run("SELECT purse FROM accounts WHERE id = ?", {id});
    return rows.empty() ? "" : rows[0][0];
}

/// What strangers fill leaves a tenth of the disk to those who are there, or on a large one what is enough.
void LocalAccounts::demandRoomForNewcomer() {
    // 5 GiB. A disk of 20 GiB has to keep 2 GiB free, and one of 100 GiB keeps 5 instead of 10.
    constexpr std::uintmax_t enough = 5ULL << 30;
    // Only accounts that share a purse count as strangers' here; others are made however full the
    // disk is.
    if (purse.empty()) return;
    const auto room = file_.room();
    if (room.free < std::min(room.disk / 10, enough))
        throw CloudError(NoRoom, "nobody new can sign up, as the disk is nearly full");
}

std::string LocalAccounts::createWithPassword(const std::string& email, const std::string& passwordHash,
                                              DateTime now) {
    checkIsFree(email);
    demandRoomForNewcomer();
    const std::string id = create(email, now);
    // This also links the password as a way to sign in, which create alone doesn't.
    setPassword(id, passwordHash);
    return id;
}

std::optional<LocalAccounts::Login> LocalAccounts::findLogin(const std::string& email) {
    const auto rows = file_.run("SELECT id, passwordHash, isProven FROM accounts WHERE email = ?", {email});
    if (rows.empty()) return std::nullopt;
    return Login{rows[0][0], rows[0][1], rows[0][2] == "1"};
}

std::string LocalAccounts::emailOf(const std::string& id) {
    const auto rows = file_.run("SELECT email FROM accounts WHERE id = ?", {id});
    return rows.empty() ? "" : rows[0][0];
}

bool LocalAccounts::proveAddress(const std::string& id) {
    // IS NOT also matches the NULL of an account that was never proven, where != would match
    // nothing. No row comes back if it was proven before or doesn't exist.
    return !file_
                .run("UPDATE accounts SET isProven = 1 WHERE id = ? AND isProven IS NOT 1 RETURNING id", {id})
                .empty();
}

void LocalAccounts::setPassword(const std::string& id, const std::string& passwordHash) {
    // All kinds go, so that neither an old session nor a login link outlasts the old password.
    revokeTokens(id);
    // Runs once, or not at all for an unknown account. For the password way the account's own id
    // serves as the person, so setting it again finds the identity there and leaves it.
    for (auto& row :
         file_.run("UPDATE accounts SET passwordHash = ? WHERE id = ? RETURNING email", {passwordHash, id}))
        link(id, CloudCredential::password, {id, row[0]});
}

void LocalAccounts::link(const std::string& id, const std::string& providerId, const VouchedPerson& person) {
    // A person who is linked already stays with the account that has them, and no error tells of
    // it.
    file_.run("INSERT OR IGNORE INTO identities VALUES (?, ?, ?, ?)",
              {providerId, person.id, person.email, id});
}

std::string LocalAccounts::findOrCreate(const std::string& providerId, const VouchedPerson& person,
                                        DateTime now) {
    // Found by the provider's id for the person, so a changed address still leads to the same
    // account.
    const auto rows = file_.run("SELECT account FROM identities WHERE providerId = ? AND person = ?",
                                {providerId, person.id});
    if (!rows.empty()) return rows[0][0];
    // An account with the same address isn't joined to this person but refused. An empty address
    // finds none, as those are stored as NULL.
    if (findLogin(person.email))
        throw CloudError(AccountExistsWithDifferentCredentials, "this address signs in in another way");
    demandRoomForNewcomer();
    const std::string id = create(person.email, now);
    if (!person.email.empty()) proveAddress(id);
    link(id, providerId, person);
    return id;
}

CloudUser LocalAccounts::enter(const std::string& id, DateTime now) {
    const auto rows =
        file_.run("UPDATE accounts SET lastSignIn = ? WHERE id = ? RETURNING email, isAnonymous, created",
                  {now.text(), id});
    // The update doubles as the test for whether the account exists.
    if (rows.empty()) throw CloudError(UserNotFound, "there is no such account");
    CloudUser user{.id = id,
                   .email = rows[0][0],
                   .isAnonymous = rows[0][1] == "1",
                   .providerId = "local",
                   .created = DateTime::parse(rows[0][2]).value_or(now),
                   .lastSignIn = now};
    for (auto& row :
         file_.run("SELECT providerId, email FROM identities WHERE account = ? ORDER BY rowid", {id}))
        user.providers.push_back({row[0], row[1]});
    return user;
}

void LocalAccounts::remove(const std::string& id) {
    revokeTokens(id);
    // Has to come before the row is deleted. An account without an address adds an empty text.
    removed.push_back(emailOf(id));
    file_.run("DELETE FROM accounts WHERE id = ?", {id});
}

// A token is long and random, so a quick hash without salt hides it.

std::string LocalAccounts::issueToken(const std::string& kind, const std::string& id,
                                      std::optional<DateTime> expires) {
    const std::string token = createToken();
    keepToken(kind, token, id, expires);
    // Set here and not in keepToken, so that beginning a session or keeping a used link doesn't
    // count as issuing.
    hasIssued = true;
    return token;
}

// After storing, it drops what is beyond the limit for this holder and kind. OFFSET skips those
// that end last, with newer rows first among equals, and LIMIT -1 takes all the rest. With 200
// sessions of a student, the next one pushes out the one that ends soonest. SQLite sorts NULL last
// here, so tokens without an end go first.
void LocalAccounts::keepToken(const std::string& kind, const std::string& token, const std::string& id,
                              std::optional<DateTime> expires) {
    file_.run("INSERT OR REPLACE INTO tokens (hash, kind, holder, expires) VALUES (?, ?, ?, nullif(?, ''))",
              {sha256(token), kind, id, expires ? expires->text() : ""});
    // A student's account is one that nobody has signed up for. What is in use lasts the longest.
    for (auto& row :
         file_.run("DELETE FROM tokens WHERE rowid IN (SELECT rowid FROM tokens WHERE holder = ?1 "
                   "AND kind = ?2 ORDER BY expires DESC, rowid DESC LIMIT -1 OFFSET CASE "
                   "WHEN EXISTS (SELECT 1 FROM accounts WHERE id = ?1) "
                   "AND NOT EXISTS (SELECT 1 FROM identities WHERE account = ?1) THEN 200 "
                   "ELSE 1000 END) RETURNING hash",
                   {id, kind}))
        ended_.push_back(nodeOfHash(row[0]));
}

std::string LocalAccounts::beginSession(const std::string& id, DateTime now) {
    // Clears the expired tokens of everybody, not just of this account.
    file_.run("DELETE FROM tokens WHERE expires <= ?", {now.text()});
    // The name of the service is part of the token and is hashed with it, so it can't be cut off
    // before a lookup.
    const std::string token = serviceId_ + "." + createToken();
    keepToken(sessionToken, token, id, now.plus(year));
    return token;
}

std::optional<std::string> LocalAccounts::findSession(const std::string& token, DateTime now) {
    // Older ones name no service.
    if (const std::size_t point = token.find('.');
        point != token.npos && token.substr(0, point) != serviceId_)
        throw CloudError(OtherService, "the session is another service's");
    // A session is renewed when less than 335 days are left. One begun today isn't written on day
    // 30, but on day 31 it gets a full 365 days again, so it ends between 335 and 365 days after
    // its last use.
    const auto id = findToken(sessionToken, token, now);
    // Seldom, so that most requests write nothing.
    if (id)
        file_.run("UPDATE tokens SET expires = ? WHERE hash = ? AND expires < ?",
                  {now.plus(year).text(), sha256(token), now.plus(year - 30 * day).text()});
    return id;
}

std::optional<std::string> LocalAccounts::findToken(const std::string& kind, const std::string& token,
                                                    DateTime now) {
    // The kind is part of the question, so a login link can't pass for a session. A token that
    // ends exactly now is over, which agrees with the deletions.
    const auto rows = file_.run(
        "SELECT holder FROM tokens WHERE hash = ? AND kind = ? AND (expires IS NULL OR expires > ?)",
        {sha256(token), kind, now.text()});
    if (rows.empty()) return std::nullopt;
    return rows[0][0];
}

std::optional<std::string> LocalAccounts::takeToken(const std::string& kind, const std::string& token,
                                                    DateTime now) {
    const auto id = findToken(kind, token, now);
    if (!id) return id;
    file_.run("DELETE FROM tokens WHERE hash = ? OR expires <= ?", {sha256(token), now.text()});
    ended_.push_back(sessionNode(token));
    return id;
}

std::optional<std::string> LocalAccounts::useLink(const std::string& token, const std::string& copy,
                                                  DateTime now) {
    constexpr double tryAgain = 600;  // seconds
    // The first use deletes the link. A second try with the same copy then finds the used link,
    // stored under the hash of token and copy together, while another device's copy gives another
    // hash and finds nothing.
    const auto id = takeToken(CloudCredential::customToken, token, now);
    if (!id) return findLink(token, copy, now);
    // Without a copy there is no second try. A retry doesn't prolong the ten minutes, as it only
    // looks.
    if (!copy.empty()) keepToken(usedLink, token + copy, *id, now.plus(tryAgain));
    return id;
}

std::optional<std::string> LocalAccounts::findLink(const std::string& token, const std::string& copy,
                                                   DateTime now) {
    // Takes nothing, so it can be asked before useLink without spoiling the link.
    const auto id = findToken(CloudCredential::customToken, token, now);
    return id ? id : findToken(usedLink, token + copy, now);
}

void LocalAccounts::revokeTokens(const std::string& id) {
    // Used links have the same holder, so their second try ends here too.
    for (auto& row : file_.run("DELETE FROM tokens WHERE holder = ? RETURNING hash", {id}))
        ended_.push_back(nodeOfHash(row[0]));
}

// The same hash as in the table, so a path made from a token equals the one noted when its row is
// deleted.
CloudPath LocalAccounts::sessionNode(const std::string& token) { return nodeOfHash(sha256(token)); }

}  // namespace Kelvaro::Backend
