#include <doctest/doctest.h>

#include "engine/cloud/CloudValues.h"
#include "engine/core/JsonText.h"
#include "tests/DiskTrouble.h"
#include "tests/LogCount.h"
#include "tests/service/School.h"

using namespace backendTests;

namespace {

/// As the service wrote it when each leaf had its whole place.
void writeOldLeaves(Sqlite& file, const std::string& place, const Json& value) {
    if (value.is_structured())
        for (auto& [key, child] : value.items()) writeOldLeaves(file, place + key + '/', child);
    else
        file.run("INSERT INTO leaves VALUES (?, ?)", {place, jsonText(value)});
}

/// Its keys are in order, as the service gives them back.
Json oldRecord() {
    Json record;
    for (int level = 1000; level < 4000; ++level)
        record["levels"]["l_" + std::to_string(level)] = {{"star1", 1}};
    record["list"] = {1, 2.5, true, "a\\b", "ü"};
    record["long"] = std::string(300'000, 'x') + "\"ä";
    return record;
}

std::int64_t numberIn(Sqlite& file, const char* question) {
    return std::stoll(file.run(question).at(0).at(0));
}

}  // namespace

TEST_CASE("a file of before is converted piece by piece, and goes on where it was cut short") {
    constexpr int families = 30;
    const TemporaryFolder folder;
    const auto path = folder.path / "cloud";
    const Json record = oldRecord();
    {
        Sqlite file(path);
        file.transact([&] {
            file.run(
                "CREATE TABLE accounts (id TEXT PRIMARY KEY, email TEXT UNIQUE COLLATE NOCASE, "
                "passwordHash TEXT, isAnonymous INTEGER, created TEXT, lastSignIn TEXT, isProven INTEGER)");
            file.run("INSERT INTO accounts (id, email) VALUES ('mum', 'mum@example.org')");
            file.run("CREATE TABLE leaves (place TEXT PRIMARY KEY, json TEXT NOT NULL) WITHOUT ROWID");
            file.run("CREATE TABLE sizes (holder TEXT PRIMARY KEY, bytes INTEGER NOT NULL) WITHOUT ROWID");
            Json users{{"mum", {{"name", "Mum"}, {"userData_fablink", record}}}};
            for (int family = 0; family < families; ++family)
                users["family " + std::to_string(family)]["story"] = std::string(300'000, 'y');
            writeOldLeaves(file, "", {{"users", users}, {"pinCodes", {{"mum", "hash"}}}});
        });
        file.emptyLog();
    }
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
        const auto left = numberIn(file, "SELECT count(*) FROM oldLeaves WHERE place LIKE 'users/family%'");
        CHECK((left > 0 && left < families));
    }
    {
        const FullDisk nearlyFull(before + before / 10);
        CHECK_NOTHROW(open());
    }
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
        CHECK(numberIn(file, "SELECT bytes FROM purses JOIN accounts ON name = purse") > 300'000);
    }
}

TEST_CASE(
    "accounts that were made at one address on one day share their room, with the logins they give out") {
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", kelvaroProject());
    struct Account {
        CloudCaller caller;
        std::string id;
    };
    const auto signUp = [&](const char* email, const char* address, double seconds = 0) {
        CloudCaller caller{"", now.plus(seconds), createToken(), address};
        const CloudSession session = service.createUser(caller, email, "secret1");
        caller.session = session.token;
        return Account{caller, session.user.id};
    };
    const auto save = [&](const Account& account, const Json& value) {
        service.write(account.caller, {{{"users", account.id, "userData_fablink"}, value}});
    };
    const Account first = signUp("a@example.org", "1.1.1.1"), second = signUp("b@example.org", "1.1.1.1"),
                  elsewhere = signUp("c@example.org", "1.1.1.2"),
                  later = signUp("d@example.org", "1.1.1.1", 24 * 60 * 60);
    save(first, {{"userTotalStars", 10}});
    {
        Sqlite file(folder.path / "cloud");
        CHECK(numberIn(file, "SELECT count(*) FROM purses") == 1);
        file.run("UPDATE purses SET bytes = 1 << 30");
    }
    const LogCount before;
    for (int wish = 0; wish < 2; ++wish)
        CHECK_THROWS_WITH(save(first, {{"userTotalStars", 100}}), "an account keeps too much already");
    CHECK(LogCount().of("most of it " + first.id.substr(0, 4)) == 1);
    for (const Account* account : {&second, &elsewhere, &later})
        CHECK_NOTHROW(save(*account, {{"userTotalStars", 100}}));
    CHECK_NOTHROW(save(first, {{"userTotalStars", 9}}));
    CHECK_NOTHROW(service.deleteUser(first.caller));

    School school;
    Sqlite file(school.folder.path / "cloud");
    CHECK(numberIn(file, "SELECT count(*) FROM accounts") == 2);
    CHECK(numberIn(file, "SELECT count(DISTINCT purse) FROM accounts") == 1);
}

TEST_CASE("what is removed is paid for until it is erased, and nobody has to do that for all") {
    constexpr int strangers = 20;
    const TemporaryFolder folder;
    Sqlite file(folder.path / "cloud");
    const LocalAccounts accounts(file);
    LocalTree tree(file);
    tree.purse = "strangers";
    for (int stranger = 0; stranger < strangers; ++stranger) {
        tree.allowance = {};
        tree.takeGrowth();
        file.transact([&] {
            tree.set({"users", std::to_string(stranger), "record"}, oldRecord());
            tree.remove({"users", std::to_string(stranger)});
        });
        CHECK(tree.takeGrowth() > 300'000);  // for a while
    }
    const auto left = [&] { return numberIn(file, "SELECT count(*) FROM branches WHERE place IS NULL"); };
    const auto paid = [&] {
        return numberIn(file, "SELECT total(bytes) FROM purses WHERE name = 'strangers'");
    };
    CHECK((left() == strangers && paid() > strangers * 300'000));

    LocalCloud service(folder.path / "cloud", kelvaroProject());
    CloudCaller mum{"", now, createToken(), "1.1.1.1"};
    mum.session = service.createUser(mum, "mum@example.org", "secret1").token;
    CHECK(left() > strangers / 2);
    service.deleteUser(mum);
    CHECK(left() == 0);
    CHECK(paid() == 0);
}
