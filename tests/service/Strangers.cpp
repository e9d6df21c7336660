#include "tests/service/Strangers.h"

#include <fmt/format.h>
#include <sys/resource.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <iostream>
#include <list>
#include <thread>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/web/LoopbackPort.h"
#include "engine/cloud/web/RemoteCloud.h"
#include "engine/core/JsonText.h"
#include "service/store/LocalAccounts.h"
#include "tests/ServerProcess.h"
#include "tests/service/RawConnection.h"
#include "tests/service/ServerWith.h"

using namespace engine;
using namespace Kelvaro::Backend;

namespace {

using Clock = std::chrono::steady_clock;

double secondsSince(Clock::time_point then) {
    return std::chrono::duration<double>(Clock::now() - then).count();
}

std::string repeated(const std::string& text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
}

std::string keys(int count, const std::string& beginning = "k") {
    std::string all;
    for (int i = 0; i < count; ++i) all += fmt::format("{}\"{}{}\":1", i ? "," : "", beginning, i);
    return "{" + all + "}";
}

/// Changes that set so many nodes in this one.
std::string changesIn(const std::string& path, int count, const std::string& beginning = "k") {
    std::string all;
    for (int i = 0; i < count; ++i)
        all += fmt::format(R"({}[[{},"{}{}"],1])", i ? "," : "", path, beginning, i);
    return all;
}

/// Another text each time.
std::string madeUp() { return std::to_string(Clock::now().time_since_epoch().count()); }

/// An account at a real server, by its session.
struct Account {
    explicit Account(LocalAccounts& accounts)
        : id(accounts.create("", DateTime())),
          session(accounts.beginSession(id, DateTime(std::chrono::system_clock::now()))) {}

    const std::string id, session;
};

class Stranger {
public:
    Stranger(const ServerProcess& server, LocalAccounts& accounts) : port_(server.port()), own_(accounts) {}

    const std::string& id() const { return own_.id; }

