/*
 * Lets a test run the app in processes of its own, as if on several devices, and steer each by
 * orders. A RunningApp starts this same program anew, joined to it by a pair of sockets. Orders go
 * over as one line of JSON each; in the new process obey hands them to a Puppet, which calls the
 * app's managers directly and answers with one line about the player in use. Each order has one
 * answer, so the two sides stay in step. The data folder outlives the process, so an app that was
 * killed can start again with what it had saved.
 */
#include "tests/devices/RunningApp.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <bit>
#include <csignal>
#include <iostream>
#include <thread>

#include "engine/core/ReadFile.h"
#include "engine/core/Time.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/records/RecordMerge.h"
#include "shared/CloudNodes.h"
#include "tests/devices/BandPuppet.h"
#include "tests/devices/Workbench.h"
#include "tests/play.h"

using engine::Json;
using namespace Kelvaro;

namespace {

// One app without a screen to look at. Time in it passes only while an order runs frames, so
// between orders it stands still.
class Puppet {
public:
    // The date is shifted by whole days from today, so that devices can disagree about it. Returns
    // only once the user manager is initialized or the wait for it has run out.
    Puppet(const std::filesystem::path& folder, const std::string& server, int daysOff)
        : play_({.data = folder,
                 .cloud = server,
                 .width = 160,
                 .height = 90,
                 .date = engine::DateTime(std::chrono::system_clock::now()).plus(daysOff * 24. * 60 * 60)}) {
        user().onMainSceneWanted.clear();  // no screen is looked at
        user().AddSceneType(UserManagerScript::MAP);
        waitUntil([] { return user().IsInitialized(); });
        user().lpdata.isOpeningScreenShown = true;
    }

    // The first entry is the name, the rest are its arguments. An order that yields nothing leaves
    // the result null, and the report is given all the same.
    Json carryOut(const Json& order) {
        const std::string name = order.at(0);
        Json result;
        if (name == "sign up") result = enter(user().signIn.handleSignUpButtonEmail(order.at(1), password));
        if (name == "sign in") result = enter(user().signIn.handleSignInButtonAlt(order.at(1), password));
        if (name == "sign in student")
            result = enter(user().completion.SignInRemoteStudent(order.at(1), order.at(2)));
        if (name == "sign out") user().logout();
        if (name == "found school") foundSchool(order.at(1));
        if (name == "add child") result = addChild(order.at(1));
        if (name == "make login") result = makeLogin(order.at(1));
        if (name == "pick") user().SetCurrentPlayerId(order.at(1));
        if (name == "earn") earn(order.at(1), order.at(2));
        if (name == "buy") result = buy(order.at(1));
        if (name == "reset") user().resetPlayerInUse(), frames(1);  // in which the profiles are written
        if (name == "delete child") result = deleteChild(order.at(1));
        if (name == "write as before") writeAsBefore();
        if (name == "cloud") play_.cloud(order.at(1));
        if (name == "wait") frames(order.at(1));
        if (name == "settle") result = settle();
        if (name == "watch for") result = watchFor(order.at(1));
        if (name == "band") result = band_.carryOut(order);
        if (name == "rename") result = rename(order.at(1));
        if (name == "delete account")
            result = await(user().services.FIBDeleteUserAndData()).ErrorText().value_or("");
        if (name == "make") Workbench::make(order.at(1), order.at(2));
        if (name == "made") result = Workbench::made();
        if (name == "has things of") result = Workbench::hasThingsOf(order.at(1));
        engine::tasks().finish();  // what was saved is on the disk
        return report(result);
    }

private:
    // Shared by all accounts made here, so that any device can sign in with the email alone.
    static constexpr const char* password = "secret1";
    static constexpr double frame = 0.1;  // seconds

    static UserManagerScript& user() { return userManager(); }

