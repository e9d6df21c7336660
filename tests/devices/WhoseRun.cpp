/*
 * Plays at random on two tablets against one server and keeps a model of who should have what. A
 * step picks a tablet and an action, gives the orders to its app, and books the outcome under the
 * maker whom the app's state names. What has to be there, what may be there and what was given up
 * in a reset are kept apart. After a step both tablets are searched for lost things and for
 * somebody else's; finish() then brings all accounts to both tablets and demands that the gains
 * are complete too.
 */
#include "tests/devices/WhoseRun.h"

#include <fmt/format.h>

using engine::Json;

namespace {

// Takes sets and maps alike. In a map the whole pair has to match, so a place that was used anew
// stays: {"tune 1", 9} isn't erased by {"tune 1", 5}.
template <class All, class Some>
void eraseAll(All& all, const Some& some) {
    std::erase_if(all, [&](const auto& each) { return std::ranges::find(some, each) != some.end(); });
}

}  // namespace

// server_ is declared before tablets_, so it has its address when the apps are made, and it
// outlives them.
WhoseRun::WhoseRun(unsigned seed) : chance_(seed) {
    for (const char* name : {"one", "two"})
        tablets_.push_back({std::make_unique<RunningApp>(server_.folder.path / name, server_.address)});
}

// Signed in without a picked player, the account's id is the maker. With neither it is "", the key
// for play without an account.
std::string WhoseRun::makerOf(const Json& state) {
    return state.at("player") != "" ? state.at("player") : state.at("account");
}

// Levels like "l_12" and hats like "hat 2" can share one set, as their names never clash.
WhoseRun::Gains WhoseRun::gainsIn(const Json& state) {
    Gains gains = state.at("items");
    for (const auto& level : state.at("levels").items()) gains.insert(level.key());
    return gains;
}

// The limits are shares of a hundred: 0 to 37 is make(), 38 to 46 is earn(), and so on. While
// there is no family, 70 to 77 fall through to signUp() as well.
void WhoseRun::step() {
    Tablet& tablet = tablets_[below(tablets_.size())];
    RunningApp& app = *tablet.app;
    const std::size_t kind = below(100);
    if (kind < 38)
        make(tablet);
    else if (kind < 47)
        earn(tablet);
    else if (kind < 53)
        buy(tablet);
    else if (kind < 62)
        pick(tablet);
    else if (kind < 70)
        app.ask({"sign out"});
    else if (kind < 78 && !families_.empty())
        app.ask({"sign in", std::next(families_.begin(), long(below(families_.size())))->second.email});
    else if (kind < 83)
        signUp(tablet);
    else if (kind < 85)
        app.ask({"rename", fmt::format("Child {}", below(3))});
    else if (kind < 87)
        deleteChild(tablet);
    else if (kind < 88)
        deleteAccount(tablet);
    else if (kind < 90)
        startAnew(tablet);
    else if (kind < 92)
        restoreBackup(tablet);
    else if (kind < 95)
        app.kill(), app.start();
    else
        app.ask({"cloud", std::array{"away", "slow", "fine", "fine", "fine"}[below(5)]});
    // Both are checked, not just the one that acted, since a change on one may reach the other
    // through the server.
    for (Tablet& each : tablets_) {
        each.app->ask({"wait", below(8)});
        checkNothingStrange(each);
    }
}

// What children do

void WhoseRun::make(Tablet& tablet) {
    // The app is asked first who is playing, because the model has to book the thing under that
    // maker.
    const std::string maker = makerOf(look(tablet));
    const std::string place = fmt::format(
        "{} {}", std::array{"painting", "recording", "picture", "tune"}[below(4)], 1 + int(below(3)));
    // Workbench has a file for tune 1 alone and would write nothing for the others, so the model
    // must not expect them.
    if (place == "tune 2" || place == "tune 3") return;
    tablet.app->ask({"make", place, ++lastNumber_});
    tablet.made[maker][place] = lastNumber_;
    // Whatever may have lain at this place is overwritten now, so the doubt about it ends.
    tablet.uncertain[maker].erase(place);
}

