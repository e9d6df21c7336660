/*
 * Runs real server processes and checks what reaches them from the app's cloud client, from
 * RemoteCloud and from raw connections. Tests on Family have one user signed in twice, in the app
 * and through a second client, so that what one side writes can be checked from the other. Where a
 * test has to count, hold up or stop requests, it connects a Watched backend to the app in place
 * of its own. App tests run frames until a condition holds or an answer has come. WaitingRoom and
 * Turns are tested alone, without a server.
 */
#include <list>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/web/LoopbackPort.h"
#include "engine/cloud/web/RemoteCloud.h"
#include "service/LocalCloud.h"
#include "service/Turns.h"
#include "service/http/WaitingRoom.h"
#include "tests/LogCount.h"
#include "tests/ServerProcess.h"
#include "tests/service/App.h"
#include "tests/service/Certificate.h"
#include "tests/service/Pester.h"
#include "tests/service/RawConnection.h"
#include "tests/service/ServerWith.h"

using namespace engine;
using namespace Kelvaro::Backend;
using enum CloudError::Code;

namespace {

/// Mum at a tablet with the app, and at another device.
struct Family {
    // Asks for cloud() at each call and keeps no reference, since tests restart the app and
    // connect other backends in between.
    DatabaseReference node(const std::string& key) {
        return cloud().database.root().child("users").child(id).child(key);
    }
    // Goes past the app, so a value seen here has reached the server and isn't just held on the
    // device.
    Json onServer(const std::string& key) { return other.read(mum, {"users", id, key}); }
    void writeElsewhere(const std::string& key, const Json& value) {
        other.write(mum, {{{"users", id, key}, value}});
    }

    // The order of these members counts: the app needs the server's address, the account is made
    // through the app, and the other device can sign in only once that account exists.
    ServerProcess server;
    App app{{server.address}};
    const std::string id = app.answer(cloud().auth.createUser("mum@example.org", "secret1"))->id;
    RemoteCloud other{server.address};
    // Comes from a sign-in of its own, so this token still works after a test has signed the app
    // out.
    const CloudCaller mum{other.signIn({}, {CloudCredential::password, "secret1", "mum@example.org"}).token};
    // Declared last and therefore destroyed first, while the app that it listens to still exists.
    Object listener;
};

/// A server's backend that counts questions for news, and can leave a write hanging.
struct Watched : RemoteCloud {
    using RemoteCloud::RemoteCloud;

    CloudNews news(const CloudCaller& caller, const CloudQuestion& question) override {
        // A question that may not wait adds nothing, so the counter shows how often the app has
        // asked the server to hold a question until there is news.
        questionsKept += question.mayWait;
        return RemoteCloud::news(caller, question);
    }
    void write(const CloudCaller& caller, const CloudChanges& changes) override {
        // Looks at the first change only, so there must be one. The wait ends when the test clears
        // isHanging or the caller gives up, and in both cases the write is then passed on.
        while (changes[0].second == "hangs" && isHanging && !caller.givenUp.stop_requested())
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        RemoteCloud::write(caller, changes);
    }

    bool replace(const CloudCaller& caller, const CloudPath& path, const std::string& fingerprint,
                 const Json& value) override {
        // While the filter is off, && stops before the counter. While it is on, the increased
        // count is never zero, so each attempt is counted and then fails. Reads, calls and news
        // still get through.
        if (isFiltered && ++savesStopped) throw CloudError(Offline, "a filter answers");
        return RemoteCloud::replace(caller, path, fingerprint, value);
    }

    // Atomic because a request can be held in write() while the test goes on and changes or reads
    // these.
    std::atomic<int> questionsKept = 0, savesStopped = 0;
    std::atomic<bool> isFiltered = false;
    std::atomic<bool> isHanging = true;
};

}  // namespace

