/*
 * Lets service tests act as people who talk straight to a LocalCloud. A Person owns a service and
 * the caller that goes with each request; signing in puts the session's token into that caller, so
 * later calls, reads and writes run under it. A School builds on this: its constructor has a
 * teacher set up an account, a group, two players and a login, and letIn() brings another Person
 * in through that login.
 */
#pragma once

#include "engine/core/Secure.h"
#include "service/functions/KelvaroProject.h"
#include "tests/ProviderStandIn.h"
#include "tests/TemporaryFolder.h"

namespace backendTests {

using namespace engine;
using namespace Kelvaro::Backend;

// One fixed moment for each caller, so that what depends on the date comes out the same in each
// run.
inline const DateTime now = *DateTime::parse("2024-05-01T08:30Z");

/// For the gallery: a musician who plays nothing yet, at this speed.
inline Json smallBeat(int speed = 1) {
    // The beat is dumped first, so the outer object holds it as a string of JSON, not as a nested
    // object.
    return {{"beat", Json{{"charactersInOrder", {1}}, {"clips", Json::array()}, {"speed", speed}}.dump()}};
}

/// Somebody at a device of their own.
struct Person {
    // Each Person opens a service of their own, but those given the same folder share its path, so
    // one can use what another has stored.
    explicit Person(const TemporaryFolder& folder)
        : service(folder.path / "cloud", kelvaroProject(), {believeStandIn}) {}
    Person(const TemporaryFolder& folder, const std::string& email) : Person(folder) {
        enter(service.createUser(caller, email, "secret1"));
    }

    // Sets both together: paths are built from the id while requests carry the token, so they have
    // to belong to one user.
    void enter(const CloudSession& session) {
        id = session.user.id;
        caller.session = session.token;
    }
    void enterWithToken(const std::string& token) {
        enter(service.signIn(caller, {CloudCredential::customToken, token}));
    }
    Json call(const std::string& function, const Json& data = nullptr) {
        return service.call(caller, function, data);
    }
    Json read(const CloudPath& path) { return service.read(caller, path); }
    void write(const CloudPath& path, const Json& value) { service.write(caller, {{path, value}}); }

    LocalCloud service;
    CloudCaller caller{"", now, createToken()};
    std::string id;
};

/// A teacher with the group "red" of Ida and Bo, and a login for Ida.
struct School {
    School() {
        teacher.call("createAccount", {{"accountData", {{"accountType", "school"}, {"school", "Hill"}}}});
        teacher.write({"users-groups", teacher.id, "red"}, {{"name", "Red"}});
        for (const char* player : {"ida", "bo"}) {
            // The group is written before its members, and the login comes last because it names
            // both the group and a player.
            teacher.call("createPlayerGroupMember", member(player));
            teacher.write(progress(player), {{"userTotalStars", 3}});
        }
        login = teacher.call("AddNewRemoteUser", access("ida"));
    }
    Json member(const char* player) {
        return {{"ownerId", teacher.id},
                {"groupId", "red"},
                {"playerId", player},
                {"updates", {{"name", player}}}};
    }
    Json access(const char* player) {
        return {{"userName", "Åsa"},
                {"uid", teacher.id},
                {"pid", player},
                {"gid", "red"},
                {"updates", {{"disabled", true}}}};
    }
    CloudPath progress(const char* player) { return {"users-oldPlayers-fablink", teacher.id, player}; }
    // The student must share this school's folder. The login is traded for a uid and that for a
    // token, which then signs the student in.
    void letIn(Person& student) {
        const Json found = student.call("getLoginInformationForUser", login);
        student.enterWithToken(student.call("createUserToken", {{"uid", found.at("uid")}}).at("token"));
    }

    // Comes before the teacher, whose service needs the path, and so is destroyed after that
    // service.
    TemporaryFolder folder;
    Person teacher{folder, "teacher@example.org"};
    Json login;
};

}  // namespace backendTests
