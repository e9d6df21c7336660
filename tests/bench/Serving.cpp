/*
 * Puts load on real server processes and measures them from outside. First 500 tablets save in
 * turn while each also listens for news, then one family saves while a large school is backed up
 * and deleted, and last an app runs its frames against a frozen server. The accounts are written
 * straight into the server's database file, while the saves go through RemoteCloud as a device's
 * would. Each measurement starts a server of its own, so none finds the records of another.
 */
#include "tests/bench/Serving.h"

#include <sys/resource.h>

#include <atomic>
#include <deque>
#include <functional>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/web/RemoteCloud.h"
#include "engine/files/Records.h"
#include "playerdata/records/PlayerData.h"
#include "service/store/LocalAccounts.h"
#include "tests/ServerProcess.h"
#include "tests/bench/Measure.h"
#include "tests/play.h"
#include "tests/service/Certificate.h"

using namespace engine;
using namespace Kelvaro::Backend;
using namespace std::chrono_literals;

namespace {

constexpr int devices = 500, savesEach = 6;
constexpr auto betweenSaves = 5000ms;

Json playerRecord(int levels) {
    Kelvaro::PData player;
    // Ten levels make a course: level 57 is number 7 of Course5. So 100 levels fill ten courses,
    // and 850 fill 85.
    for (int level = 0; level < levels; ++level)
        player.SetJLevelProgress(fmt::format("Course{}", level / 10), level % 10, {1, 1, 0, 41.37f, 2, 1});
    return Json::parse(toJson(ConvertToOldPlayerData(Kelvaro::UData(), player)));
}

/// Listens to its player all the time, and saves as the app does: it reads, then writes if nobody else has.
class Tablet {
public:
    Tablet(const std::string& address, const std::filesystem::path& certificate, const CloudSession& session)
        : service_(address, certificate),
          caller_{session.token},
          node_{"users-oldPlayers-fablink", session.user.id, "ida"} {}

    void begin(const Json& record) {
        // The record must be there before the first save, which reads it, and it is written before
        // the listener starts.
        service_.write(caller_, {{node_, record}});
        listener_ = std::jthread([this](std::stop_token stop) { listen(stop); });
    }

    /// Gives the milliseconds that it took.
    double save(int stars) {
        const double began = clockMilliseconds(CLOCK_MONOTONIC);
        Json record = service_.read(caller_, node_);
        // Taken before the stars change, as it stands for the record that was read. By it replace
        // can tell whether the server still has that one.
        const std::string fingerprint = fingerprintOf(record);
        record["userTotalStars"] = stars;
        // Each tablet here has a record to itself, so a refusal is an error and isn't tried again.
        if (!service_.replace(caller_, node_, fingerprint, record))
            throw std::runtime_error("a save was refused");
        return clockMilliseconds(CLOCK_MONOTONIC) - began;
    }

private:
    void listen(const std::stop_token& stop) {
        CloudQuestion question{.nodes = {{node_}}, .mayWait = true};
        try {
            // Only an exception ends this loop. Each answer's fingerprints go into the next
            // question, which so tells what this tablet has already seen.
            for (;;)
                for (auto& [place, node] :
                     service_.news({.session = caller_.session, .givenUp = stop}, question).nodes)
                    question.nodes[place].fingerprint = node.fingerprint;
        } catch (const CloudError&) {
            // An error after the stop was asked for is the expected end. Any other leaves the
            // thread, and that ends the whole benchmark.
            if (!stop.stop_requested()) throw;
        }
    }