// lastNumber_ is shared with the things made and never goes back, so each level is won once, by
// one maker. The 7 is three stars as bits.
void WhoseRun::earn(Tablet& tablet) {
    const Json state = look(tablet);
    const std::string maker = makerOf(state), level = fmt::format("l_{}", ++lastNumber_);
    tablet.app->ask({"earn", lastNumber_, 7});
    (maker.empty() ? tablet.gains : children_[maker].gains).insert(level);
}

void WhoseRun::buy(Tablet& tablet) {
    // With four hats in all the same one comes up again and again. A purchase that the app doesn't
    // confirm leaves the model as it was.
    const std::string maker = makerOf(look(tablet)), hat = fmt::format("hat {}", below(4));
    if (tablet.app->ask({"buy", hat}).at("result") != true) return;
    // One that was left behind on the other tablet may be taken for that one.
    const bool isUncertain = !maker.empty() && children_[maker].leftBehind.erase(hat) > 0;
    (maker.empty() ? tablet.gains
     : isUncertain ? children_[maker].uncertain
                   : children_[maker].gains)
        .insert(hat);
}

// One choice more than there are players: with two, 0 picks "", 1 the first and 2 the second.
void WhoseRun::pick(Tablet& tablet) {
    const auto family = families_.find(look(tablet).at("account"));
    if (family == families_.end()) return;
    const std::size_t nr = below(family->second.players.size() + 1);
    tablet.app->ask({"pick", nr == 0 ? "" : family->second.players[nr - 1]});
}

// What adults do

WhoseRun::Part WhoseRun::restOf(const Tablet& tablet) {
    // What the next family founded here will take along. With l_1 and l_2 won and l_1 already
    // taken by an earlier child, l_2 is the rest.
    Part rest{tablet.gains, {}};
    if (const auto things = tablet.made.find(""); things != tablet.made.end()) rest.things = things->second;
    for (const auto& [child, part] : tablet.taken) {
        eraseAll(rest.gains, part.gains);
        eraseAll(rest.things, part.things);
    }
    return rest;
}

/// From what was played there without an account.
void WhoseRun::takeOut(Tablet& tablet, const std::string& child) {
    // Does nothing for a child who took nothing along here. Otherwise the entry in `taken` goes
    // last, since `part` points to it.
    const auto part = tablet.taken.find(child);
    if (part == tablet.taken.end()) return;
    eraseAll(tablet.gains, part->second.gains);
    eraseAll(tablet.made[""], part->second.things);
    tablet.taken.erase(part);
}

// The rest has to be reckoned before enter(), while nobody is signed in. It then belongs to the
// first player, but also stays in the play without an account; `taken` remembers this, so that no
// later family gets it again. lastFamily_ isn't lowered when an account is deleted, so an address
// is never used twice.
void WhoseRun::signUp(Tablet& tablet) {
    constexpr int mostFamilies = 4;
    if (lastFamily_ == mostFamilies) return;
    tablet.app->ask({"cloud", "fine"});
    tablet.app->ask({"sign out"});
    const Part rest = restOf(tablet);
    const std::string email = fmt::format("family{}@example.org", ++lastFamily_);
    const Json founded = enter(*tablet.app, "sign up", email);
    const std::string first = founded.at("player");
    insist(!first.empty(), "a new family has no player: " + founded.dump());
    const std::string second = tablet.app->ask({"add child", "Family"}).at("result");
    families_[founded.at("account")] = {email, {first, second}};
    children_[first].gains = rest.gains;
    tablet.made[first] = rest.things;
    tablet.taken[first] = rest;
}

/// What is left of them on other tablets goes once their family is there again.
void WhoseRun::forget(const std::string& child, Tablet& where) {
    // On this tablet everything is gone at once. Another one may not have heard yet, so there the
    // things move from certain to uncertain, and the checks accept them present or absent.
    takeOut(where, child);
    where.made.erase(child);
    where.uncertain.erase(child);
    for (Tablet& other : tablets_) {
        if (&other == &where) continue;
        const Things left = std::exchange(other.made[child], {});
        other.uncertain[child].insert(left.begin(), left.end());
        insist(!other.taken.contains(child), "a family was founded on two tablets");
    }
}