TEST_CASE_FIXTURE(Family, "a listener hears another device without asking again and again") {
    const auto backend = std::make_shared<Watched>(server.address);
    cloud().connect(backend);
    std::string heard;
    node("stars").listen(listener, [&](auto& told) { heard += told.value.dump() + " "; });
    // Waits until the question is on its way. Otherwise the changes below could come before it,
    // and the count would prove nothing.
    REQUIRE(app.until([&] { return backend->questionsKept == 1; }));
    // Ten changes to a node that nobody listens to, with a hundred frames in between, must not
    // make the app ask anew.
    for (int i = 0; i < 10; ++i) {
        writeElsewhere("name", i);
        for (int frame = 0; frame < 10; ++frame) app.frame();
    }
    CHECK(backend->questionsKept == 1);
    writeElsewhere("stars", 3);
    CHECK(app.until([&] { return heard == "null 3 "; }));

    // The restart cuts off the question that was waiting. The text is compared as a whole, so 4
    // has to arrive and 3 must not be told a second time.
    server.kill();
    server.start();
    writeElsewhere("stars", 4);
    CHECK(app.until([&] { return heard == "null 3 4 "; }));
}

TEST_CASE_FIXTURE(Family,
                  "what is written while the server is away gets there, in order and after a restart") {
    std::string connection;
    cloud().database.connected().listen(listener, [&](auto& told) { connection += told.rawJson() + " "; });
    REQUIRE(app.until([&] { return connection == "true "; }));
    server.kill();
    CHECK(app.until([&] { return connection == "true false "; }));
    // Two values for one node: if they were sent in the wrong order, the server would end up with
    // 1.
    node("stars").set(1);
    node("stars").set(2);
    // Unlike a write, a call isn't kept for later: it fails while the server is away.
    CHECK(app.error(cloud().call("hasPinCode")) == Offline);

    app.restart();
    CHECK(app.answer(cloud().checkDependencies()) == Cloud::DependencyStatus::Available);
    node("name").set("Mum");
    // The token is taken before signing out, to ask at the end whether the server has ended this
    // session too.
    CloudSession session = saves().load<CloudSession>("session.json").value();
    cloud().auth.signOut();
    REQUIRE(app.until([&] { return std::filesystem::exists(files().folder() / "outbox.json"); }));
    app.restart();
    server.start();
    // The outbox file disappears once nothing is left to send, so the checks after this see the
    // final state.
    CHECK(app.until([&] { return !saves().exists("outbox.json"); }));
    CHECK(cloud().isConnected());
    CHECK(onServer("stars") == 2);
    CHECK(onServer("name") == "Mum");
    // Signing out also happened while the server was away. It has to be delivered, but after the
    // writes, which needed the session.
    CHECK_THROWS_WITH(other.read({session.token}, {"users", id}), "the session has ended");
}

TEST_CASE_FIXTURE(Family, "a server that was started with other data signs nobody out, and loses nothing") {
    node("stars").set(1);
    REQUIRE(app.until([&] { return onServer("stars") == 1; }));
    // Moves the server's database to `away` and puts the one from `back` in its place. The server
    // is stopped meanwhile, and the -wal and -shm files go along because SQLite may keep committed
    // data outside the main file. The old files leave first, or the new ones would overwrite them.
    // Missing files are skipped: in the first swap `wrong` is empty, so the server starts without
    // a database.
    const auto swapData = [&](const std::filesystem::path& away, const std::filesystem::path& back) {
        server.kill();
        for (const auto& [from, to] :
             {std::pair(server.folder.path, away), std::pair(back, server.folder.path)})
            for (const char* part : {"cloud.sqlite", "cloud.sqlite-wal", "cloud.sqlite-shm"})
                if (std::filesystem::exists(from / part)) std::filesystem::rename(from / part, to / part);
        server.start();
    };
    const TemporaryFolder right, wrong;
    swapData(right.path, wrong.path);
    CHECK(app.until([&] { return cloud().isOtherService(); }));
    // Written while the wrong data is in place: it has to be held back, survive the restart below
    // and arrive once the right data is back.
    node("stars").set(2);
    CHECK(app.error(cloud().call("hasPinCode")) == Offline);
    app.restart();
    CHECK(app.until([&] { return cloud().isOtherService(); }));
    CHECK_FALSE(cloud().isConnected());

    swapData(wrong.path, right.path);
    CHECK(app.until([&] { return onServer("stars") == 2; }));
    // The wrong server didn't know this session. Had the app taken that for a sign-out, there
    // would be no current user here.
    CHECK(cloud().auth.currentUser()->id == id);
    CHECK_FALSE(cloud().isOtherService());
}