    // Used by two threads at once: the listener's, and the one that calls save.
    RemoteCloud service_;
    const CloudCaller caller_;
    const CloudPath node_;
    // Must stay the last member: it is destroyed first, which stops and joins the thread while the
    // service and the node that it uses still exist.
    std::jthread listener_;
};

double mostMegabytes(pid_t process) {
    const std::string status = readFile(fmt::format("/proc/{}/status", process)).value();
    // VmHWM is the most memory that the process ever had resident, in kB. The 6 skips the name
    // itself, and stod stops at the unit: "VmHWM: 51200 kB" gives 50.
    return std::stod(status.substr(status.find("VmHWM:") + 6)) / 1024;
}

double processorMilliseconds(pid_t process) {
    // The clock of another process counts the work of all its threads together.
    clockid_t clock{};
    clock_getcpuclockid(process, &clock);
    return clockMilliseconds(clock);
}

void measureManyDevices() {
    const Certificate certificate;
    const ServerProcess server(certificate.serverArguments());
    Sqlite file(server.file);
    LocalAccounts accounts(file);
    // A deque, because a tablet can't be moved: its thread holds a pointer to it. Here the others
    // stay in place when one is added.
    std::deque<Tablet> tablets;
    const Json record = playerRecord(100);
    for (int i = 0; i < devices; ++i) {
        const std::string id = accounts.create("", DateTime());
        const CloudSession session{{id}, accounts.issueToken(LocalAccounts::sessionToken, id, std::nullopt)};
        tablets.emplace_back(server.address, certificate.file, session).begin(record);
    }

    std::vector<double> times(devices * savesEach);
    // A second ahead, so that the threads can be up before the first save is due.
    const auto start = std::chrono::steady_clock::now() + 1s;
    const double workBefore = processorMilliseconds(server.id());
    std::vector<std::jthread> players;
    for (int i = 0; i < devices; ++i)
        players.emplace_back([&, i] {
            for (int save = 0; save < savesEach; ++save) {
                // Spreads the saves evenly, one each 10 ms. Tablet 250 makes its third save 10 +
                // 2.5 = 12.5 s after the start.
                std::this_thread::sleep_until(start + betweenSaves * save + betweenSaves * i / devices);
                // Each save has a place of its own in a vector that no longer grows, so the
                // threads need no lock.
                times[i * savesEach + save] = tablets[i].save(save + 1000);
            }
        });
    // A password's hash takes time and memory of its own.
    for (int i = 0; i < 10; ++i) {
        // One new account every two seconds, the last after 18 s, while the saves go on for about
        // 30.
        std::this_thread::sleep_until(start + i * 2s);
        RemoteCloud(server.address, certificate.file)
            .createUser({}, fmt::format("mum{}@example.org", i), "secret1");
    }
    // Joins all the players; before that the times aren't complete and must not be sorted.
    players.clear();
    std::ranges::sort(times);
    print("server with 500 devices over TLS, the usual save", times[times.size() / 2], "ms", 100);
    print("server with 500 devices over TLS, 99 % of saves within", times[times.size() * 99 / 100], "ms",
          100);
    // Counts all that the server did meanwhile, so listening and the ten new accounts have their
    // share in it.
    print("server with 500 devices over TLS, processor time a save",
          (processorMilliseconds(server.id()) - workBefore) / double(times.size()), "ms", 10);
    print("server with 500 devices over TLS, most memory", mostMegabytes(server.id()), "MB", 200);
}

double millisecondsOf(const std::function<void()>& work) {
    const double began = clockMilliseconds(CLOCK_MONOTONIC);
    work();
    return clockMilliseconds(CLOCK_MONOTONIC) - began;
}

/// Each student has played everything, which makes a record of 95 kB.
void measureLargeSchool() {
    constexpr int students = 1000, levels = 850;
    const ServerProcess server;
    Sqlite file(server.file);
    LocalAccounts accounts(file);
    const std::string school = accounts.create("", DateTime());
    const CloudCaller teacher{accounts.beginSession(school, DateTime(std::chrono::system_clock::now()))};
    RemoteCloud service(server.address);
    const Json record = playerRecord(levels);
    for (int student = 0; student < students; ++student)
        service.write(teacher,
                      {{{"users-oldPlayers-fablink", school, fmt::format("student-{}", student)}, record}});

    service.createUser({}, "mum@example.org", "secret1");
    CloudSession mum;
    const double signIn = millisecondsOf([&] {
        mum = service.signIn({}, {CloudCredential::password, "secret1", "mum@example.org"});
    });
    print("a school of 1000 with complete records, signing in", signIn, "ms", 1000);
    Tablet family(server.address, {}, mum);
    family.begin(record);
    // Does the work on a second thread while this one saves again and again, until the flag says
    // that the work is over. The slowest of these saves shows how far the work holds up a family.
    const auto measure = [&](const std::string& what, const std::function<void()>& work) {
        double slowest = 0;
        std::atomic<bool> isOver = false;
        const std::jthread worker([&] {
            print("a school of 1000 with complete records, " + what, millisecondsOf(work) / 1000, "s", 20);
            isOver = true;
        });
        for (int stars = 0; !isOver; ++stars) slowest = std::max(slowest, family.save(stars));
        print("the slowest save meanwhile", slowest, "ms", 300);
    };
    measure("a backup", [&] { Sqlite(server.file).copyTo(server.folder.path / "copy"); });
    // Comes last, since the backup above is to copy the school while it is still there.
    measure("deleting it", [&] { RemoteCloud(server.address).deleteUser(teacher); });
}

void measureFramesWithoutAnswers() {
    const ServerProcess server;
    server.freeze(true);
    Play play({.cloud = server.address, .drawsEveryFrame = false});
    cloud().holdsFrames = false;
    play.wait(3);
    double longest = 0;
    for (int frame = 0; frame < 300; ++frame) {
        const double began = clockMilliseconds(CLOCK_MONOTONIC);
        // Every 30th frame asks for a place not asked for before, ten in all, and drops the
        // answer. The clock is running, so a request that blocks would show up in the longest
        // frame.
        if (frame % 30 == 0) cloud().database.root().child("users").child(std::to_string(frame)).get();
        play.wait(0);
        longest = std::max(longest, clockMilliseconds(CLOCK_MONOTONIC) - began);
        // Outside the measured time: it only spreads the frames out.
        std::this_thread::sleep_for(10ms);
    }
    print("the longest frame while the server doesn't answer", longest, "ms", 16);
}

}  // namespace

// Raises the limit of open files as far as the system lets it, since 500 tablets with their
// connections need many. Child processes inherit the limit, so this comes before any server is
// started.
void measureServing() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    measureManyDevices();
    measureLargeSchool();
    measureFramesWithoutAnswers();
}