    void frames(int count) {
        for (int i = 0; i < count; ++i) play_.engine().update(frame);
    }
    // The first 61 rounds run at full speed, about 6 seconds of app time. After that each frame
    // sleeps as long as it lasts, so a wait gives up after 300 seconds of app time, nearly five
    // minutes by the clock.
    bool waitUntil(const std::function<bool()>& isDone) {
        for (int i = 0; i < 3000 && !isDone(); ++i) {
            // What takes longer waits for the server, which must not see the app's time-outs race by.
            constexpr int hurried = 60;
            if (i > hurried) std::this_thread::sleep_for(std::chrono::duration<double>(frame));
            frames(1);
        }
        // Asks once more, since the last frame may have brought the end.
        return isDone();
    }
    template <class T>
    T await(const engine::Task<T>& task) {
        // Throws when the wait runs out, as there is no result to hand on then.
        if (!waitUntil([&] { return task.isFinished(); })) throw std::runtime_error("a request doesn't end");
        return task.await_resume();
    }

    // An empty text stands for success; the free function enter relies on that.
    std::string enter(const SignInRoads::Result& road) { return await(road).ErrorText().value_or(""); }
    // The order matters: the user first, then the school account, and the groups only once the app
    // has settled in it.
    void foundSchool(const std::string& email) {
        await(engine::cloud().auth.createUser(email, password));
        await(user().services.FIBCreateAccount("school", "Teacher"));
        settle();
        for (const char* name : {"1a", "1b"})
            await(user().groups.SavePlayerGroup(user().groups.CreateAndAddPlayerGroup(name)));
    }
    // Needs a group of that name. The new id is the answer, with which later orders name the
    // child.
    std::string addChild(const std::string& groupName) {
        const std::string groupId = user().groups.TryGetPlayerGroupByName(groupName)->groupId;
        const auto member = user().groups.CreatePlayerGroupMember("Child");
        await(user().groups.CreateFirebaseUserPlayerGroupMember(groupId, member));
        // Fetches the members again, so that the app's own groups are brought up to date with the
        // cloud.
        await(user().groups.FetchPlayerGroupMembers(groupId));
        return member.playerId;
    }
    /// Gives name and password.
    Json makeLogin(const std::string& playerId) {
        const std::string groupId = user().groups.TryGetMemberFirstPlayerGroup(playerId)->groupId;
        const auto login = await(user().services.FIBCreateRemoteAccess(playerId, groupId, "pupil")).Value();
        return {login.userName, login.password};
    }
    // Refuses a child without a group and the player in use. The device forgets the player only
    // after the deletion in the cloud has succeeded.
    bool deleteChild(const std::string& playerId) {
        const PlayerGroup* group = user().groups.TryGetMemberFirstPlayerGroup(playerId);
        if (!group || user().IsCurrentPlayerId(playerId)) return false;
        const auto deleting = user().groups.DeleteFirebaseUserPlayerGroupMember(group->groupId, playerId);
        if (!await(deleting).Success()) return false;
        user().forgetPlayer(playerId);
        return true;
    }
    /// The player in use.
    bool rename(const std::string& name) {
        // Only a player in the family's group can be renamed here. The name is kept in two places,
        // the group and the player's record; the group in the cloud comes first, and if that fails
        // nothing else is changed.
        const std::string familyId = user().groups.TryGetFamilyPlayerGroupId(),
                          id = user().GetCurrentPlayerId();
        if (familyId.empty() || id.empty()) return false;
        if (!await(user().groups.UpdateFirebaseUserPlayerGroupMember(familyId, id, {{"name", name}}))
                 .Success())
            return false;
        // Meanwhile the groups may have been fetched anew.
        if (PlayerGroupMember* member = user().groups.GetMemberInAnyPlayerGroups(id)) member->name = name;
        user().SavePlayerData([&](PData& player) { player.SetStudentsName(name); }, {"studentsName"}, false);
        return true;
    }
    /// What an app of an older version makes of the player's record in the cloud.
    void writeAsBefore() {
        if (!user().IsUserSignedIn() || !user().HasCurrentPlayerId() || !user().session.FIBIsConnected())
            return;
        // Takes out the members that such an app doesn't know. The list of what was erased goes
        // too, unless the record has a reset time.
        const auto older = [](Json record) -> std::optional<Json> {
            if (!record.is_object()) return std::nullopt;
            for (const char* member : {"difficulty", "inputMethod"}) record.erase(member);
            if (!record.contains("resetTime")) record.erase("erased");
            return record;
        };
        const auto records = user().session.GetOwnerReference(CloudNodes::players);
        const auto writing = records.child(user().GetCurrentPlayerId()).transact(older);
        waitUntil([&] { return writing.isFinished(); });
    }
    /// A token for each star. They are bits, and join those that the level has. A music level is won too.
    void earn(int level, int stars) {
        const auto change = [&](PData& player) {
            // Starts from the known result, so that stars won earlier stay. With 5, which is 1 and
            // 4, the first and third star are set and two tokens added, even if the level had
            // these stars before.
            const JLevelProgress* known = player.TryGetJLevelProgress("Animals", level);
            JLevelProgress result = known ? *known : JLevelProgress();
            result.lastSaved = engine::Time::date;
            if (stars & 1) result.star1 = 1;
            if (stars & 2) result.star2 = 1;
            if (stars & 4) result.star3 = 1;
            player.SetJLevelProgress("Animals", level, result);
            std::vector<bool>& flags = player.savedStars["Drums"];
            // Only ever lengthens the list: level 3 needs 4 entries, and a list of 6 stays as it
            // is.
            flags.resize(std::max(flags.size(), std::size_t(level) + 1));
            flags[std::size_t(level)] = true;
            player.kelvaroTokens += std::popcount(unsigned(stars));
        };
        user().SavePlayerProgress(change, {"jLevelProgresses", "savedStars", "kelvaroTokens"}, false);
    }
    /// For one token.
    bool buy(const std::string& item) {
        // False without a token, or if the player has the item already.
        if (user().pdata().kelvaroTokens == 0 || user().pdata().HasBoughtKelvaroStoreItem(item)) return false;
        const auto change = [&](PData& player) {
            player.AddBoughtKelvaroStoreItem(item);
            RecordMerge::buy(player, item, 1);
        };
        user().SaveCharactersCustomization(change, {"boughtKelvaroStoreItems"}, false);
        return true;
    }
    // Settled means connected, with the kind of account decided and nothing left to synchronize.
    // If that takes too long the answer is false, not an exception.
    bool settle() {
        return waitUntil([] {
            return user().session.FIBIsConnected() && user().accountKind.decision().isFinished() &&
                   user().sync.isIdle();
        });
    }
    /// Runs as fast as the clock does. Gives the seconds until there are that many stars.
    double watchFor(int stars) {
        using Clock = std::chrono::steady_clock;
        const auto since = [](Clock::time_point then) {
            return std::chrono::duration<double>(Clock::now() - then).count();
        };
        const auto start = Clock::now();
        // Gives up after 60 seconds, so an answer of about 60 can mean that the stars never came.
        for (auto last = start; user().pdata().CalculateTotalStars() < stars && since(start) < 60;) {
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
            // Each frame is as long as the time since the last one; the exchange hands out the old
            // moment and notes the new one in the same step.
            play_.engine().update(since(std::exchange(last, Clock::now())));
        }
        return since(start);
    }