TEST_CASE_FIXTURE(Family, "a request that hangs holds up only what must follow it, and no frame") {
    const auto backend = std::make_shared<Watched>(server.address);
    cloud().connect(backend);
    // Both go to the same node, so the second may not overtake the first. The write to another
    // node and the call below have to be answered while the first still hangs.
    const auto hanging = node("stars").set("hangs"), behind = node("stars").set(2);
    app.answer(node("name").set("Mum"));
    app.answer(cloud().call("hasPinCode"));
    // The inner parentheses turn the condition into one bool, since doctest can't take an
    // expression with || apart.
    CHECK_FALSE((hanging.isFinished() || behind.isFinished()));
    backend->isHanging = false;
    app.answer(behind);
    CHECK(onServer("stars") == 2);
}

TEST_CASE_FIXTURE(Family, "what a filter on the way stops is sent ever more rarely, and adults can be told") {
    const auto backend = std::make_shared<Watched>(server.address);
    cloud().connect(backend);
    backend->isFiltered = true;
    const auto save = node("stars").transact([](const Json&) { return Json(7); });
    REQUIRE(app.until([&] { return cloud().isObstructed(); }));
    // The count is exact: eight attempts have been stopped by the time the app reports the
    // obstruction. Retries that came faster could already have passed eight.
    CHECK(backend->savesStopped == 8);
    app.answer(node("name").get());
    backend->isFiltered = false;
    // The same save goes through once the filter is gone, without the test writing again.
    app.answer(save);
    CHECK(onServer("stars") == 7);
    CHECK_FALSE(cloud().isObstructed());
}

TEST_CASE_FIXTURE(Family, "a server that doesn't answer at the start is given up on, and used once it does") {
    server.freeze(true);
    app.restart();
    const auto impatient = std::make_shared<RemoteCloud>(server.address);
    // Limits how long a request to the frozen server is waited for. The call then ends as Offline,
    // while the write stays pending and arrives after the thaw.
    impatient->timeOut = 1.5;
    cloud().connect(impatient);
    const auto write = node("stars").set(5);
    CHECK(app.error(cloud().call("hasPinCode")) == Offline);
    CHECK_FALSE((cloud().isConnected() || write.isFinished()));
    server.freeze(false);
    app.answer(write);
    CHECK(onServer("stars") == 5);
}

TEST_CASE_FIXTURE(Family, "a transaction loses nothing that another device writes meanwhile") {
    int runs = 0;
    const auto merging = node("stars").transact([&](Json stars) {
        // Writes in the middle of the first run only. That run saw null, so its result no longer
        // fits what the server holds, and the function runs again with {"there": 1}. The second
        // run adds "here", which gives both keys and two runs.
        if (++runs == 1) writeElsewhere("stars", {{"there", 1}});
        stars["here"] = 2;
        return std::make_optional(stars);
    });
    // Returning nothing leaves the node as it is, but the transaction still answers with the value
    // it saw, here the merged one.
    const auto left = node("stars").transact([](auto&) { return std::nullopt; });
    // Both transactions are still open at this point and must finish under the session they began
    // with. The one started after signing out is denied.
    cloud().auth.signOut();
    CHECK(app.answer(merging).value == Json{{"there", 1}, {"here", 2}});
    CHECK(app.answer(left).value == Json{{"here", 2}, {"there", 1}});
    CHECK(runs == 2);
    CHECK(app.error(node("stars").transact([](auto&) { return std::make_optional(Json(1)); })) ==
          PermissionDenied);
}

