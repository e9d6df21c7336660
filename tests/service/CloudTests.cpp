#include "engine/core/ReadFile.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "engine/outside/MessageLog.h"
#include "service/LocalCloud.h"
#include "tests/Answer.h"
#include "tests/ProviderStandIn.h"
#include "tests/Stage.h"

using namespace engine;
using namespace Kelvaro::Backend;
using enum CloudError::Code;

namespace {

/// Anybody gets at "open", who is signed in at everything.
LocalProject project() {
    return {[](LocalRequest& request, LocalProject::Access, const CloudPath& path) {
                return !request.userId.empty() || (!path.empty() && path[0] == "open");
            },
            {{"whoAmI", [](LocalRequest& request, const Json&) { return Json(request.userId); }}}};
}

struct Connected : Stage {
    Connected() : Stage("[]", 16, 9) {
        cloud().connect(
            std::make_shared<LocalCloud>(cloud().localFile, project(), LocalOutside{believeStandIn}));
    }

    template <class T>
    T answer(const Task<T>& task) {
        return answerOf(engine, task);
    }
    template <class T>
    std::optional<CloudError::Code> error(const Task<T>& task) {
        return errorOf(engine, task);
    }

    CloudAuth& auth = cloud().auth;
    const DatabaseReference node = cloud().database.root().child("open");
    Object listener;
};

CloudCredential password(const std::string& email, const std::string& secret) {
    return {CloudCredential::password, secret, email};
}

}  // namespace

TEST_CASE("the cloud answers later and in order, however long it takes") {
    Connected app;
    cloud().conditions.answersAfter = 1;
    std::string order;
    const auto write = app.node.set(1);
    write.then([&](auto) { order += "written "; });
    app.auth.signIn({CloudCredential::customToken, "unknown"}).then([&](auto) { order += "refused "; });
    app.frames(1);
    app.node.get().then([&](auto read) { order += read.result().rawJson(); });
    app.seconds(0.9);
    CHECK_FALSE(write.isFinished());
    app.seconds(0.3);
    CHECK(order == "written refused 1");

    cloud().conditions = {.isFailing = true};
    CHECK(app.error(app.node.set(2)) == Failure);
    cloud().conditions = {};
    CHECK(app.answer(app.node.get()).value == 1);
}

TEST_CASE("offline the database waits or answers from its copy, and all else fails") {
    Connected app;
    std::string connection;
    cloud().database.connected().listen(app.listener,
                                        [&](auto& told) { connection += told.rawJson() + " "; });
    app.node.child("kept").keepSynced(true);
    app.answer(app.node.set({{"kept", 1}, {"other", 2}}));
    app.seconds(0.5);

    cloud().conditions.isOffline = true;
    const auto waiting = app.node.child("other").get();
    CHECK(app.answer(app.node.child("kept").get()).value == 1);
    const auto write = app.node.child("kept").set(3), after = app.node.child("other").remove();
    const auto reread = app.node.child("kept").get();
    CHECK(app.error(cloud().call("whoAmI")) == Offline);
    CHECK(app.error(app.auth.signIn({CloudCredential::customToken, "unknown"})) == Offline);
    CHECK(app.answer(cloud().checkDependencies()) == Cloud::DependencyStatus::Available);
    CHECK_FALSE((waiting.isFinished() || write.isFinished()));

    cloud().conditions.isOffline = false;
    CHECK(app.answer(waiting).value == 2);
    CHECK(app.answer(reread).value == 3);
    app.seconds(0.1);
    CHECK(connection == "true false true ");
}

