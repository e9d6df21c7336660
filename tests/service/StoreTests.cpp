/*
 * Tests the store on real SQLite files: converting an old layout, limiting what accounts keep, and
 * erasing what was removed. Many cases open the same file a second time beside the service, to
 * read its tables or to set sums that real saves would take long to reach. Accounts are signed up
 * with a chosen address and time, and their caller then carries the session into later calls.
 * Several checks depend on large records, which make erasing slow enough to be watched or sums big
 * enough to tell apart.
 */
#include <doctest/doctest.h>

#include <thread>

#include "engine/cloud/CloudValues.h"
#include "engine/core/JsonText.h"
#include "engine/core/ReadFile.h"
#include "tests/DiskTrouble.h"
#include "tests/LogCount.h"
#include "tests/service/School.h"

using namespace backendTests;

namespace {

/// As the service wrote it when each leaf had its whole place.
void writeOldLeaves(Sqlite& file, const std::string& place, const Json& value) {
    // A place is the path with a slash after each key: `{"users": {"mum": {"name": "Mum"}}}`
    // becomes one row, `users/mum/name/` with `"Mum"` in quotes. Elements of a list have their
    // index as key. An empty object or list leaves no row.
    if (value.is_structured())
        for (auto& [key, child] : value.items()) writeOldLeaves(file, place + key + '/', child);
    else
        file.run("INSERT INTO leaves VALUES (?, ?)", {place, jsonText(value)});
}

/// Its keys are in order, as the service gives them back.
Json oldRecord() {
    Json record;
    // Starting at 1000 gives all numbers four digits, so the order of the names as text is that of
    // the numbers.
    for (int level = 1000; level < 4000; ++level)
        record["levels"]["l_" + std::to_string(level)] = {{"star1", 1}};
    // Mixes types, a backslash and letters beyond ASCII, since a conversion could spoil each of
    // them in its own way.
    record["list"] = {1, 2.5, true, "a\\b", "ü"};
    record["long"] = std::string(300'000, 'x') + "\"ä";
    return record;
}

// Takes the first column of the first row, and throws if there is no row or no number in it.
std::int64_t numberIn(Sqlite& file, const char* question) {
    return std::stoll(file.run(question).at(0).at(0));
}

/// How many branches are out of sight, but not yet erased.
std::int64_t leftIn(Sqlite& file) {
    return numberIn(file, "SELECT count(*) FROM branches WHERE place IS NULL");
}

struct Account {
    CloudCaller caller;
    std::string id;
};

// The seconds move the caller's clock on from the common `now`, so accounts can be made a day
// apart without waiting. The returned caller keeps that time and address for its later calls.
Account signUp(LocalCloud& service, const char* email, const char* address, double seconds = 0) {
    CloudCaller caller{"", now.plus(seconds), createToken(), address};
    const CloudSession session = service.createUser(caller, email, "secret1");
    caller.session = session.token;
    return {caller, session.user.id};
}

}  // namespace

TEST_CASE("a file of before is converted piece by piece, and goes on where it was cut short") {
    constexpr int families = 30;
    const TemporaryFolder folder;
    const auto path = folder.path / "cloud";
    const Json record = oldRecord();
    {
        Sqlite file(path);
        // One transaction spares a commit for each of the thousands of rows. The log is emptied
        // afterwards, so that the size taken below is that of the whole data.
        file.transact([&] {
            file.run(
                "CREATE TABLE accounts (id TEXT PRIMARY KEY, email TEXT UNIQUE COLLATE NOCASE, "
                "passwordHash TEXT, isAnonymous INTEGER, created TEXT, lastSignIn TEXT, isProven INTEGER)");
            file.run("INSERT INTO accounts (id, email) VALUES ('mum', 'mum@example.org')");
            file.run("CREATE TABLE leaves (place TEXT PRIMARY KEY, json TEXT NOT NULL) WITHOUT ROWID");
            file.run("CREATE TABLE sizes (holder TEXT PRIMARY KEY, bytes INTEGER NOT NULL) WITHOUT ROWID");
            Json users{{"mum", {{"name", "Mum"}, {"userData_fablink", record}}}};
            // Thirty stories of 300,000 bytes make about 9 MB in separate pieces, enough for a cut
            // to fall between them.
            for (int family = 0; family < families; ++family)
                users["family " + std::to_string(family)]["story"] = std::string(300'000, 'y');
            writeOldLeaves(file, "", {{"users", users}, {"pinCodes", {{"mum", "hash"}}}});
        });
        file.emptyLog();
    }
    // Constructing the two converts the file, and all is closed again on return, so each call is
    // like a start of the service.
    const auto open = [&] {
        Sqlite file(path);
        LocalAccounts accounts(file);
        LocalTree tree(file);
    };
    const auto before = file_size(path);
    {
        const FullDisk full(before / 4);
        CHECK_THROWS_AS(open(), CloudError);
    }
    {
        Sqlite file(path);
        // Some left shows that the conversion was cut short, and fewer than all shows that the
        // finished pieces were kept.
        const auto left = numberIn(file, "SELECT count(*) FROM oldLeaves WHERE place LIKE 'users/family%'");
        CHECK((left > 0 && left < families));
    }
    {
        // Now 1.1 times the old size is given, for instance 11 MB for 10 MB, and the conversion
        // has to finish from where it stopped.
        const FullDisk nearlyFull(before + before / 10);
        CHECK_NOTHROW(open());
    }
    // The second round opens a file that is already converted, which must change nothing.
    for (int start = 0; start < 2; ++start) {
        open();
        Sqlite file(path);
        LocalAccounts accounts(file);
        LocalTree tree(file);
        CHECK(tree.get({"users", "mum", "name"}) == "Mum");
        CHECK(tree.fingerprint({"users", "mum", "userData_fablink"}) == fingerprintOf(record));
        CHECK(tree.get({"pinCodes", "mum"}) == "hash");
        for (int family = 0; family < families; ++family)
            CHECK(tree.get({"users", "family " + std::to_string(family), "story"}) ==
                  std::string(300'000, 'y'));
        // The old file had no purses, so the sum has to come from the conversion: the long text of
        // the record alone exceeds 300,000 bytes.
        CHECK(numberIn(file, "SELECT bytes FROM purses JOIN accounts ON name = purse") > 300'000);
    }
}

TEST_CASE(
    "accounts that were made at one address on one day share their room, with the logins they give out") {
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", kelvaroProject());
    const auto save = [&](const Account& account, const Json& value) {
        service.write(account.caller, {{{"users", account.id, "userData_fablink"}, value}});
    };
    // The first two share address and time, the third differs in the address and the fourth by a
    // full day.
    const Account first = signUp(service, "a@example.org", "1.1.1.1"),
                  second = signUp(service, "b@example.org", "1.1.1.1"),
                  elsewhere = signUp(service, "c@example.org", "1.1.1.2"),
                  later = signUp(service, "d@example.org", "1.1.1.1", 24 * 60 * 60);
    save(first, {{"userTotalStars", 10}});
    {
        Sqlite file(folder.path / "cloud");
        // Only the first account has saved so far, so the update below fills its purse alone, with
        // 1 GiB.
        CHECK(numberIn(file, "SELECT count(*) FROM purses") == 1);
        file.run("UPDATE purses SET bytes = 1 << 30");
    }
    const LogCount before;
    // From 10 to 100 the record grows by one digit, which is enough to be refused. The second
    // attempt is there for the log, which must mention the account just once.
    for (int wish = 0; wish < 2; ++wish)
        CHECK_THROWS_WITH(save(first, {{"userTotalStars", 100}}), "an account keeps too much already");
    CHECK(LogCount().of("refused more is " + first.id.substr(0, 4)) == 1);
    // None of these has its sum in the full purse, not even the account made at the same address
    // and time.
    for (const Account* account : {&second, &elsewhere, &later})
        CHECK_NOTHROW(save(*account, {{"userTotalStars", 100}}));
    // From 10 to 9 the record shrinks by a digit. A full purse must still allow this and the
    // deletion, or nobody could make room.
    CHECK_NOTHROW(save(first, {{"userTotalStars", 9}}));
    CHECK_NOTHROW(service.deleteUser(first.caller));

    // Whoever makes many accounts where a school has just made its own takes none of its room.
    const Account hill = signUp(service, "hill@example.org", "1.1.1.3"),
                  last = signUp(service, "pupil@example.org", "1.1.1.3", 60);
    for (const Account* account : {&hill, &last}) save(*account, {{"userTotalStars", 10}});
    {
        Sqlite file(folder.path / "cloud");
        // The two accounts have 50 MiB each and the hundred rows added here 10 MiB each, 1100 MiB
        // in all. Their names begin with the purse of the first account and so sort after it. With
        // the two real ones they are the 102 of the log.
        file.run("UPDATE purses SET bytes = 50 << 20");
        for (int between = 10; between < 110; ++between)
            file.run("INSERT INTO purses SELECT purse || ?, 10 << 20 FROM accounts WHERE id = ?",
                     {std::to_string(between), hill.id});
    }
    CHECK_NOTHROW(save(hill, {{"userTotalStars", 100}}));
    CHECK_THROWS_AS(save(last, {{"userTotalStars", 100}}), CloudError);
    CHECK(LogCount().of("they are 102, and one that is refused more is " + last.id.substr(0, 4)) == 1);

    School school;
    Sqlite file(school.folder.path / "cloud");
    CHECK(numberIn(file, "SELECT count(*) FROM accounts") == 2);
    // Both accounts of the school name one purse, so further logins bring no further room.
    CHECK(numberIn(file, "SELECT count(DISTINCT purse) FROM accounts") == 1);
}

TEST_CASE("a save takes no longer for the accounts that others have made at its address") {
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", kelvaroProject());
    const Account mum = signUp(service, "mum@example.org", "1.1.1.1");
    // Each call writes 2,000 values in one save, so work that is repeated for each value shows in
    // the time.
    const auto secondsToSave = [&](const std::string& group) {
        Json players;
        for (int player = 0; player < 2'000; ++player) players["player " + std::to_string(player)] = 1;
        const auto began = std::chrono::steady_clock::now();
        service.write(mum.caller, {{{"users-groupMembers", mum.id, group}, 1}, {{"users", mum.id}, players}});
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    };
    const double alone = secondsToSave("first");
    Sqlite file(folder.path / "cloud");
    // There is one account, so each statement adds one row, whose name begins with the same purse.
    // Going through these 50,000 for each of the 2,000 values would take 100 million steps.
    file.transact([&] {
        for (int other = 0; other < 50'000; ++other)
            file.run("INSERT INTO purses SELECT purse || ?, 4096 FROM accounts", {std::to_string(other)});
    });
    // Without this the second save would find its values already there and do other work than the
    // first.
    service.write(mum.caller, {{{"users", mum.id}, nullptr}});
    // Compares with the same machine's own time, and the factor of ten allows for chance delays.
    CHECK(secondsToSave("second") < 10 * alone);
}

TEST_CASE("what is removed is paid for until it is erased, and nobody has to do that for all") {
    constexpr int strangers = 20;
    const TemporaryFolder folder;
    Sqlite file(folder.path / "cloud");
    const LocalAccounts accounts(file);
    LocalTree tree(file);
    tree.purse = "strangers";
    for (int stranger = 0; stranger < strangers; ++stranger) {
        // Each round begins with a fresh allowance and with the growth so far taken out, so the
        // check below sees one transaction alone.
        tree.allowance = {};
        tree.takeGrowth();
        file.transact([&] {
            tree.set({"users", std::to_string(stranger), "record"}, oldRecord());
            tree.remove({"users", std::to_string(stranger)});
        });
        // The record came and went in the same transaction, yet it counts as growth, because its
        // rows are still in the file.
        CHECK(tree.takeGrowth() > 300'000);  // for a while
    }
    const auto left = [&] { return leftIn(file); };
    const auto paid = [&] {
        // Without rows `total` gives 0.0 where `sum` would give null, which `numberIn` can't read.
        // The fraction is ignored.
        return numberIn(file, "SELECT total(bytes) FROM purses WHERE name = 'strangers'");
    };
    CHECK((left() == strangers && paid() > strangers * 300'000));

    LocalCloud service(folder.path / "cloud", kelvaroProject());
    const Account mum = signUp(service, "mum@example.org", "1.1.1.1");
    // Signing up may erase a little of what others left, but must not be made to clear all of it.
    CHECK(left() > strangers / 2);
    // A deletion, in contrast, returns only when nothing is left, that of the strangers included,
    // and their purse is then back at zero.
    service.deleteUser(mum.caller);
    CHECK(left() == 0);
    CHECK(paid() == 0);
}

TEST_CASE("of many who remove something one from each place is kept until it is erased, and four in all") {
    constexpr int records = 20;
    std::vector<std::string> places{"1.1.1.1"};
    std::string last = "1.1.1.1";
    SUBCASE("at one place") {}
    SUBCASE("at many") {
        // Six places are more than the four that may wait, and the last account comes from a
        // seventh. In the other case its own place already has one waiting.
        places = {"1.1.1.1", "1.1.1.2", "1.1.1.3", "1.1.1.4", "1.1.1.5", "1.1.1.6"};
        last = "1.1.1.7";
    }
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", kelvaroProject());
    std::vector<Account> large;
    for (const std::string& place : places)
        large.push_back(signUp(service, ("large@" + place).c_str(), place.c_str()));
    const Account small = signUp(service, "small@example.org", last.c_str());
    Sqlite file(folder.path / "cloud");
    const LocalAccounts accounts(file);
    LocalTree tree(file);
    // Each round leaves one more removed branch, so the deletions below have 20 large records to
    // erase.
    for (int record = 0; record < records; ++record) {
        tree.allowance = {};
        file.transact([&] {
            tree.set({"users", "large", std::to_string(record)}, oldRecord());
            tree.remove({"users", "large"});
        });
    }
    std::vector<std::thread> deletions;
    for (const Account& account : large) deletions.emplace_back([&] { service.deleteUser(account.caller); });
    // Waits until only the small account remains and erasing has begun, so that the next deletion
    // meets the others at work.
    while (numberIn(file, "SELECT count(*) FROM accounts") > 1 || leftIn(file) == records)
        std::this_thread::yield();
    service.deleteUser(small.caller);
    // The small account's deletion has returned while records are left, so it wasn't held until
    // the end. This needs records large enough to outlast it.
    CHECK(leftIn(file) > 0);
    for (std::thread& deletion : deletions) deletion.join();
    CHECK(leftIn(file) == 0);
}

TEST_CASE("a deletion doesn't wait for a backup, and afterwards nothing of it stays in the log either") {
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", kelvaroProject());
    const Account mum = signUp(service, "mum@example.org", ""), dad = signUp(service, "dad@example.org", "");
    const auto isInLog = [&] {
        // SQLite keeps this file as long as a connection is open, so it can be read even when the
        // log has been emptied.
        return readFile(folder.path / "cloud-wal")->find("mum@example.org") != std::string::npos;
    };
    Sqlite backup(folder.path / "cloud");
    backup.run("BEGIN");
    // `BEGIN` alone takes no snapshot in SQLite, only the first read does. From then on the log
    // can't be started afresh until the transaction ends.
    backup.run("SELECT count(*) FROM accounts");
    const auto began = std::chrono::steady_clock::now();
    service.deleteUser(mum.caller);
    CHECK(std::chrono::steady_clock::now() - began < std::chrono::seconds(4));
    // The address is still there because the open read holds the log, which the deletion had to
    // accept rather than wait.
    CHECK(isInLog());
    backup.run("ROLLBACK");
    // Once the read has ended, a call by somebody else is enough to clear the log, although the
    // deleted account never calls again.
    service.call(dad.caller, "hasPinCode", nullptr);
    CHECK_FALSE(isInLog());
}