TEST_CASE_FIXTURE(Family, "the server notices a change in a node, around it, and by another program") {
    // A second service on the server's own database file: its writes don't pass through the server
    // process.
    LocalCloud otherProgram(server.file, kelvaroProject());
    const CloudPath stars{"users", id, "stars"};
    // The three cases in order: a write below the node, one to the node above it, and one that
    // goes straight to the file.
    const std::function<void()> changes[] = {
        [&] {
            other.write(mum, {{{"users", id, "stars", "red"}, 1}});
        },
        [&] {
            other.write(mum, {{{"users", id}, {{"stars", 2}}}});
        },
        [&] {
            otherProgram.write(mum, {{stars, 3}});
        },
    };
    for (auto& change : changes) {
        const std::string before = other.news(mum, {{{stars}}}).nodes.at(0).fingerprint;
        change();
        // The fingerprint was taken just before the change, so replacing must report false and
        // leave the newer value alone.
        CHECK_FALSE(other.replace(mum, stars, before, 0));
    }
}

TEST_CASE("who waits is called once for what changes in a node or around it, and for nothing else") {
    // "bc" begins with "b" but is another name, so a change in a/b must not wake who waits for
    // a/bc. With `one` = a/b and `other` = e, the expected calls are 1, 1, 1, 1, 0, 1.
    const std::vector<CloudPath> nodes{{"a"},           {"a", "b"},  {"a", "b", "c"},
                                       {"a", "b", "d"}, {"a", "bc"}, {"e"}};
    for (const CloudPath& one : nodes)
        for (const CloudPath& other : nodes) {
            WaitingRoom room;
            std::vector<int> calls(nodes.size()), expected;
            for (std::size_t i = 0; i < nodes.size(); ++i) {
                // Each waiter names its node twice, and below the changes name `one` twice and are
                // announced twice. Still nobody may be called more than once.
                room.wait(room.enter({nodes[i], nodes[i]}), [&, i] { ++calls[i]; });
                expected.push_back(std::ranges::any_of(std::array{one, other}, [&](const CloudPath& path) {
                    return isWithin(path, nodes[i]) || isWithin(nodes[i], path);
                }));
            }
            for (int change = 0; change < 2; ++change) room.callFor({one, other, one});
            CHECK(calls == expected);
        }
}

TEST_CASE_FIXTURE(Family, "a device is signed out when its account is deleted elsewhere") {
    bool isTold = false;
    cloud().auth.onSessionEnded.connect(listener, [&] { isTold = true; });
    for (int frame = 0; frame < 50; ++frame) app.frame();
    other.deleteUser(mum);
    CHECK(app.until([&] { return isTold; }));
    // The sign-out has to be stored as well, or the restarted app would bring the deleted user
    // back.
    app.restart();
    CHECK_FALSE(cloud().auth.currentUser());
}