    /// Each time as another copy of the app.
    std::string head(const std::string& operation, std::size_t length) const {
        return fmt::format(
            "POST {} HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer {}\r\nKelvaro-Copy: {}\r\n"
            "Content-Length: {}\r\n\r\n",
            operation, own_.session, madeUp(), length);
    }
    int ask(const std::string& operation, const std::string& body) const {
        const RawConnection line(port_, address);
        line.send(head(operation, body.size()) + body);
        return line.status();
    }
    int call(const std::string& function, const Json& data) const {
        return ask("/v1/call", jsonText({{"function", function}, {"data", data}}));
    }
    int write(const std::string& node, const std::string& json) const {
        return ask("/v1/write", fmt::format(R"({{"changes":[[["users","{}","{}"],{}]]}})", id(), node, json));
    }
    /// Keeps the connection, with what has been said on it. They come from a few addresses in turn.
    void begin(const std::string& bytes) {
        constexpr int addresses = 3;
        try {
            auto line = std::make_unique<RawConnection>(port_, address + begun_++ % addresses);
            line->send(bytes);
            const std::lock_guard lock(mutex_);
            open_.push_back(std::move(line));
        } catch (const std::exception&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    void sayOnAll(const std::string& bytes) {
        const std::lock_guard lock(mutex_);
        for (auto& line : open_) line->send(bytes);
    }
    std::size_t openLines() {
        const std::lock_guard lock(mutex_);
        return open_.size();
    }
    void forgetEndedLines() {
        const std::lock_guard lock(mutex_);
        std::erase_if(open_, [](auto& line) { return line->hasEnded(); });
    }

private:
    static constexpr in_addr_t address = INADDR_LOOPBACK + 66;

    const std::string port_;
    const Account own_;
    std::atomic<int> begun_ = 0;
    std::mutex mutex_;
    std::list<std::unique_ptr<RawConnection>> open_;
};

/// Opens so many lines, and then adds a byte to each now and then.
void keepOpen(Stranger& stranger, std::size_t lines, const std::string& beginning) {
    if (stranger.openLines() < lines) return stranger.begin(beginning);
    std::this_thread::sleep_for(std::chrono::seconds(1));
    stranger.sayOnAll("x");
    stranger.forgetEndedLines();
}

/// Asks on so many lines, and takes no answer.
void askAndLeave(Stranger& stranger, std::size_t lines, const std::string& operation,
                 const std::string& body) {
    if (stranger.openLines() < lines) return stranger.begin(stranger.head(operation, body.size()) + body);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    stranger.forgetEndedLines();
}

/// Asks about a node a hundred times, on so many lines.
void waitFor(Stranger& stranger, std::size_t lines, const std::string& path, const std::string& fingerprint) {
    const std::string node = fmt::format(R"({{"path":{},"fingerprint":"{}"}})", path, fingerprint);
    askAndLeave(
        stranger, lines, "/v1/news",
        fmt::format(R"({{"nodes":[{}{}],"version":-1,"mayWait":true}})", repeated(node + ",", 99), node));
}

struct Attack {
    const char* name;
    std::function<void(Stranger&)> prepare;
    std::function<void(Stranger&, int)> act;  // by one of several hands, again and again
};

const std::vector<Attack>& attacks() {
    static const std::vector<Attack> all{
        {"empty objects",
         {},
         [](auto& stranger, int) { stranger.ask("/v1/read", "[" + repeated("{},", 600'000) + "{}]"); }},
        {"many values",
         {},
         [](auto& stranger, int hand) {
             stranger.write(fmt::format("many{}", hand),
                            fmt::format("[{}{}]", repeated("1,", 49'000), madeUp()));
         }},
        {"wide values",
         {},
         [](auto& stranger, int hand) {
             stranger.write(fmt::format("wide{}", hand), "[" + repeated(keys(4'900) + ",", 9) + "{}]");
         }},
        {"long keys",
         {},
         [](auto& stranger, int hand) {
             stranger.write(
                 fmt::format("long{}", hand),
                 fmt::format(R"({{"{}":[{}{}]}})", std::string(900, 'k'), repeated("1,", 15'000), madeUp()));
         }},
        {"small values beside large texts",
         [](auto& stranger) {
             for (int i = 0; i < 30; ++i)
                 stranger.write(fmt::format("text{}", i), '"' + std::string(1'900'000, 'x') + '"');
         },
         [](auto& stranger, int hand) {
             const auto digit = Clock::now().time_since_epoch().count() % 10;
             stranger.write(fmt::format("text{}x", hand),
                            fmt::format("[{}1]", repeated(fmt::format("{},", digit), 15'000)));
         }},
        {"all the room that there is",
         {},
         [](auto& stranger, int) {
             stranger.write(fmt::format("text{}", Clock::now().time_since_epoch().count()),
                            '"' + std::string(1'900'000, 'x') + '"');
         }},
        {"thousands of nodes that come and go",
         {},
         [](auto& stranger, int hand) {
             const std::string nodes = keys(4'000, fmt::format("hand{}-", hand));
             for (const std::string& value : {nodes, std::string("null")})
                 stranger.ask("/v1/write",
                              fmt::format(R"({{"changes":[[["users","{}"],{}]]}})", stranger.id(), value));
         }},
        {"a large node asked for a hundred times",
         [](auto& stranger) {
             stranger.write("large", "[" + repeated("\"" + std::string(30, '1') + "\",", 49'000) + "1]");
         },
         [](auto& stranger, int) {
             const std::string node =
                 fmt::format(R"({{"path":["users","{}","large"],"fingerprint":""}})", stranger.id());
             stranger.ask("/v1/news", fmt::format(R"({{"nodes":[{}{}],"version":-1,"mayWait":false}})",
                                                  repeated(node + ",", 99), node));
         }},
        {"all that an account keeps",
         [](auto& stranger) {
             for (int i = 0; i < 150; ++i)
                 stranger.write(fmt::format("part{}", i), "[" + repeated("\"1234567\",", 20'000) + "1]");
         },
         [](auto& stranger, int) {
             stranger.ask("/v1/read", fmt::format(R"({{"path":["users","{}"]}})", stranger.id()));
         }},
        {"tunes full of objects and keys",
         [](auto& stranger) {
             for (int i = 0; i < 60; ++i)
                 stranger.call(
                     "createNewBeat",
                     {{"beat",
                       i % 2 ? R"({"charactersInOrder":[1],"clips":[)" + repeated("{},", 60'000) + "{}]}"
                             : R"({"charactersInOrder":[1],"clips":[],"x":)" + keys(18'000) + "}"}});
         },
         [](auto& stranger, int) {
             stranger.call("createNewBeat",
                           {{"beat", R"({"charactersInOrder":[1],"clips":[],"x":)" + keys(18'000) + "}"}});
             stranger.call("getAllBeatsByStatus", {{"status", "published"}, {"page", 1}});
         }},
        {"a student's endless name",
         {},
         [](auto& stranger, int) {
             stranger.call("getLoginInformationForUser",
                           {{"userName", std::string(1'900'000, 'E')}, {"password", "secret"}});
         }},
        {"passcodes",
         {},
         [](auto& stranger, int) {
             stranger.call("updateUserData", {{"accountData", {{"pinCode", "1234"}}}});
         }},
        {"passwords",
         {},
         [](auto& stranger, int) {
             stranger.ask(
                 "/v1/signIn",
                 fmt::format(R"({{"providerId":"password","secret":"guess","email":"{}@example.org"}})",
                             madeUp()));
         }},
        {"sign-ups",
         {},
         [](auto& stranger, int) {
             stranger.ask("/v1/createUser",
                          fmt::format(R"({{"email":"{}@example.org","password":"secret1"}})", madeUp()));
         }},
        {"reset mails",
         {},
         [](auto& stranger, int) {
             stranger.ask("/v1/sendPasswordReset", fmt::format(R"({{"email":"{}@example.org"}})", madeUp()));
         }},
        {"unfinished large requests",
         {},
         [](auto& stranger, int) {
             keepOpen(stranger, 100, stranger.head("/v1/write", 2'000'000) + std::string(1'900'000, ' '));
         }},
        {"large answers that nobody takes",
         [](auto& stranger) {
             for (int i = 0; i < 7; ++i)
                 stranger.write(fmt::format("text{}", i), '"' + std::string(2'000'000, 'x') + '"');
         },
         [](auto& stranger, int) {
             askAndLeave(stranger, 300, "/v1/read",
                         fmt::format(R"({{"path":["users","{}"]}})", stranger.id()));
         }},
        {"half-sent heads",
         {},
         [](auto& stranger, int) { keepOpen(stranger, 4'500, "POST /v1/read HTTP/1.1\r\nHost: "); }},
        {"questions that wait",
         {},
         [](auto& stranger, int) {
             waitFor(stranger, 4'500, fmt::format(R"(["users","{}","none"])", stranger.id()), "");
         }},
        {"a thousand changes in what questions wait for",
         {},
         [](auto& stranger, int hand) {
             constexpr std::size_t lines = 3'300;
             const std::string node = fmt::format(R"("users","{}","none")", stranger.id());
             if (hand > 0 || stranger.openLines() < lines)
                 return waitFor(stranger, lines, "[" + node + "]", fingerprintOf(nullptr));
             stranger.ask("/v1/write",
                          fmt::format(R"({{"changes":[{},[[{}],null]]}})", changesIn(node, 999), node));
         }},
        {"a large group deleted beside thousands of others",
         [](auto& stranger) {
             const std::string groups = fmt::format(R"("users-groupMembers","{}")", stranger.id());
             const auto writeThousand = [&](const std::string& path, const std::string& beginning) {
                 stranger.ask("/v1/write",
                              fmt::format(R"({{"changes":[{}]}})", changesIn(path, 1'000, beginning)));
             };
             for (int part = 0; part < 24; ++part) {
                 writeThousand(groups, fmt::format("group{}-", part));
                 for (const char* group : {R"(,"large")", R"(,"other")"})
                     writeThousand(groups + group, fmt::format("child{}-", part));
             }
             // More than can be deleted at once, so that it can be asked for again.
             for (int part = 24; part < 29; ++part)
                 writeThousand(groups + R"(,"large")", fmt::format("child{}-", part));
         },
         [](auto& stranger, int) {
             stranger.call("deletePlayerGroup", {{"groupId", "large"}});
         }},
        {"questions about what everybody changes",
         {},
         [](auto& stranger, int) { waitFor(stranger, 4'500, R"(["users"])", "permission denied"); }},
    };
    return all;
}

double megabytes(pid_t process) {
    const std::string status = readFile(fmt::format("/proc/{}/status", process)).value();
    return std::stod(status.substr(status.find("VmHWM:") + 6)) / 1024;
}

/// Saves as the app does and signs in, at another address and each time on a new line. Gives the seconds that
/// the slowest of either took.
double slowestWish(const ServerProcess& server, const CloudSession& family, Clock::time_point end) {
    std::optional<RemoteCloud> service;
    const CloudCaller caller{.session = family.token, .copy = "tablet"};
    const CloudPath node{"users", family.user.id, "userData_fablink"};
    int stars = 0;
    const std::function<void()> wishes[] = {
        [&] {
            const Json before = service->read(caller, node);
            service->replace(caller, node, fingerprintOf(before), {{"userTotalStars", ++stars}});
        },
        [&] {
            service->signIn(caller, {CloudCredential::password, "secret1", family.user.email});
        },
    };
    double slowest = 0;
    while (Clock::now() < end) {
        for (auto& wish : wishes) {
            const auto began = Clock::now();
            service.emplace(server.address);
            try {
                wish();
            } catch (const CloudError& error) {
                std::cout << "  it failed: " << error.what() << '\n';
                slowest = 60;
            }
            slowest = std::max(slowest, secondsSince(began));
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return slowest;
}

bool bears(const Attack& attack, double seconds) {
    constexpr int hands = 16;
    constexpr double longest = 1, mostMegabytes = 400;
    const LoopbackPort silent;
    const TemporaryFolder folder;
    const ServerProcess server(serverWith({.mail = {"smtp" + silent.address().substr(4)}}, folder));
    Sqlite file(server.file);
    LocalAccounts accounts(file);
    const CloudSession family = RemoteCloud(server.address).createUser({}, "mum@example.org", "secret1");
    Stranger stranger(server, accounts);
    if (attack.prepare) attack.prepare(stranger);

    const auto end =
        Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
    std::atomic<int> acts = 0;
    std::vector<std::jthread> threads;
    for (int hand = 0; hand < hands; ++hand)
        threads.emplace_back([&, hand] {
            for (; Clock::now() < end; ++acts) {
                try {
                    attack.act(stranger, hand);
                } catch (const std::exception&) {  // it isn't let in
                    std::this_thread::sleep_for(std::chrono::milliseconds(10));
                }
            }
        });
    const double slowest = slowestWish(server, family, end);
    const double memory = megabytes(server.id());
    const bool isFine = slowest <= longest && memory <= mostMegabytes;
    std::cout << fmt::format("{:<40}{:>8} times  slowest save {:>6.2f} s  memory {:>4.0f} MB{}\n",
                             attack.name, acts.load(), slowest, memory, isFine ? "" : "  TOO MUCH")
              << std::flush;
    return isFine;
}

}  // namespace

bool bearsStrangers(double seconds, const std::string& name) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    bool isFine = true;
    for (const Attack& attack : attacks())
        if (std::string(attack.name).find(name) != std::string::npos)
            isFine &= bears(attack, seconds / double(attacks().size()));
    return isFine;
}