// A family keeps at least one player.
void WhoseRun::deleteChild(Tablet& tablet) {
    const Json state = look(tablet);
    const auto family = families_.find(state.at("account"));
    if (family == families_.end() || family->second.players.size() < 2) return;
    auto& players = family->second.players;
    const auto child = players.begin() + long(below(players.size()));
    // What was founded elsewhere is that tablet's to hear of.
    for (Tablet& other : tablets_)
        if (&other != &tablet && other.taken.contains(*child)) return;
    // A refusal must leave the model alone. After a success players.erase() has to come last,
    // since `child` points into that vector and is still read by the two lines before.
    if (tablet.app->ask({"delete child", *child}).at("result") != true) return;
    forget(*child, tablet);
    family->second.gone.insert(*child);
    players.erase(child);
}

// Left alone if the other tablet has this account open, or if one of its children took things
// along there; forget() relies on the latter.
void WhoseRun::deleteAccount(Tablet& tablet) {
    const Json state = look(tablet);
    const auto family = families_.find(state.at("account"));
    if (family == families_.end() || state.at("isSignedIn") != true) return;
    for (Tablet& other : tablets_)
        if (&other != &tablet) {
            if (look(other).at("account") == family->first) return;
            for (const std::string& child : family->second.players)
                if (other.taken.contains(child)) return;
        }
    if (tablet.app->ask({"delete account"}).at("result") != "") return;
    for (const std::string& child : family->second.players) forget(child, tablet);
    // Things made while no player was picked are booked under the account's id, so that goes too.
    forget(family->first, tablet);
    families_.erase(family);
}

// The state is read before the reset, as it shows what the child gives up.
void WhoseRun::startAnew(Tablet& tablet) {
    const Json state = look(tablet);
    const std::string maker = makerOf(state);
    tablet.app->ask({"reset"});
    tablet.made.erase(maker);
    tablet.uncertain.erase(maker);
    // Without an account nothing is left to take out later, so `taken` is emptied too. What the
    // children took along stays theirs in children_ and `made`.
    if (maker.empty()) {
        tablet.gains.clear();
        tablet.taken.clear();
        return;
    }
    takeOut(tablet, maker);
    Child& child = children_[maker];
    // If the child has l_3 and l_5 and this tablet shows just l_3, then l_3 is left behind and
    // must be gone in the end, while l_5 becomes uncertain.
    for (const std::string& gain : gainsIn(state)) {
        child.gains.erase(gain);
        child.leftBehind.insert(gain);
    }
    child.uncertain.merge(child.gains);  // won elsewhere, which this tablet may have heard of just now
    child.gains.clear();
    for (Tablet& other : tablets_)
        if (&other != &tablet) {
            // Another tablet may or may not have carried out the reset yet, so its things become
            // uncertain. The same holds for what the child took along there from the play without
            // an account; it is copied before takeOut() destroys `part`.
            const Things left = std::exchange(other.made[maker], {});
            other.uncertain[maker].insert(left.begin(), left.end());
            if (const auto part = other.taken.find(maker); part != other.taken.end()) {
                children_[""].uncertain.insert(part->second.gains.begin(), part->second.gains.end());
                other.uncertain[""].insert(part->second.things.begin(), part->second.things.end());
                takeOut(other, maker);
            }
        }
}

/// What was made since the backup is lost, and nothing else.
void WhoseRun::restoreBackup(Tablet& tablet) {
    RunningApp& app = *tablet.app;
    const std::filesystem::path backup = app.folder.string() + " backup";
    const auto copy = [](const std::filesystem::path& from, const std::filesystem::path& to) {
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);  // with new times
    };
    // The app is down during each copy, so no file changes halfway.
    app.kill();
    copy(app.folder, backup);
    app.start();
    // The model is saved with the backup and put back with it. lastNumber_ runs on, so a lost
    // thing that turned up again would be told from a newer one.
    const auto made = tablet.made, uncertain = tablet.uncertain;
    for (int i = 0; i < 3; ++i) make(tablet);
    app.kill();
    // The folder has to go first, since copy() without an overwrite option fails on files that
    // exist. The backup is removed for the same reason, for the next time.
    remove_all(app.folder);
    copy(backup, app.folder);
    remove_all(backup);
    app.start();
    tablet.made = made;
    tablet.uncertain = uncertain;
}