TEST_CASE_FIXTURE(Family, "the server goes by its own clock, and a web request reaches its functions") {
    // A device whose clock stands at 2001. If the server believed it, the token's times would be
    // wrong and the check below would not find it valid.
    const CloudCaller longAgo{mum.session, *DateTime::parse("2001-01-01")};
    const std::string token = other.call(longAgo, "createUserToken", {{"uid", id}}).at("token");
    // The date in the news is the server's: it has to lie within ten minutes of the app's time,
    // not in 2001.
    CHECK(std::abs(other.news(longAgo, {}).date.secondsSince(cloud().now())) < 600);

    WebRequest check{.url = cloud().functionsAddress() + "verifyToken",
                     .method = "POST",
                     .body = Json{{"data", {{"token", token}}}}.dump()};
    const WebResponse response = app.answer(sendWebRequest(check));
    CHECK(response.result == WebResponse::Result::Success);
    CHECK(Json::parse(response.text).at("valid") == true);
    CHECK(app.answer(sendWebRequest({server.address + "/nothing"})).result ==
          WebResponse::Result::ProtocolError);
    CHECK(app.answer(sendWebRequest({"http://example.org"})).error == "plain HTTP is for loopback only");

    server.kill();
    CHECK(app.answer(sendWebRequest(check)).result == WebResponse::Result::ConnectionError);
    const LogCount logged;
    // Looks in the app's log and in the server's for the tokens, the password and the start of the
    // address, after requests that worked and one that failed.
    for (const std::string& secret : {token, mum.session, std::string("secret1"), std::string("mum@")})
        CHECK((logged.of(secret) == 0 && server.log().find(secret) == std::string::npos));
}

TEST_CASE("what is done to a service is refused where there is none, and founds none") {
    const TemporaryFolder folder;
    // Like a mistyped file name. Each wish has to fail without creating a database there, so the
    // folder must still be empty at the end.
    const std::string wrong = folder.path / "clod.sqlite";
    for (const char* wish : {"--delete", "--moderator", "--no-moderator", "--backup"})
        CHECK_THROWS_WITH(ServerProcess({"--file", wrong, wish, "mum@example.org"}),
                          doctest::Contains("there is no service in"));
    CHECK(std::filesystem::is_empty(folder.path));
}

TEST_CASE("beyond loopback there is only HTTPS, with a certificate that is trusted") {
    for (const char* address : {"http://example.org", "http://127.0.0.1.example.org",
                                "http://127.0.0.1@example.org", "ftp://127.0.0.1"})
        CHECK_THROWS_AS(RemoteCloud{address}, CloudError);
    CHECK_THROWS_WITH(ServerProcess({"--listen", "192.0.2.1"}), doctest::Contains("it takes a certificate"));

    const Certificate certificate, another;
    const ServerProcess server(certificate.serverArguments());
    // The one combination that works: the right address and the right certificate. The next three
    // fail for having no certificate to go by, another one, and a host name that isn't the one in
    // the server's address.
    CHECK_NOTHROW(RemoteCloud(server.address, certificate.file).news({}, {}));
    CHECK_THROWS_AS(RemoteCloud(server.address).news({}, {}), CloudError);
    CHECK_THROWS_AS(RemoteCloud(server.address, another.file).news({}, {}), CloudError);
    CHECK_THROWS_AS(RemoteCloud("https://localhost:" + server.port(), certificate.file).news({}, {}),
                    CloudError);

    App app({server.address});
    // The app is given no certificate, and has to tell this case apart from a server that is
    // merely away.
    CHECK(app.until([] { return cloud().isUntrusted(); }));
    CHECK_FALSE(cloud().isConnected());

    // What was said can't be read by whoever gets hold of the key later.
    const Certificate rsa("rsa:2048");
    const ServerProcess withRsa(rsa.serverArguments());
    // Both suites use an RSA certificate and differ in the key exchange: ECDHE makes a fresh key
    // for each connection, the other encrypts the secret with the server's lasting key. TLS 1.2 is
    // forced because the suites of TLS 1.3 no longer name the exchange. The first check also shows
    // that openssl runs and reaches the server, so the failure of the second comes from the suite.
    const auto agrees = [&](const char* ciphers) {
        const std::string command = fmt::format(
            "openssl s_client -connect 127.0.0.1:{} -tls1_2 -cipher {} </dev/null >/dev/null 2>&1",
            withRsa.port(), ciphers);
        return std::system(command.c_str()) == 0;
    };
    CHECK(agrees("ECDHE-RSA-AES256-GCM-SHA384"));
    CHECK_FALSE(agrees("AES256-GCM-SHA384"));
}

