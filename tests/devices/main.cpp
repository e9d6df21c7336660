/*
 * Runs app processes against a server and checks that nobody loses anything or gets what is
 * another's. main() either becomes one of those apps, plays a fixed scene with two of them, or
 * hands a kind of run to runAtRandom(), which builds it from a seed, takes its steps and calls
 * finish(). RandomRun and BandRun here, like WhoseRun, keep a model beside the real apps: actions
 * change both, and the apps' answers are compared with it. All chance comes from the seed, so a
 * run's choices can be drawn again, though the timing of the processes may differ.
 */
#include <fmt/format.h>

#include <bit>
#include <iostream>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "service/store/LocalAccounts.h"
#include "tests/Help.h"
#include "tests/Moderator.h"
#include "tests/ServerProcess.h"
#include "tests/devices/RunningApp.h"
#include "tests/devices/WhoseRun.h"

using engine::Json;

namespace {

constexpr const char* help =
    R"(Running apps and a real server.
  kelvaro_devices --two                  one earns stars, and the other shows them
  kelvaro_devices SEEDS STEPS [FIRST]    three devices, two families and a school, at random
  kelvaro_devices --things SEEDS STEPS [FIRST]  two tablets with families and children without an account
  kelvaro_devices --band SEEDS STEPS [FIRST]  two or three siblings at the band composer, at random
)";

// One app watches while the other earns, which is why tell() and answer() stand apart for `one`:
// it waits for the fourth star before that has been won.
void runTwoApps() {
    const ServerProcess server;
    RunningApp one(server.folder.path / "one", server.address),
        other(server.folder.path / "other", server.address);
    enter(one, "sign up", "mum@example.org");
    enter(other, "sign in", "mum@example.org");
    other.ask({"wait", 30});

    one.ask({"earn", 0, 7});  // stars are bits
    one.tell({"watch for", 4});
    const Json seen = other.ask({"watch for", 3});
    insist(seen.at("levels").size() == 1, "the stars never came");
    std::cout << fmt::format("the other app had the stars after {:.2f} s\n", seen.at("result").get<double>());
    other.ask({"earn", 1, 1});
    other.ask({"settle"});
    one.answer();

    // So far there are l_0 with three stars and l_1 with one.
    int level = 1, stars = 4;
    // Both play offline and then come back one after the other, once in each order, so that each
    // app is once the one with fewer stars for the shared level.
    for (const auto& order : {std::array{&one, &other}, std::array{&other, &one}}) {
        for (RunningApp* app : order) app->ask({"cloud", "away"});
        order[0]->ask({"earn", ++level, 7});
        order[1]->ask({"earn", level, 1});
        order[1]->ask({"earn", ++level, 3});
        // The shared level gets 7 and 1, together three stars, and the next one gets 3, which is
        // two. So the first round ends with 9 stars and the second with 14.
        stars += 5;
        for (RunningApp* app : order) app->ask({"cloud", "fine"}), app->ask({"settle"});
        const Json first = order[0]->ask({"watch for", stars}), second = order[1]->ask({"watch for", stars});
        // After the first round `level` is 3: four levels, l_0 to l_3, and the shared l_2 must
        // have kept all its stars on both apps.
        for (const Json& end : {first, second})
            insist(end.at("levels").size() == std::size_t(level + 1) &&
                       end.at("levels").at(fmt::format("l_{}", level - 1)) == 7,
                   "after playing offline an app lacks stars: " + end.dump());
    }
}

