#pragma once

#include <memory>
#include <random>
#include <set>

#include "tests/ServerProcess.h"
#include "tests/devices/RunningApp.h"

/// Two tablets on which families and children without an account take turns: they paint, tell, compose, play
/// pictures, win stars and buy hats, while accounts come and go. At the end each thing is with its maker, or
/// was taken away on purpose, and each hat has been paid for once.
class WhoseRun {
public:
    explicit WhoseRun(unsigned seed);

    void step();
    void finish();

private:
    using Json = engine::Json;
    using Things = std::map<std::string, int>;  // by place
    using Gains = std::set<std::string>;        // levels won, and hats

    /// Of the play without an account, what a family's first child has taken along.
    struct Part {
        Gains gains;
        Things things;
    };
    struct Tablet {
        std::unique_ptr<RunningApp> app;
        std::map<std::string, Things> made;       // by maker; nobody's is empty
        std::map<std::string, Things> uncertain;  // it may be there, or not
        Gains gains;                              // without an account
        std::map<std::string, Part> taken;        // by the child who has it
    };
    struct Child {
        Gains gains, uncertain;
        Gains leftBehind;  // which another tablet may not have heard yet
    };
    struct Family {
        std::string email;
        std::vector<std::string> players;
        std::set<std::string> gone;  // children who were deleted; without the account nobody hears of them
    };

    std::size_t below(std::size_t count) { return chance_() % count; }
    /// Who is playing there.
    Json look(Tablet& tablet) { return tablet.app->ask({"wait", 0}); }
    static std::string makerOf(const Json& state);
    static Gains gainsIn(const Json& state);
    static Part restOf(const Tablet& tablet);
    static void takeOut(Tablet& tablet, const std::string& child);

    void make(Tablet& tablet);
    void earn(Tablet& tablet);
    void buy(Tablet& tablet);
    void pick(Tablet& tablet);
    void signUp(Tablet& tablet);
    void deleteChild(Tablet& tablet);
    void deleteAccount(Tablet& tablet);
    void startAnew(Tablet& tablet);
    void restoreBackup(Tablet& tablet);
    void forget(const std::string& child, Tablet& where);

    void checkNothingStrange(Tablet& tablet);
    void checkWhole(Tablet& tablet);

    std::mt19937 chance_;
    ServerProcess server_;
    std::vector<Tablet> tablets_;
    std::map<std::string, Family> families_;  // by account
    std::map<std::string, Child> children_;   // who have a record, by id
    int lastNumber_ = 0, lastFamily_ = 0;
};