TEST_CASE("one address can't keep the server busy with greetings, and a school's tablets may start at once") {
    const Certificate certificate;
    const ServerProcess server(certificate.serverArguments());
    // The connection sends nothing. A server that is willing to wait for a greeting leaves it
    // open, so an end within 100 ms means that the address was refused.
    const auto isTurnedAway = [&](in_addr_t from) {
        const RawConnection line(server.port(), from);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return line.hasEnded();
    };
    constexpr in_addr_t school = INADDR_LOOPBACK + 1, stranger = INADDR_LOOPBACK + 2;
    // Each connection is closed as soon as it is made. Nine hundred in a row from one address
    // still have to be allowed.
    for (int tablet = 0; tablet < 900; ++tablet) RawConnection(server.port(), school);
    CHECK_FALSE(isTurnedAway(school));
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    bool isStopped = false;
    // Goes on in bursts until the stranger is refused, or for 30 seconds at most, so that the test
    // ends either way.
    while (!isStopped && std::chrono::steady_clock::now() < end) {
        for (int line = 0; line < 1'500; ++line) RawConnection(server.port(), stranger);
        isStopped = isTurnedAway(stranger);
    }
    CHECK(isStopped);
    // The refusal counts for the stranger's address alone.
    CHECK_FALSE(isTurnedAway(school));
}

TEST_CASE("a renewed certificate is taken up at once, but not before its key has come too") {
    const Certificate certificate, renewed;
    ServerProcess server(certificate.serverArguments());
    server.kill();
    server.start();  // at a port that stays
    // The file itself is overwritten below, so a copy is needed to go on trusting the old
    // certificate.
    const std::string old = certificate.folder.path / "old.pem";
    std::filesystem::copy_file(certificate.file, old);
    // The pause gives the running server time to notice the new file, as nothing tells it
    // directly.
    const auto renew = [](const std::string& from, const std::string& to) {
        std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing);
        std::this_thread::sleep_for(std::chrono::milliseconds(1500));
    };
    // Now the new certificate lies beside the old key and they don't fit together, so the server
    // has to keep using the old pair from memory. It may change over only when the key follows.
    renew(renewed.file, certificate.file);
    CHECK_NOTHROW(RemoteCloud(server.address, old).news({}, {}));
    renew(renewed.key, certificate.key);
    CHECK_NOTHROW(RemoteCloud(server.address, renewed.file).news({}, {}));
}