// What has to hold

void WhoseRun::checkNothingStrange(Tablet& tablet) {
    // Holds at any moment, even offline: things have to match by place and number, but missing
    // gains are no fault yet, as they may still be on the other tablet.
    const Json state = tablet.app->ask({"made"});
    const std::string maker = makerOf(state);
    const Things &own = tablet.made[maker], &uncertain = tablet.uncertain[maker];
    for (const auto& [place, number] : state.at("result").items()) {
        const auto isOf = [&, at = place, made = number.get<int>()](const Things& things) {
            return things.contains(at) && things.at(at) == made;
        };
        insist(isOf(own) || isOf(uncertain),
               fmt::format("{} is not {}'s: {}, not {}", place, maker, state.dump(), Json(own).dump()));
    }
    // A missing place reads as 0, which no thing has, because the numbers start at 1.
    for (const auto& [place, number] : own)
        insist(state.at("result").value(place, 0) == number,
               fmt::format("{} of {} is lost: {}", place, maker, state.dump()));
    const Child& child = children_[maker];
    const Gains& won = maker.empty() ? tablet.gains : child.gains;
    for (const std::string& gain : gainsIn(state))
        insist(won.contains(gain) || child.uncertain.contains(gain) || child.leftBehind.contains(gain),
               fmt::format("{} is somebody else's: {}", gain, state.dump()));
}

// Needs a tablet that has settled, as now every certain gain has to be there and everything left
// behind has to be gone.
void WhoseRun::checkWhole(Tablet& tablet) {
    checkNothingStrange(tablet);
    const Json state = look(tablet);
    const std::string maker = makerOf(state);
    const Gains gains = gainsIn(state);
    for (const std::string& gain : maker.empty() ? tablet.gains : children_[maker].gains)
        insist(gains.contains(gain), fmt::format("{} is lost: {}", gain, state.dump()));
    for (const std::string& gain : children_[maker].leftBehind)
        insist(!gains.contains(gain), fmt::format("{} is back: {}", gain, state.dump()));
    // A hat costs a token, and a level brings three. What two tablets have spent twice is forgiven.
    const int hats = int(state.at("items").size()), levels = int(state.at("levels").size());
    // With 4 levels and 3 hats, 3 must be spent and at least 12 - 3 = 9 tokens left.
    insist(state.at("spent") == hats && state.at("tokens") >= 3 * levels - hats,
           "something was paid for twice: " + state.dump());
}

// In the first turn a family's gains may still lie on the tablet that comes later, so just the
// second demands them all. Play without an account depends on its own tablet and is checked in
// full both times. Deleted children are searched for last, when their family has been signed in on
// that tablet again.
void WhoseRun::finish() {
    for (Tablet& tablet : tablets_) tablet.app->ask({"cloud", "fine"});
    for (int turn = 0; turn < 2; ++turn)  // in the first each tablet sends what the other one lacks
        for (Tablet& tablet : tablets_) {
            RunningApp& app = *tablet.app;
            for (const auto& [account, family] : families_) {
                enter(app, "sign in", family.email);
                for (const std::string& player : family.players) {
                    app.ask({"pick", player});
                    app.ask({"settle"});
                    turn == 0 ? checkNothingStrange(tablet) : checkWhole(tablet);
                }
            }
            app.ask({"sign out"});
            checkWhole(tablet);
            if (turn == 0) continue;
            for (const auto& [account, family] : families_)
                for (const std::string& child : family.gone)
                    insist(app.ask({"has things of", child}).at("result") == false,
                           fmt::format("something is left of {}, who was deleted", child));
        }
}