/// As clumsy as people are: clocks are wrong, folders are restored or copied, players deleted. Every level
/// and every item belongs to one child, so it shows if one lands with somebody else.
class RandomRun {
public:
    // The three clocks are a day behind, right, and a day ahead. Both families and the school are
    // founded on the first device; the other two start with a family.
    explicit RandomRun(unsigned seed) : chance_(seed) {
        for (std::size_t nr = 0; nr < 3; ++nr)
            apps_.push_back(std::make_unique<RunningApp>(server_.folder.path / std::to_string(nr),
                                                         server_.address,
                                                         /*daysOff=*/int(nr) - 1));
        // The leading "" is picked for the main player, so a family begins with three entries.
        for (const char* email : {"dad@example.org", "mum@example.org"}) {
            const Json founded = enter(*apps_[0], "sign up", email);
            accounts_[founded.at("account")] = {
                email, {"", founded.at("player"), apps_[0]->ask({"add child", "Family"}).at("result")}};
        }
        foundSchool(*apps_[0]);
        for (std::size_t nr : {1u, 2u}) enter(*apps_[nr], "sign in", "mum@example.org");
    }

    // The limits are shares of 109. Repairs come up more often than faults: the cloud turns fine
    // in 14 cases and worse in 6, and the server is started in 6 and killed in 2.
    void step() {
        const std::size_t nr = below(apps_.size()), kind = below(109);
        RunningApp& app = *apps_[nr];
        if (kind < 32)
            earn(nr);
        else if (kind < 42)
            buy(nr);
        else if (kind < 60)
            changePlayer(app);
        else if (kind < 66)
            app.ask({"cloud", std::array{"away", "away", "slow", "failing"}[below(4)]});
        else if (kind < 80)
            app.ask({"cloud", "fine"});
        else if (kind < 82)
            app.ask({"sign out"});
        else if (kind < 84)
            app.ask(pupil_);
        else if (kind < 89)
            app.ask({"sign in",
                     std::array{"dad", "mum", "mum", "teacher"}[below(4)] + std::string("@example.org")});
        else if (kind < 92)
            killWhileBusy(app, [&] { app.kill(), app.start(), app.tell({"wait", 0}); });
        else if (kind < 94)
            killWhileBusy(app, [&] { server_.kill(); });
        else if (kind < 100)
            server_.start();
        else if (kind < 102)
            reset(nr);
        else if (kind < 103)
            deleteChild(app);
        else if (kind < 104)
            endSessions();
        else if (kind < 106)
            restoreFolder(nr);
        else if (kind < 107)
            copyFolder(nr);
        else
            app.ask({"write as before"});
        // All are told before the first answer is read, so the devices are at work at the same
        // time. The answers are read in the same order, which keeps each with its device.
        for (std::size_t each = 0; each < apps_.size(); ++each) apps_[each]->tell({"wait", below(8)});
        for (std::size_t each = 0; each < apps_.size(); ++each)
            checkNothingStrange(each, apps_[each]->answer());
    }

    /// Everything comes back online; then each device has to show all of everybody.
    void finish() {
        // The server comes first, since nothing can settle without it. Devices settle before they
        // change the account, so that gains of the one before aren't left unsent, and again
        // afterwards.
        server_.start();
        askAll({"cloud", "fine"});
        askAll(pupil_);
        for (auto& [id, account] : accounts_) {
            askAll({"settle"});
            for (const Json& state : askAll({"sign in", account.email}))
                insist(state.at("result") == "", "can't sign in: " + state.dump());
            askAll({"settle"});
            // The loop below ends with this player and begins with the main one, so each pick in
            // it is a real change.
            askAll({"pick", account.players.back()});  // so that each is loaded anew
            for (const std::string& player : account.players) {
                askAll({"pick", player});
                checkAllWhole({"settle"});
            }
        }
        askAll(pupil_);
        checkAllWhole({"settle"});
        // Signed out, each device has to show what was played on it without an account.
        checkAllWhole({"sign out"});
    }

private:
    struct Account {
        std::string email;
        std::vector<std::string> players;  // the first is the main player
    };
    // `levels` and `items` are what has to be there in the end; `everWon` and `everBought` never
    // shrink and tell what may show up meanwhile, even after a reset. A level is never in `levels`
    // and `doubtful` at once: reset() takes it out of the one, and earn() skips those in the
    // other.
    struct Gains {
        std::map<std::string, int> levels, everWon;  // stars as bits
        std::set<std::string> replayed, resets;
        std::set<std::string> doubtful;  // erased, but perhaps played anew on another device before
        std::set<std::string> items, everBought;
        int tokensEarned = 0, tokensErased = 0;
        bool isDeleted = false;
    };

