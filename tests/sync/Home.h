/*
 * Runs one tablet at a time against a cloud database that is linked into the folder of each, so
 * that a test can play on one device and look for the result on another. Calls that return a task
 * go through await or errorOf, which let the app's time pass until the task ends. The helpers
 * build on one another: signUp and signIn end in complete, and addChild needs a signed-in account
 * with a group. After restoreService no tablet is running, so pickUp has to come before user() or
 * player().
 */
#pragma once

#include <doctest/doctest.h>

#include "service/store/LocalAccounts.h"
#include "tests/playerdata/Tablet.h"

/// Several tablets that share one service. One runs at a time; the others are switched off.
class Home {
public:
    using Json = engine::Json;

    Home() {
        // Makes an empty file, so that the links set by pickUp have something to point at.
        std::ofstream(folder_.path / "cloud.sqlite").flush();
        pickUp("first");
    }

    /// Switches the one in use off, and starts this one with the cloud as given.
    void pickUp(const std::string& name, const std::string& cloud = "fine") {
        // The old tablet has to be closed before the next one starts, also where both have the
        // same name and therefore the same folder.
        tablet.reset();
        const auto data = folder_.path / name;
        // create_directories is true just where it has made the folder, so the link is set on the
        // first visit. Later visits find the tablet's data as it was left.
        if (create_directories(data)) create_symlink(folder_.path / "cloud.sqlite", data / "cloud.sqlite");
        tablet.emplace(data, cloud);
        user().onMainSceneWanted.clear();  // screens are what takes the time
        user().onMainSceneWanted.connect([this](bool) { ++startScreensWanted; });
        settle();
    }
    void settle(double seconds = 2) { tablet->seconds(seconds); }
    void cloud(const std::string& condition) {
        tablet->play.cloud(condition);
        settle();
    }

    Kelvaro::UserManagerScript& user() { return tablet->user(); }
    Kelvaro::PData& player() { return tablet->player(); }
    int stars() { return tablet->stars(); }
    void earn(int level, int stars) {
        tablet->earn(level, stars);
        settle(0.5);
    }
    template <class T>
    T await(const engine::Task<T>& task) {
        // Waits for at most 400 turns of 0.1, which is 40 seconds of the app's time, so a task
        // that doesn't end can't keep the loop going.
        for (int turn = 0; turn < 400 && !task.isFinished(); ++turn) settle(0.1);
        return task.await_resume();
    }
    /// Empty where it works.
    template <class T>
    std::string errorOf(const engine::Task<T>& task) {
        return await(task).ErrorText().value_or("");
    }

    void complete(const engine::Task<Kelvaro::FIBSignInResult>& road) {
        // The sign-in has to have worked before its completion is run; REQUIRE ends the test case
        // otherwise.
        REQUIRE(errorOf(road) == "");
        await(user().completion.handleSignInWorked(Kelvaro::SignInType::Kelvaro));
    }
    void signUp(const std::string& email = "mum@example.org") {
        complete(user().signIn.handleSignUpButtonEmail(email, "secret1"));
    }
    void signIn(const std::string& email = "mum@example.org") {
        complete(user().signIn.handleSignInButtonAlt(email, "secret1"));
    }
    /// Gives the id of its one class.
    std::string foundSchool() {
        // Makes the bare login without the sign-up road, so that the next call can found the
        // account as a school.
        await(engine::cloud().auth.createUser("teacher@example.org", "secret1"));
        REQUIRE(errorOf(user().services.FIBCreateAccount("school", "Teacher")) == "");
        settle(6);
        const Kelvaro::PlayerGroup group = user().groups.CreateAndAddPlayerGroup("1a");
        REQUIRE(errorOf(user().groups.SavePlayerGroup(group)) == "");
        return group.groupId;
    }
    /// Gives their id. Without a group: to the family.
    std::string addChild(const std::string& name, std::string groupId = {}) {
        if (groupId.empty()) groupId = user().groups.TryGetFamilyPlayerGroupId();
        const auto member = user().groups.CreatePlayerGroupMember(name);
        REQUIRE(errorOf(user().groups.CreateFirebaseUserPlayerGroupMember(groupId, member)) == "");
        REQUIRE(errorOf(user().groups.FetchPlayerGroupMembers(groupId)) == "");
        return member.playerId;
    }
    void pick(const std::string& playerId) { await(user().SetCurrentPlayerId(playerId, false)); }

    /// Of an account that the service has lost, into the new one.
    void bringPlayersAlong() {
        tablet->play.open("StartSelectionScreen_Current");
        tablet->play.wait(1);
        tablet->play.tap("Yes");
        tablet->play.passGate();
        settle();
    }
    /// As a new password does.
    void endSessions(const std::string& email) {
        Kelvaro::Backend::Sqlite data(folder_.path / "cloud.sqlite");
        Kelvaro::Backend::LocalAccounts accounts(data);
        // A login with this email has to exist.
        data.transact([&] { accounts.revokeTokens(accounts.findLogin(email)->id); });
    }
    void backUpService() {
        std::filesystem::remove(folder_.path / "backup.sqlite");
        Kelvaro::Backend::Sqlite(service()).copyTo(folder_.path / "backup.sqlite");
    }
    void restoreService() {
        tablet.reset();
        // SQLite keeps recent changes in the files ending in -wal and -shm. Left behind, they
        // would belong to the old database and not to the backup copied in next. A file that isn't
        // there is no error for remove.
        for (const char* ending : {"", "-wal", "-shm"}) std::filesystem::remove(service().string() + ending);
        std::filesystem::copy_file(folder_.path / "backup.sqlite", service());
    }
    const std::filesystem::path& folder() const { return folder_.path; }

    engine::DatabaseReference nodeOf(const std::string& playerId) {
        return user().session.GetOwnerReference("users-oldPlayers-fablink").child(playerId);
    }

private:
    std::filesystem::path service() const { return folder_.path / "cloud.sqlite"; }

    // Declared before the tablet and so destroyed after it: the folder outlasts the app that has
    // its files open.
    TemporaryFolder folder_;

public:
    std::optional<Tablet> tablet;
    int startScreensWanted = 0;
};