TEST_CASE("the database is one tree that keeps nothing empty") {
    Connected app;
    auto holds = [&] { return app.answer(app.node.get()).rawJson(); };
    app.node.setRawJson(
        R"({"b": {"list": [0, 1, null, 3, 4, 5, 6, 7, 8, 9, 10], "none": {}}, "a": "é", "ab": 2})");
    CHECK(holds() == R"({"a":"é","ab":2,"b":{"list":[0,1,null,3,4,5,6,7,8,9,10]}})");
    app.node.child("b").child("list").set({{"7", true}});
    app.node.child("a").child("below").set(1.5);
    CHECK(holds() == R"({"a":{"below":1.5},"ab":2,"b":{"list":{"7":true}}})");
    app.node.update({{"a", nullptr}, {"b", Json::array({"x"})}});
    app.node.child("b").child("1").set("y");
    app.node.child("ab").child("nothing").remove();
    const std::string last = R"({"ab":2,"b":["x","y"]})";
    CHECK(holds() == last);

    const Task<void> refused[] = {
        app.node.child("").remove(),
        app.node.child("b/0").remove(),
        app.node.update({{"ab", 3}, {"c/d", 4}}),
        app.node.setRawJson("{"),
        app.node.setRawJson(std::string(100'000, '[') + "1" + std::string(100'000, ']')),
    };
    for (auto& write : refused) CHECK(app.error(write) == InvalidRequest);
    CHECK(holds() == last);
    CHECK(app.error(cloud().database.root().child("closed").get()) == PermissionDenied);
    CHECK(app.error(cloud().database.root().remove()) == PermissionDenied);
}

TEST_CASE("a listener hears what this and another copy of the app change") {
    Connected app;
    LocalCloud otherCopy(cloud().localFile, project());
    std::string heard;
    const auto node = app.node.child("stars");
    const int listening = node.listen(app.listener, [&](auto& told) { heard += told.value.dump() + " "; });
    const std::function<void()> steps[] = {
        [] {},
        [&] { node.set(1); },
        [&] {
            otherCopy.write({}, {{{"open", "elsewhere"}, 7}});
        },
        [&] {
            otherCopy.write({}, {{{"open"}, {{"stars", 2}}}});
        },
        [&] { node.stopListening(listening), node.set(3); },
    };
    for (auto& step : steps) {
        step();
        app.seconds(0.5);
    }
    CHECK(heard == "null 1 2 ");

    auto owner = std::make_unique<Object>();
    cloud().database.root().child("closed").listen(*owner, [&](auto& told) { heard = told.error; });
    app.seconds(0.5);
    owner.reset();
    app.answer(app.auth.createUser("mum@example.org", "secret1"));
    app.seconds(0.5);
    CHECK(heard == "permission denied");
}

TEST_CASE("two copies of the app that write at once lose nothing") {
    TemporaryFolder folder;
    constexpr int writes = 30;
    auto writeAs = [&](const char* name) {
        LocalCloud copy(folder.path / "cloud", project());
        for (int i = 0; i < writes; ++i) copy.write({}, {{{"open", name + std::to_string(i)}, i}});
    };
    std::thread other(writeAs, "a");
    writeAs("b");
    other.join();
    CHECK(LocalCloud(folder.path / "cloud", project()).read({}, {"open"}).size() == 2 * writes);
}

TEST_CASE(
    "nobody fills the disk with login links: an account's newest thousand are good, a student's two "
    "hundred") {
    TemporaryFolder folder;
    Sqlite file(folder.path / "cloud");
    LocalAccounts accounts(file);
    const std::string kind = CloudCredential::customToken;
    std::vector<std::string> links;
    file.transact([&] {
        for (int nr = 0; nr <= 1000; ++nr) links.push_back(accounts.issueToken(kind, "mum", std::nullopt));
    });
    CHECK_FALSE(accounts.findToken(kind, links[0], Time::date));
    for (const int nr : {1, 1000}) CHECK(accounts.findToken(kind, links[nr], Time::date) == "mum");

    const std::string student = accounts.create("", Time::date);
    links.clear();
    for (int nr = 0; nr <= 200; ++nr) links.push_back(accounts.issueToken(kind, student, std::nullopt));
    CHECK_FALSE(accounts.findToken(kind, links[0], Time::date));
    for (const int nr : {1, 200}) CHECK(accounts.findToken(kind, links[nr], Time::date) == student);
}

TEST_CASE("signing up and in is refused with the code that says why") {
    Connected app;
    const CloudUserRef mum = app.answer(app.auth.createUser("mum@example.org", "secret1"));
    Sqlite file(cloud().localFile);
    LocalAccounts accounts(file);
    const std::string mumAtGoogle = "google.com|17|mum@example.org";
    const std::string expired =
        accounts.issueToken(CloudCredential::customToken, mum->id, Time::date.plus(-1));
    const std::string session = accounts.issueToken(LocalAccounts::sessionToken, mum->id, std::nullopt);
    const std::pair<Task<CloudUserRef>, CloudError::Code> cases[] = {
        {app.auth.createUser("MUM@example.org", "secret2"), EmailAlreadyInUse},
        {app.auth.createUser("dad@example.org", "short"), WeakPassword},
        {app.auth.createUser("dad@example.org", "      "), WeakPassword},
        {app.auth.createUser("dad@example", "secret2"), InvalidEmail},
        {app.auth.createUser("", "secret2"), MissingEmail},
        {app.auth.signIn(password("mum@example.org", "")), MissingPassword},
        {app.auth.signIn(password("mum@example.org", "secret2")), WrongPassword},
        {app.auth.signIn(password("'OR''='@example.org", "secret1")), WrongPassword},
        {app.auth.signIn({"google.com", mumAtGoogle}), AccountExistsWithDifferentCredentials},
        {app.auth.signIn({"facebook.com", mumAtGoogle}), InvalidToken},
        {app.auth.signIn({CloudCredential::customToken, expired}), InvalidToken},
        {app.auth.signIn({LocalAccounts::sessionToken, session}), InvalidToken},
    };
    for (auto& [attempt, code] : cases) CHECK(app.error(attempt) == code);
    CHECK(app.auth.currentUser() == mum);
    for (const char* address : {"dad@example.org", "mum@example.org"})
        CHECK_FALSE(app.error(app.auth.sendPasswordReset(address)));

    const CloudCredential dad{"google.com", "google.com|18|dad@example.org"};
    const CloudUserRef first = app.answer(app.auth.signIn(dad)), again = app.answer(app.auth.signIn(dad));
    CHECK(again->id == first->id);
    CHECK(again->providers.at(0).providerId == "google.com");
    CHECK(again->lastSignIn > again->created);
}

TEST_CASE("a sign-in lasts until the sign-out, and the service keeps no password or token") {
    Connected app;
    int reports = 0;
    app.auth.listen(app.listener, [&] { ++reports; });
    CHECK(reports == 0);
    app.seconds(0.1);
    CHECK(reports == 1);
    const std::string id = app.answer(app.auth.createUser("mum@example.org", "secret1"))->id;
    CHECK(app.answer(cloud().call("whoAmI")) == id);
    CHECK(reports == 2);

    CloudLine nextRun;
    CHECK(CloudAuth(nextRun).currentUser()->id == id);
    const std::string bytes =
        readFile(cloud().localFile).value() + readFile(cloud().localFile.string() + "-wal").value();
    CHECK(bytes.find("mum@example.org") != bytes.npos);
    CHECK(bytes.find("secret1") == bytes.npos);
    CHECK(bytes.find(nextRun.session) == bytes.npos);

    app.auth.signOut();
    CHECK(app.answer(cloud().call("whoAmI")) == "");
    CHECK_THROWS_WITH(LocalCloud(cloud().localFile, project()).call({nextRun.session}, "whoAmI", {}),
                      "the session has ended");
    CHECK_FALSE(CloudAuth(nextRun).currentUser());

    CHECK(app.answer(app.auth.signIn(password("Mum@example.org", "secret1")))->id == id);
    app.answer(app.auth.deleteUser());
    CHECK_FALSE(app.auth.currentUser());
    CHECK(app.error(app.auth.signIn(password("mum@example.org", "secret1"))) == WrongPassword);
}

TEST_CASE("a request goes by nothing that has changed while it waited") {
    const TemporaryFolder folder;
    LocalProject slow = project();
    slow.functions["noteWho"] = [](LocalRequest& request, const Json&) {
        request.tree.set({"open", "early"}, request.remember("who", createUuid));
        const auto person = request.askProvider("school", "token");
        request.tree.set({"open", "who"}, person->id);
        return request.tree.get({"open", "early"});
    };
    std::function<void()> meanwhile = [] {};
    LocalCloud service(folder.path / "cloud", slow, {.vouch = [&](auto&, auto&, auto) {
                           meanwhile();
                           return std::optional(VouchedPerson{"Ida"});
                       }});
    const CloudCaller mum{service.createUser({}, "mum@example.org", "secret1").token};
    const Json made = service.call(mum, "noteWho", {});
    CHECK(service.read({}, {"open"}) == Json{{"early", made}, {"who", "Ida"}});

    meanwhile = [&] {
        service.write({}, {{{"open"}, nullptr}});
        service.deleteUser(mum);
    };
    CHECK_THROWS_WITH(service.call(mum, "noteWho", {}), "the session has ended");
    CHECK(service.read({}, {"open"}).is_null());
}

TEST_CASE("what one request may read, write and leave behind has a limit") {
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", project());
    const Json wide(30'000, std::string(600, 'x')), longKey{{std::string(101, 'k'), 1}};
    CHECK_THROWS(service.write({}, {{{"open", "a"}, longKey}}));
    CHECK_THROWS_WITH(service.write({}, {{{"open", "a"}, wide}}), "the value is too large");
    CHECK_THROWS(service.write({}, CloudChanges(2'000, {{"open", "a"}, 1})));

    // Asked for a hundred times, a node is told only as often as there is room for.
    const std::string text(1 << 20, 'x');
    service.write({}, {{{"open", "b"}, text}});
    CloudQuestion question;
    question.nodes.assign(100, {{"open", "b"}, ""});
    CloudNews news = service.news({}, question);
    CHECK(news.nodes.size() < 20);
    for (auto& [place, node] : news.nodes) question.nodes[place].fingerprint = node.fingerprint;
    question.version = news.version;
    CHECK_FALSE(service.news({}, question).nodes.empty());

    // A record grows up to a limit, and can always be removed.
    int written = 0;
    const auto writeOne = [&] {
        service.write({}, {{{"open", "c", "record", std::to_string(written)}, text}});
    };
    CHECK_THROWS_WITH(for (; written < 10; ++written) writeOne(), "a node keeps too much already");
    CHECK(written == 3);
    service.write({}, {{{"open", "c", "record"}, nullptr}});
    CHECK_NOTHROW(writeOne());

    // A long row takes a page of the file, however little it says.
    CloudPath deep{"open", "d", "record"};
    deep.resize(13, std::string(100, 'k'));
    CHECK_THROWS_WITH(
        for (int row = 0; row < 1'100; ++row) {
            deep.back() = std::to_string(row) + std::string(80, 'k');
            service.write({}, {{deep, 1}});
        },
        "a node keeps too much already");
}

TEST_CASE("nobody silences or floods those who do something together") {
    const Json forged{{"count", std::int64_t(1) << 50}, {"batches", {{{"id", "a"}, {"texts", {"hello"}}}}}};
    Json node = MessageLog(forged).with({"b", {std::string(1 << 20, 'x')}});
    node = MessageLog(node).with({"c", {"still", "here"}});
    const MessageLog log(node);
    CHECK(log.textsSince("a") == std::vector<std::string>{"still", "here"});
    CHECK_FALSE(log.hasLostSome("a"));
    for (int i = 0; i < 12; ++i) node = MessageLog(node).with({std::to_string(i), {"more"}});
    CHECK(MessageLog(node).hasLostSome("a"));
    CHECK(MessageLog(node).textsSince("a").size() == 12);
}