    /// More pupils than a device keeps files for; one also plays at home.
    void foundSchool(RunningApp& app) {
        // The last pupil gets a login of their own, and the order for it is kept in pupil_.
        // deleteChild() spares the last player for that reason.
        constexpr int pupils = 11;
        const char* email = "teacher@example.org";
        Account school{email, {""}};
        const Json founded = app.ask({"found school", email});
        for (int nr = 0; nr < pupils; ++nr)
            school.players.push_back(app.ask({"add child", nr % 2 == 0 ? "1a" : "1b"}).at("result"));
        const Json login = app.ask({"make login", school.players.back()}).at("result");
        pupil_ = {"sign in student", login.at(0), login.at(1)};
        accounts_[founded.at("account")] = std::move(school);
    }

    // Gives the order to all before it waits for anyone, so they carry it out side by side. The
    // answers are in the order of the devices.
    std::vector<Json> askAll(const Json& order) {
        for (auto& app : apps_) app->tell(order);
        std::vector<Json> answers;
        for (auto& app : apps_) answers.push_back(app->answer());
        return answers;
    }

    std::size_t below(std::size_t count) { return chance_() % count; }
    /// A pupil is the same one for the teacher's account and for their own.
    Gains& gainsOf(std::size_t device, const Json& state) {
        // The player comes first, then the account, and last the device's number, such as "2", for
        // play without an account.
        for (const char* id : {"player", "account"})
            if (state.at(id) != "") return gains_[state.at(id)];
        return gains_[std::to_string(device)];
    }

    void earn(std::size_t nr) {
        const Json before = apps_[nr]->ask({"wait", 0});
        Gains& gains = gainsOf(nr, before);
        std::string level = fmt::format("l_{}", ++lastNumber_);
        // A third of the time an old level is played again, but just on a device that has heard of
        // all resets.
        if (!gains.everWon.empty() && knowsResets(before, gains) && below(3) == 0)
            level = std::next(gains.everWon.begin(), long(below(gains.everWon.size())))->first;
        if (gains.doubtful.contains(level)) return;
        // Has to be noted before the level is booked, as afterwards it would look replayed the
        // first time.
        if (gains.levels.contains(level)) gains.replayed.insert(level);
        const int stars = 1 + int(below(7));
        apps_[nr]->ask({"earn", std::stoi(level.substr(2)), stars});
        gains.levels[level] |= stars;
        gains.everWon[level] |= stars;
        // Each star of a round brings a token, even one won before: 1 and then 3 for the same
        // level make three tokens, though the level shows two stars.
        gains.tokensEarned += std::popcount(unsigned(stars));
    }
    // An item that the child still has isn't bought again; one that was given up in a reset may
    // be.
    void buy(std::size_t nr) {
        const Json before = apps_[nr]->ask({"wait", 0});
        const Gains& gains = gainsOf(nr, before);
        std::string item = std::to_string(++lastNumber_);
        if (!gains.everBought.empty() && knowsResets(before, gains) && below(3) == 0)
            item = *std::next(gains.everBought.begin(), long(below(gains.everBought.size())));
        if (gains.items.contains(item)) return;
        const Json state = apps_[nr]->ask({"buy", item});
        if (state.at("result") != true) return;
        gainsOf(nr, state).items.insert(item);
        gainsOf(nr, state).everBought.insert(item);
    }