    static Json report(const Json& result) {
        const PData& player = user().pdata();
        Json levels = Json::object();
        // Packs the stars into the bits that earn takes: first and third star give 1 + 4 = 5.
        if (const auto* results = player.TryGetJLevelProgresses("Animals"))
            for (auto& [key, level] : *results)
                levels[key] = int(level.star1 > 0) | int(level.star2 > 0) << 1 | int(level.star3 > 0) << 2;
        Json flags = Json::array(), resets = Json::array();
        // Lists the keys of the levels that are won, and leaves the gaps out.
        if (const auto* drums = player.savedStars.get("Drums"))
            for (std::size_t level = 0; level < drums->size(); ++level)
                if ((*drums)[level]) flags.push_back(JLevelProgress::LevelKeyByNr(int(level)));
        for (auto& [id, gone] : player.resets) resets.push_back(id);
        return {{"result", result},
                {"account", user().lpdata.userId},
                {"isSignedIn", user().IsUserSignedIn()},
                {"player", user().GetCurrentPlayerId()},
                {"levels", levels},
                {"music", flags},
                {"resets", resets},
                {"items", player.boughtKelvaroStoreItems},
                {"tokens", player.kelvaroTokens},
                {"spent", player.kelvaroTokensSpent}};
    }

    // Has to stand before the band, which is built with a reference to it.
    Play play_;
    BandPuppet band_{play_};
};

}  // namespace