TEST_CASE("what does something each time isn't sent again when a connection that was kept open ends") {
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // Port 0 lets the system pick a free port, which getsockname() then writes back into `place`
    // for the client's address.
    sockaddr_in place{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    REQUIRE(bind(listener, reinterpret_cast<const sockaddr*>(&place), size) == 0);
    REQUIRE(listen(listener, 10) == 0);
    getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
    std::atomic<int> calls = 0, connections = 0;
    const auto serve = [&](int line) {
        // The length has to be exact, here 15 for {"result":true}, or the client couldn't tell
        // where the answer ends and keep the connection.
        constexpr std::string_view answer = "HTTP/1.1 200 OK\r\nContent-Length: 15\r\n\r\n{\"result\":true}";
        char bytes[4096];
        for (ssize_t count = 0; (count = recv(line, bytes, sizeof bytes, 0)) > 0;) {
            const bool isCall = std::string_view(bytes, count).find("/v1/call") != std::string_view::npos;
            // The increased count is never zero, so a call is counted and the line closed without
            // an answer. The client can't know then whether the call was carried out.
            if (isCall && ++calls) break;
            send(line, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
        close(line);
    };
    // Declared before the accepting thread, so these outlive it: that thread adds to the list
    // until it ends.
    std::list<std::jthread> lines;
    std::jthread server([&] {
        for (int line = 0; (line = accept(listener, nullptr, nullptr)) >= 0; ++connections)
            lines.emplace_back(serve, line);
    });
    {
        RemoteCloud client(fmt::format("http://127.0.0.1:{}", ntohs(place.sin_port)));
        for (int time = 0; time < 3; ++time) CHECK(client.read({}, {}) == true);
        // Three reads over one connection show that it is kept open, so the call below goes out on
        // a used one. Sending it again would make `calls` 2.
        CHECK(connections == 1);
        CHECK_THROWS_AS(client.call({}, "createNewBeat", {}), CloudError);
        CHECK(client.read({}, {}) == true);
        CHECK(calls == 1);
    }
    // Makes accept() fail, which ends the loop. The socket is closed only after the thread has
    // joined, so that its number can't be reused under a running accept(). The client is gone by
    // now, so the lines end too.
    shutdown(listener, SHUT_RDWR);
    server.join();
    close(listener);
}

TEST_CASE("an answer that names nobody signs nobody in") {
    const LoopbackPort port;
    // The answer has an email and a token but no id for the user. On leaving the test, the jthread
    // asks the loop to stop and joins it.
    const std::jthread provider([&](const std::stop_token& stop) {
        while (!stop.stop_requested())
            port.receive(
                [](auto&) { return R"({"result":{"user":{"email":"x@example.org"},"token":"x"}})"; });
    });
    CHECK_THROWS_WITH(RemoteCloud(port.address()).signIn({}, {}), "the server's answer can't be understood");
}

TEST_CASE_FIXTURE(Family, "a backup made while the server runs holds everything") {
    writeElsewhere("stars", 7);
    const auto copy = server.folder.path / "copy.sqlite";
    // It throws even when the backup succeeds, so whether the copy is good shows only in the
    // server started from it. There mum's old token has to work, which means that the sessions are
    // in the copy too.
    CHECK_THROWS(ServerProcess({"--file", server.file, "--backup", copy}));  // it ends without listening
    const ServerProcess restored({"--file", copy});
    CHECK(RemoteCloud(restored.address).read(mum, {"users", id, "stars"}) == 7);

    // Small copies make no room, however full the disk is.
    const auto nights = server.folder.path / "nights";
    std::filesystem::create_directory(nights);
    // Makes thirty files, numbered 10 to 39. With the new backup there must be 31 afterwards, so
    // none may have been removed.
    for (int night = 10; night < 40; ++night)
        std::ofstream(nights / ("2020-01-" + std::to_string(night) + ".sqlite")) << "small";
    CHECK_THROWS(ServerProcess({"--file", server.file, "--backup", nights}));
    CHECK(std::ranges::distance(std::filesystem::directory_iterator(nights)) == 31);
}

TEST_CASE("whoever brings most waits longest, and who is held back keeps their place") {
    Turns<int> turns;
    for (const int job : {1, 2, 3}) turns.add("busy", job);
    turns.add("calm", 4);
    turns.add("quiet", 5);
    std::vector<int> order;
    while (const auto turn = turns.next()) order.push_back(turn->what);
    // "busy" gets one turn with 1 and then goes behind "calm" and "quiet". Only after 4 and 5 do
    // its remaining jobs 2 and 3 follow.
    CHECK(order == std::vector{1, 4, 5, 2, 3});

    turns.add("calm", 6);
    turns.add("quiet", 7);
    const auto isNotCalm = [](const std::string& from) { return from != "calm"; };
    CHECK(turns.next(isNotCalm)->what == 7);
    // Job 6 is still there but its sender is held back, so there is no turn, even though the queue
    // isn't empty. Asked without the filter, it comes out next.
    CHECK_FALSE(turns.next(isNotCalm));
    CHECK(turns.next()->what == 6);
    CHECK(turns.count() == 0);
}

TEST_CASE("a server that stops answers what it has begun, and sends the rest away") {
    const LoopbackPort silent;
    const TemporaryFolder folder;
    // Cutting off "http" leaves "://" and the rest, which gives an smtp address. Nothing ever
    // replies at that port, so sending the mail for the password reset hangs.
    ServerProcess server(serverWith({.mail = {"smtp" + silent.address().substr(4)}}, folder));
    std::list<RawConnection> callers;
    const auto ask = [&](const std::string& operation, int nr) {
        const std::string body = fmt::format(R"({{"email":"{}@example.org","password":"secret1"}})", nr);
        // Each number gets its own loopback address, so the requests count as coming from
        // different callers.
        callers.emplace_back(server.port(), INADDR_LOOPBACK + unsigned(nr))
            .send(fmt::format("POST /v1/{} HTTP/1.1\r\nHost: x\r\nContent-Length: {}\r\n\r\n{}", operation,
                              body.size(), body));
    };
    for (int nr = 0; nr < 60; ++nr) ask("createUser", nr);
    ask("sendPasswordReset", 0);
    // Waits for the first answer, so that the server is in the midst of its work when it is told
    // to stop.
    REQUIRE(callers.front().status() == 200);
    const auto began = std::chrono::steady_clock::now();
    CHECK(server.kill(SIGTERM) == 0);
    // Holds although the mail never gets through: stopping may not wait for it without limit.
    CHECK(std::chrono::steady_clock::now() - began < std::chrono::seconds(7));
    std::map<int, int> answers;
    for (const RawConnection& caller : callers) ++answers[caller.status()];
    CHECK(answers[503] > 30);
    // There are 61 callers. At least 60 have to get a proper 200 or 503, which leaves room for one
    // that ends otherwise, such as the reset that hangs.
    CHECK(answers[200] + answers[503] >= 60);
}

TEST_CASE("oversized, cut and made-up requests are refused, and the server goes on") {
    {
        const ServerProcess server;
        const RawConnection silent(server.port()), boastful(server.port()), endless(server.port());
        // Announces ten bytes and sends one, so the server is left waiting for the rest while the
        // other requests are handled.
        silent.send("POST /v1/read HTTP/1.1\r\nContent-Length: 10\r\n\r\n{");
        // No body follows: the announced length alone has to be enough for the refusal.
        boastful.send("POST /v1/read HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\n");
        CHECK(boastful.status() == 413);
        // Chunked requests don't say their size ahead. The chunk is 300000 in hexadecimal, about
        // 3.1 million bytes, so the limit has to apply to what arrives as well.
        endless.send("POST /v1/read HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n300000\r\n" +
                     std::string(0x300000, ' ') + "\r\n0\r\n\r\n");
        CHECK(endless.status() == 413);

        // The room that large ones share is given back. `silent` keeps the caller known.
        const std::string large(1'000'000, ' ');
        // Forty bodies of a million bytes each. Blanks aren't JSON, so each gets 400; if room were
        // lost with each one, a later request would get another answer.
        for (int nr = 0; nr < 40; ++nr) {
            const RawConnection plain(server.port());
            plain.send("POST /v1/read HTTP/1.1\r\nContent-Length: 1000000\r\n\r\n" + large);
            REQUIRE(plain.status() == 400);
        }

        // A proxy in between might split these in another place.
        const char* const lengths[] = {"Content-Length: 2\r\nContent-Length: 40\r\n",
                                       "Content-Length: 2\r\nTransfer-Encoding: chunked\r\n"};
        // The body {} fits the length of 2, but the second header says otherwise. The server may
        // not choose between them and has to refuse.
        for (const std::string length : lengths) {
            const RawConnection twofold(server.port());
            twofold.send("POST /v1/read HTTP/1.1\r\nHost: x\r\n" + length + "\r\n{}");
            CHECK(twofold.status() == 400);
        }
    }
    // A fixed seed makes the same requests in each run. The callback lets it go on while fewer
    // than 400 have been sent.
    CHECK_NOTHROW(pesterServer(/*seed=*/1, [](long sent) { return sent < 400; }));
}