    /// Or what is won there might go along with what was left behind.
    static bool knowsResets(const Json& state, const Gains& gains) {
        // Both are sorted sets, as includes() needs. True if the device knows at least the resets
        // in the model.
        return std::ranges::includes(state.at("resets").get<std::set<std::string>>(), gains.resets);
    }

    /// What this device shows at that moment is left behind everywhere.
    void reset(std::size_t nr) {
        // What is shown and what is known have to be read before the reset changes both.
        const Json before = apps_[nr]->ask({"wait", 0});
        Gains& gains = gainsOf(nr, before);
        const bool knewAll = knowsResets(before, gains);
        const std::set<std::string> resets = apps_[nr]->ask({"reset"}).at("resets");
        gains.resets.insert(resets.begin(), resets.end());
        for (const auto& level : before.at("levels").items()) {
            // If the level was played again, or this device had missed a reset, another device may
            // hold a newer win that survives. Such a level is no longer judged.
            if (gains.replayed.contains(level.key()) || !knewAll) gains.doubtful.insert(level.key());
            gains.levels.erase(level.key());
        }
        for (const std::string item : before.at("items")) gains.items.erase(item);
        // With 4 tokens left and 2 spent, 6 are written off.
        gains.tokensErased += before.at("tokens").get<int>() + before.at("spent").get<int>();
    }
    /// One of a family or a school that is signed in there, but not the one who is playing.
    void deleteChild(RunningApp& app) {
        const Json state = app.ask({"wait", 0});
        const auto account = accounts_.find(state.at("account"));
        // The choice below leaves out the first and the last, so it needs at least three. With
        // three players it is the middle one, and below() never gets 0.
        if (account == accounts_.end() || account->second.players.size() < 3) return;
        auto& players = account->second.players;
        const auto child =
            players.begin() + long(1 + below(players.size() - 2));  // neither the main player nor the pupil
        if (app.ask({"delete child", *child}).at("result") != true) return;
        gains_[*child].isDeleted = true;
        players.erase(child);
    }
    /// As a new password does.
    void endSessions() {
        // Goes straight to the server's database file. The login is used without a check for its
        // absence, so all three addresses must have been signed up, as the constructor does.
        const std::string email = std::array{"dad", "mum", "teacher"}[below(3)] + std::string("@example.org");
        Kelvaro::Backend::Sqlite data(server_.file);
        Kelvaro::Backend::LocalAccounts accounts(data);
        data.transact([&] { accounts.revokeTokens(accounts.findLogin(email)->id); });
    }
    /// What had reached the cloud since then comes back from there.
    void restoreFolder(std::size_t nr) {
        // The model isn't put back with the folder: what is won after the backup has to come back
        // from the cloud. So the device must be signed in and settled before, or the step is
        // skipped.
        RunningApp& app = *apps_[nr];
        const std::filesystem::path backup = app.folder.string() + " backup";
        server_.start();
        app.ask({"cloud", "fine"});
        if (app.ask({"settle"}).at("isSignedIn") != true) return;
        const auto restart = [&](auto change) {
            app.kill();
            change();
            app.start();
            return app.ask({"settle"});
        };
        restart([&] { std::filesystem::copy(app.folder, backup, std::filesystem::copy_options::recursive); });
        earn(nr);
        buy(nr);
        const Json end = app.ask({"settle"});
        // If the new gains haven't reached the cloud, going back to the old folder would really
        // lose them. Then the device just restarts with what it has.
        const bool isSafe = end.at("result") == true && end.at("isSignedIn") == true;
        restart([&] {
            if (isSafe)
                remove_all(app.folder),
                    std::filesystem::copy(backup, app.folder, std::filesystem::copy_options::recursive);
            // Removed in either case, as the next copy would fail on files that exist.
            remove_all(backup);
        });
    }
    /// A fourth device is set up from what lies on this one, which plays on.
    void copyFolder(std::size_t nr) {
        // Happens once at most, as it makes the fourth device.
        if (apps_.size() > 3) return;
        apps_[nr]->ask({"wait", 10});  // so that all is written
        const std::filesystem::path folder = server_.folder.path / "copy";
        std::filesystem::copy(apps_[nr]->folder, folder, std::filesystem::copy_options::recursive);
        // Play without an account is booked by device, so the copy starts with the same gains
        // under its own number.
        gains_[std::to_string(apps_.size())] = gains_[std::to_string(nr)];
        apps_.push_back(std::make_unique<RunningApp>(folder, server_.address));
    }
    void changePlayer(RunningApp& app) {
        const auto account = accounts_.find(app.ask({"wait", 0}).at("account"));
        if (account == accounts_.end()) return;
        const auto& players = account->second.players;
        app.ask({"pick", players[below(players.size())]});
    }
    // Strikes somewhere in the first 20 ms of the wait. The closing answer() needs an order that
    // is still open, so whoever kills the app itself has to tell it something new after the start.
    void killWhileBusy(RunningApp& app, const std::function<void()>& kill) {
        app.tell({"wait", 10});
        std::this_thread::sleep_for(std::chrono::microseconds(below(20'000)));
        kill();
        app.answer();
    }

    // Compares with all that was ever won, since a device may not have heard of a reset or of
    // other devices' stars. If 5 was won, showing 4 is fine, but 2 or 7 has a star too many.
    void checkNothingStrange(std::size_t device, const Json& state) {
        const Gains& own = gainsOf(device, state);
        for (auto& [level, stars] : state.at("levels").items())
            insist(own.everWon.contains(level) && (stars.get<int>() & ~own.everWon.at(level)) == 0,
                   "stars that this child hasn't won: " + state.dump());
        for (const std::string level : state.at("music"))
            insist(own.everWon.contains(level), "a music star of another child: " + state.dump());
        for (const std::string item : state.at("items"))
            insist(own.everBought.contains(item), "another child's item: " + state.dump());
    }
    void checkAllWhole(const Json& order) {
        const std::vector<Json> states = askAll(order);
        for (std::size_t nr = 0; nr < states.size(); ++nr) checkWhole(nr, states[nr]);
    }
    void checkWhole(std::size_t device, const Json& state) {
        checkNothingStrange(device, state);
        const Gains& own = gainsOf(device, state);
        const int spent = int(own.items.size());
        const auto complaint = [&](const char* what) {
            return fmt::format("{} on device {}: {}, not {}", what, device, state.dump(),
                               Json(own.levels).dump());
        };
        // After settling, no device may still have a deleted child in play.
        insist(!own.isDeleted, "somebody plays as a child who was deleted: " + state.dump());
        auto levels = state.at("levels").get<std::map<std::string, int>>();
        auto music = state.at("music").get<std::set<std::string>>();
        // Whether these are there depends on which device heard what first, so they are left out
        // of both comparisons.
        for (const std::string& level : own.doubtful) levels.erase(level), music.erase(level);
        insist(levels == own.levels, complaint("stars are lost, or back after a reset"));
        // Every level that is left must have its music star, and no other may. Both sides are
        // sorted by name, so they can be compared in step.
        insist(std::ranges::equal(music, own.levels, {}, {}, &std::pair<const std::string, int>::first),
               complaint("music stars are lost, or back after a reset"));
        insist(state.at("items").size() == own.items.size(), complaint("items are lost"));
        // More are left where a token that was spent twice has been forgiven.
        insist(state.at("spent") == spent &&
                   state.at("tokens") >= own.tokensEarned - own.tokensErased - spent &&
                   state.at("tokens") <= own.tokensEarned,
               complaint("the tokens are wrong"));
    }

    std::mt19937 chance_;
    // Declared before the apps, so they are destroyed while the server still exists.
    ServerProcess server_;
    std::vector<std::unique_ptr<RunningApp>> apps_;
    std::map<std::string, Account> accounts_;  // by id
    Json pupil_;                               // the order to sign that one in
    std::map<std::string, Gains> gains_;
    int lastNumber_ = 0;
};

/// Siblings who play, share their stages, join, browse the gallery, drop out and close the app. Whatever one
/// of them has played and nobody has erased must be on their device, on the stage or among their tunes. Who
/// begins a new tune erases their own.
class BandRun {
public:
    // An even seed has two children, an odd one three. The first signs the family up and the
    // others sign in to the same account, so the loop's order matters. The account also has to
    // exist before it is made a moderator's.
    explicit BandRun(unsigned seed) : chance_(seed), children_(2 + seed % 2) {
        for (std::size_t nr = 0; nr < children_.size(); ++nr) {
            children_[nr].app =
                std::make_unique<RunningApp>(server_.folder.path / std::to_string(nr), server_.address);
            enter(*children_[nr].app, nr == 0 ? "sign up" : "sign in", "mum@example.org");
            children_[nr].app->ask({"band", "open"});
        }
        makeModerator(server_.file, "mum@example.org");
        children_[0].app->ask({"band", "publish"});
    }

    void step() {
        Child& child = children_[below(children_.size())];
        RunningApp& app = *child.app;
        // The model changes with notes added, erased or cleared; sharing, browsing, bad
        // connections and restarts must cost no note. Clearing takes just that child's own notes
        // out of the model, while erasing takes them from all.
        const std::size_t kind = below(100);
        if (kind < 45)
            add(child);
        else if (kind < 53)
            erase(child);
        else if (kind < 55)
            forget(child, app.ask({"band", "clear"}).at("result"));
        else if (kind < 72)
            app.ask({"band", std::array{"share", "join", "join", "jam", "jam", "stop"}[below(6)]});
        else if (kind < 75)
            app.ask({"band", "take back"});
        else if (kind < 83)
            app.ask({"band", std::array{"explore", "next", "back"}[below(3)]});
        else if (kind < 92)
            app.ask({"cloud", std::array{"away", "slow", "failing", "fine", "fine"}[below(5)]});
        else if (kind < 96)
            closeAndOpen(app);
        else
            pullOutBattery(app);
        askAll({"band", "wait", int(1 + below(12))});
    }

    void finish() {
        askAll({"cloud", "fine"});
        askAll({"band", "back"});
        std::vector<Json> ends;
        // Polls until the stages agree, up to 200 times. areAlike() is true for an empty list, so
        // without the test for that nobody would be asked at all.
        for (int tries = 0; tries < 200 && (ends.empty() || !areAlike(ends)); ++tries)
            ends = askAll({"band", "wait", 10});
        insist(areAlike(ends), "those who play together don't have the same stage: " + differences(ends));
        for (std::size_t nr = 0; nr < children_.size(); ++nr) {
            // Notes found beyond the expected ones are no fault; each expected one has to be
            // there.
            const std::set<int> found = ends[nr].at("result").at("found");
            for (const int note : children_[nr].notes)
                insist(found.contains(note), fmt::format("note {} of child {} is lost", note, nr));
        }
    }

private:
    struct Child {
        std::unique_ptr<RunningApp> app;
        std::set<int> notes;  // that they have played, and nobody has erased
    };

    std::size_t below(std::size_t count) { return chance_() % count; }

    // The app answers with the note's number if it was added. Otherwise nothing is booked, so
    // finish() won't look for it.
    void add(Child& child) {
        const Json added = child.app->ask({"band", "add", ++lastNote_}).at("result");
        if (added.is_number()) child.notes.insert(added.get<int>());
    }
    /// What one erases is gone for all of them.
    void erase(const Child& child) {
        const Json gone = child.app->ask({"band", "erase"}).at("result");
        for (Child& each : children_) forget(each, gone);
    }
    // An answer that isn't a list means that nothing was erased.
    static void forget(Child& child, const Json& gone) {
        if (gone.is_array())
            for (const int note : gone) child.notes.erase(note);
    }
    static void closeAndOpen(RunningApp& app) {
        app.ask({"band", "close"});
        app.ask({"band", "open"});
    }
    /// The stage is kept every two seconds.
    static void pullOutBattery(RunningApp& app) {
        // The wait comes before the kill so that the latest notes are kept; pulled out earlier,
        // they could be lost without any fault of the app.
        app.ask({"band", "wait", 50});
        app.kill();
        app.start();
        app.ask({"settle"});
        app.ask({"band", "open"});
    }

    std::vector<Json> askAll(const Json& order) {
        for (Child& child : children_) child.app->tell(order);
        std::vector<Json> answers;
        for (Child& child : children_) answers.push_back(child.app->answer());
        return answers;
    }
    // Shows each stage as a patch against the first child's, so the first one, and any that agrees
    // with it, reads []. The stage comes as text and has to be parsed for that.
    static std::string differences(const std::vector<Json>& ends) {
        std::string all;
        const auto stageOf = [](const Json& end) {
            return Json::parse(end["result"]["stage"].get<std::string>());
        };
        for (const Json& end : ends)
            all += fmt::format("\n{}, {}: {}", end["result"]["shares"].dump(), end["result"]["room"].dump(),
                               Json::diff(stageOf(ends[0]), stageOf(end)).dump());
        return all;
    }
    /// All who are in the room, and all who are in the group activity.
    static bool areAlike(const std::vector<Json>& ends) {
        // Children who don't share are left out. The others fall into two groups by "room", and
        // each group must have a single stage: two alike in the room and a third outside with
        // another stage still pass.
        std::map<bool, std::set<std::string>> stages;
        for (const Json& end : ends)
            if (end.at("result").at("shares") == true)
                stages[end["result"]["room"]].insert(end["result"]["stage"]);
        return std::ranges::all_of(stages, [](const auto& way) { return way.second.size() == 1; });
    }

    std::mt19937 chance_;
    ServerProcess server_;
    std::vector<Child> children_;
    int lastNote_ = 0;
};

// Each seed gets a run of its own with fresh devices and a fresh server. The seed is flushed out
// before the run, so it can be read even if the run ends early.
template <class Run>
void runAtRandom(int seeds, int steps, int first) {
    for (int seed = first; seed < first + seeds; ++seed) {
        std::cout << "seed " << seed << ": " << std::flush;
        Run run{unsigned(seed)};
        for (int step = 0; step < steps; ++step) run.step();
        run.finish();
        std::cout << "nothing lost, nothing astray" << std::endl;
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (isAskedForHelp(count, arguments, help)) return 0;
    std::vector<std::string> words(arguments + 1, arguments + count);
    try {
        if (words.at(0) == "--app")
            RunningApp::obey(words.at(1), words.at(2), std::stoi(words.at(3)));
        else if (words.at(0) == "--two")
            runTwoApps();
        else {
            // The three runs are functions of the same type, so one pointer can stand for any of
            // them; without a word for the kind it is RandomRun.
            auto run = runAtRandom<RandomRun>;
            if (words.at(0) == "--band") run = runAtRandom<BandRun>;
            if (words.at(0) == "--things") run = runAtRandom<WhoseRun>;
            // Once the kind is chosen its word goes, and the numbers start at 0 in either case.
            // "--things 2 500 7" runs seeds 7 and 8 with 500 steps each.
            if (words.at(0).starts_with("--")) words.erase(words.begin());
            run(std::stoi(words.at(0)), std::stoi(words.at(1)), words.size() > 2 ? std::stoi(words[2]) : 1);
        }
    } catch (const std::exception& error) {
        // Missing words and words that aren't numbers end up here too, since at() and stoi()
        // throw.
        std::cerr << error.what() << std::endl;
        return 1;
    }
    return 0;
}