void RunningApp::obey(const std::filesystem::path& folder, const std::string& server, int daysOff) {
    Puppet puppet(folder, server, daysOff);
    // Reads until the other side closes the line. Each answer is flushed at once, because the test
    // waits for it before it goes on.
    for (std::string line; std::getline(std::cin, line);)
        std::cout << puppet.carryOut(Json::parse(line)) << std::endl;
}

RunningApp::RunningApp(std::filesystem::path dataFolder, std::string server, int daysOff)
    : folder(std::move(dataFolder)), server_(std::move(server)), daysOff_(daysOff) {
    // The folder has to exist before the start, which puts the log into it.
    create_directories(folder);
    start();
}

void RunningApp::start() {
    int ends[2];
    // One pair carries both directions. Both ends close by themselves when another program is
    // executed, so no app inherits the line of another one.
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw std::runtime_error("no socket");
    const std::filesystem::path log = folder / "log";
    if (std::getenv("KELVARO_ORDERS")) std::cerr << folder.filename().string() << " starts\n";
    process_ = fork();
    if (process_ == 0) {
        // The copies made by dup2 stay open in the new program, unlike the end they come from.
        // Standard output carries answers only, so what the app logs has to go to standard error,
        // which is the log file, emptied at each start.
        dup2(ends[1], STDIN_FILENO);
        dup2(ends[1], STDOUT_FILENO);
        dup2(creat(log.c_str(), 0600), STDERR_FILENO);
        // /proc/self/exe is the running program itself, so the app is of the same build as the
        // test.
        execl("/proc/self/exe", "kelvaro_devices", "--app", folder.c_str(), server_.c_str(),
              std::to_string(daysOff_).c_str(), nullptr);
        // Reached only if the program couldn't be executed. Ends the copy at once, without running
        // the exit handlers it has from the test.
        _exit(1);
    }
    // If the test kept this end open, reading would wait forever after the app's death instead of
    // finding the end of the stream.
    close(ends[1]);
    line_ = fdopen(ends[0], "r");
}

// Ends the app without warning, so only what it has already written is left. A second call does
// nothing, as the process number is set to 0.
void RunningApp::kill() {
    if (process_ <= 0) return;
    ::kill(process_, SIGKILL);
    // Waits for the end, so that no dead process is left behind and a new start doesn't share the
    // folder with the old app.
    waitpid(std::exchange(process_, 0), nullptr, 0);
    fclose(line_);
}

// Doesn't wait for the answer, so several apps can work at the same time. Each order told needs
// one call of answer later.
void RunningApp::tell(const Json& order) {
    const std::string text = order.dump() + '\n';
    if (std::getenv("KELVARO_ORDERS")) std::cerr << folder.filename().string() << ": " << text;
    // Without MSG_NOSIGNAL, writing to an app that has died would end the test itself by a signal.
    // This way the end is noticed by answer, which can show the log.
    send(fileno(line_), text.data(), text.size(), MSG_NOSIGNAL);
}

Json RunningApp::answer() {
    std::string text;
    // The line end is a sure mark, as JSON dumped without indentation has none inside: one within
    // a text is written as an escape.
    for (int c = fgetc(line_); c != '\n'; c = fgetc(line_)) {
        if (c == EOF)
            throw std::runtime_error("the app ended by itself:\n" +
                                     engine::readFile(folder / "log").value_or(""));
        text += char(c);
    }
    return Json::parse(text);
}

void insist(bool holds, const std::string& complaint) {
    if (!holds) throw std::runtime_error(complaint);
}

// Settles before signing in, so that earlier work is done, and again after it, so that the report
// shows the account with its data. The result in that report tells whether the app did settle.
Json enter(RunningApp& app, const char* how, const std::string& email) {
    app.ask({"settle"});
    const Json error = app.ask({how, email}).at("result");
    insist(error == "", fmt::format("can't {}: {}", how, error.dump()));
    return app.ask({"settle"});
}
