#include <doctest/doctest.h>

#include <future>

#include "engine/core/Pattern.h"
#include "service/Guesses.h"
#include "service/ResetPage.h"
#include "tests/Moderator.h"
#include "tests/service/School.h"

using namespace backendTests;

namespace {

/// The columns of the tables below. The teacher is the owner; the student is Ida.
enum Role { Nobody, OtherFamily, Student, DisabledStudent, Owner, roleCount };

/// A school whose file is put back as it was before each try.
struct Cast : School {
    Cast() {
        teacher.write({"users-groups", teacher.id, "blue"}, {{"name", "Blue"}});
        teacher.call("createPlayerGroupMember", member("cy"));
        Person family(folder, "family@example.org"), ida(folder), bo(folder);
        family.write({"users", family.id, "ownerId"}, teacher.id);  // saying so gives no right
        letIn(ida);
        login = teacher.call("AddNewRemoteUser", access("bo"));
        letIn(bo);
        teacher.call("updateRemoteAccess", access("bo"));
        Person moderator(folder, "moderator@example.org");
        makeModerator(folder.path / "cloud", "moderator@example.org");
        beatId = teacher.call("createNewBeat", smallBeat()).at("beatId");
        moderator.call("updateBeatStatus", {{"beatId", beatId}, {"status", "published"}});
        // The rules have to hold even for a session that had escaped being ended.
        Sqlite file(folder.path / "cloud");
        const std::string escaped =
            LocalAccounts(file).issueToken(LocalAccounts::sessionToken, bo.id, std::nullopt);
        file.copyTo(folder.path / "untouched");
        sessions = {"", family.caller.session, ida.caller.session, escaped, teacher.caller.session};
        idasId = ida.id;
    }

    /// Whether it is neither thrown out nor answered with a refusal.
    bool works(int role, const std::function<Json(Person&)>& attempt) const {
        const TemporaryFolder copy;
        std::filesystem::copy(folder.path / "untouched", copy.path / "cloud");
        Person person(copy);
        person.caller.session = sessions[role];
        try {
            const Json reply = attempt(person);
            return !reply.contains("error") && !(reply.contains("success") && reply["success"] == false);
        } catch (const CloudError&) {
            return false;
        }
    }

    std::vector<std::string> sessions;
    std::string idasId, beatId;
};

template <class Attempt>
bool isSlowedDown(Attempt attempt) {
    try {
        attempt();
    } catch (const CloudError& error) {
        return error.code == CloudError::Code::TooManyAttempts;
    }
    return false;
}

}  // namespace

TEST_CASE("who may read and write which node") {
    const Cast cast;
    const std::string& owner = cast.teacher.id;
    // "w": read and write, "r": read only. Nobody, another family, Ida, Bo whose login is off, the owner.
    const std::pair<const char*, CloudPath> table[] = {
        {"-----", {}},
        {"-----", {"users"}},
        {"----w", {"users", owner}},
        {"--r--", {"users", cast.idasId}},
        {"--w--", {"users", cast.idasId, "userData_fablink"}},
        {"-----", {"users-oldPlayers-fablink"}},
        {"----w", {"users-oldPlayers-fablink", owner}},
        {"--w-w", {"users-oldPlayers-fablink", owner, "ida"}},
        {"----w", {"users-oldPlayers-fablink", owner, "bo"}},
        {"-----", {"users-oldPlayers-fablink", cast.idasId}},
        {"-----", {"users-groups"}},
        {"----w", {"users-groups", owner}},
        {"--r-w", {"users-groups", owner, "red"}},
        {"----w", {"users-groups", owner, "blue"}},
        {"-----", {"users-groupMembers"}},
        {"----w", {"users-groupMembers", owner}},
        {"--r-w", {"users-groupMembers", owner, "red"}},
        {"--r-w", {"users-groupMembers", owner, "red", "ida"}},
        {"--w-w", {"users-groupMembers", owner, "red", "ida", "totalStars_fablink"}},
        {"--r-r", {"users-groupMembers", owner, "red", "ida", "totalStars_fablink", "more"}},
        {"--r-w", {"users-groupMembers", owner, "red", "bo"}},
        {"----w", {"users-groupMembers", owner, "blue"}},
        {"----w", {"users-deleted", owner}},
        {"-----", {"zindle-tunes"}},
        {"--w-w", {"zindle-tunes", owner, "room-1"}},
        {"----w", {"zindle-tunes", owner, "another"}},
        {"-----", {"students", cast.idasId}},
        {"-----", {"pinCodes", owner}},
        {"-----", {"moderators", owner}},
        {"-----", {"beats", cast.beatId}},
        {"-----", {"anything", owner}},
    };
    for (const auto& [rights, path] : table) {
        std::string found;
        for (int role = 0; role < roleCount; ++role) {
            const bool reads = cast.works(role, [&](Person& person) { return person.read(path), Json(); });
            const bool writes =
                cast.works(role, [&](Person& person) { return person.write(path, 1), Json(); });
            found += writes ? 'w' : reads ? 'r' : '-';
            // Listening and transactions are no way round.
            cast.works(role, [&](Person& person) {
                CHECK(person.service.news(person.caller, {{{path}}}).nodes.at(0).error.empty() == reads);
                person.service.replace(person.caller, path, "", 1);
                CHECK((reads && writes));
                return Json();
            });
        }
        CHECK_MESSAGE(found == rights, Json(path).dump());
    }
}

TEST_CASE("who may call which function, about the owner's things") {
    Cast cast;
    const std::string& owner = cast.teacher.id;
    const Json ida = cast.member("ida"), idasLogin = cast.access("ida");
    const Json school{{"accountData", {{"accountType", "school"}}}};
    // "x": it works. Where another family may, the function is about the caller's own account.
    const std::tuple<const char*, std::string, Json> table[] = {
        {"-x--x", "createAccount", school},
        {"-x---", "convertToFamilyAccount", nullptr},  // a school stays one
        {"-x--x", "updateUserData", school},
        {"-x--x", "hasPinCode", nullptr},
        {"-x--x", "checkPinCode", {{"pinCode", "1234"}}},
        {"-x--x", "deleteUserData", nullptr},
        {"xxxxx", "isAccountDeleted", {{"userId", owner}}},
        {"--x-x", "getAssignedGroups", ida},
        {"----x", "updatePlayerGroup", ida},
        {"-x--x", "deletePlayerGroup", ida},
        {"----x", "createPlayerGroupMember", ida},
        {"----x", "updatePlayerGroupMember", ida},
        {"----x", "deletePlayerGroupMember", ida},
        {"----x", "AddNewRemoteUser", cast.access("cy")},
        {"----x", "createRemoteLoginQRcode", idasLogin},
        {"----x", "resetRemotePassword", idasLogin},
        {"----x", "updateRemoteAccess", idasLogin},
        {"----x", "deleteRemoteAccess", idasLogin},
        {"----x", "findRemoteAccessData", idasLogin},
        {"-----", "getLoginInformationForUser", cast.login},  // Bo's, with the right password
        {"----x", "createUserToken", {{"uid", owner}}},
        {"--x--", "createUserToken", {{"uid", cast.idasId}}},
        {"-----", "verifyToken", {{"token", cast.teacher.caller.session}}},
        {"xxxxx", "loginUserByProvider", {{"provider", "Skolon"}, {"accessToken", "Skolon|17|"}}},
        {"-x--x", "createQRCode", {{"url", "https://example.org"}}},
        {"----x", "createMyUserLoginLink", {{"userId", owner}}},
        {"-x--x", "createMyUserLoginQRcode", nullptr},
        {"-xx-x", "createNewBeat", smallBeat()},
        {"xxxxx", "getAllBeatsByStatus", {{"page", 1}, {"status", "published"}}},
        {"-----", "updateBeatStatus", {{"beatId", cast.beatId}, {"status", "rejected"}}},
        {"-xx-x", "likeBeat", {{"beatId", cast.beatId}}},
    };
    auto unlisted = Kelvaro::Backend::kelvaroProject().functions;
    for (const auto& [rights, function, data] : table) {
        unlisted.erase(function);
        std::string found;
        for (int role = 0; role < roleCount; ++role)
            found +=
                cast.works(role, [&](Person& person) { return person.call(function, data); }) ? 'x' : '-';
        CHECK_MESSAGE(found == rights, function);
    }
    for (auto& [function, unused] : unlisted) FAIL_CHECK(function << " needs its line in this table");
    CHECK_FALSE(
        cast.works(Student, [](Person& person) { return person.service.deleteUser(person.caller), Json(); }));
}

TEST_CASE("what a student has proven serves their own device only, and once") {
    School school;
    Person ida(school.folder);
    const Json who{{"uid", ida.call("getLoginInformationForUser", school.login).at("uid")}};
    CHECK(ida.service.call({"", now, "another copy"}, "createUserToken", who).contains("error"));
    CHECK(ida.call("createUserToken", who).contains("token"));
    CHECK(ida.call("createUserToken", who).contains("error"));
}

TEST_CASE("a student's new password ends the old one and its sessions, and turns no login on") {
    School school;
    Person ida(school.folder), atHome(school.folder);
    school.letIn(ida);
    const Json old =
        std::exchange(school.login, school.teacher.call("resetRemotePassword", school.access("ida")));
    CHECK_THROWS_WITH(ida.read(school.progress("ida")), "the session has ended");
    CHECK(atHome.call("getLoginInformationForUser", old).contains("error"));
    CHECK_NOTHROW(school.letIn(atHome));

    school.teacher.call("updateRemoteAccess", school.access("ida"));
    const Json newest = school.teacher.call("resetRemotePassword", school.access("ida"));
    CHECK(Person(school.folder).call("getLoginInformationForUser", newest).contains("error"));

    const engine::Pattern word("[a-z]{3}");  // of which some are rude
    for (const Json& login : {old, school.login, newest})
        CHECK_FALSE(word.isFoundIn(login.at("password").get<std::string>()));
}

TEST_CASE("after five wrong guesses even the right one has to wait") {
    School school;
    Person& person = school.teacher;
    person.call("updateUserData", {{"accountData", {{"pinCode", "secret1"}}}});
    const std::string rightForStudent = school.login.at("password");
    const std::function<bool(bool)> locks[] = {
        [&](bool isRight) {
            const CloudCredential credential{CloudCredential::password, isRight ? "secret1" : "guess",
                                             "Teacher@example.org"};
            return person.service.signIn(person.caller, credential).user.id == person.id;
        },
        [&](bool isRight) {
            return person.call("checkPinCode", {{"pinCode", isRight ? "secret1" : "0000"}}).at("valid") ==
                   true;
        },
        [&](bool isRight) {
            return person
                .call("getLoginInformationForUser",
                      {{"userName", "åsa"}, {"password", isRight ? rightForStudent : "guess"}})
                .contains("uid");
        },
    };
    for (auto& opens : locks) {
        for (int guess = 0; guess < 5; ++guess)
            CHECK_FALSE(isSlowedDown([&] {
                if (opens(false)) FAIL("a wrong guess has worked");
            }));
        CHECK(isSlowedDown([&] { opens(true); }));
        person.caller.date = person.caller.date.plus(31);
        CHECK(opens(true));
    }
}

TEST_CASE("guessing gets nowhere in a day, from one place or many, and doesn't lock the owner out at once") {
    auto guessesInADay = [](bool changesPlace, bool changesSubject, bool changesDevice) {
        Guesses guesses;
        int made = 0;
        for (int second = 0; second < 24 * 3600; second += 20) {
            const auto changed = [&](bool isChanged) { return std::to_string(isChanged * second); };
            const Guesses::Attempt attempt{changed(changesSubject), changed(changesPlace),
                                           changed(changesDevice)};
            made += !isSlowedDown([&] { guesses.count(attempt, now.plus(second)); });
        }
        return made;
    };
    CHECK(guessesInADay(false, false, false) < 110);
    CHECK(guessesInADay(true, false, true) < 130);
    CHECK(guessesInADay(false, true, false) < 140);
    CHECK(guessesInADay(false, true, true) < 1700);
}

TEST_CASE("nobody else's guesses keep an owner out, nor a school's pupils each other") {
    Guesses guesses;
    const auto guessAllDay = [&](const std::function<Guesses::Attempt(int)>& attempt) {
        for (int second = 0; second < 24 * 3600; second += 20)
            isSlowedDown([&] { guesses.count(attempt(second), now.plus(second)); });
    };
    const DateTime evening = now.plus(24 * 3600);
    guessAllDay([](int second) -> Guesses::Attempt { return {"mum", std::to_string(second)}; });
    CHECK_NOTHROW(guesses.count({"mum", "home", "tablet", /*wasRightBefore=*/true}, evening));
    CHECK(isSlowedDown([&] { guesses.count({"mum", "home", "new tablet"}, evening); }));
    for (int guess = 0; guess < 10; ++guess)
        isSlowedDown([&] { guesses.count({"passcode", "school", "pupil's tablet"}, evening); });
    CHECK_NOTHROW(guesses.count({"passcode", "school", "teacher's tablet"}, evening));
    guesses.forget("mum");
    CHECK_NOTHROW(guesses.count({"mum", "home", "new tablet"}, evening));

    guessAllDay([](int second) -> Guesses::Attempt { return {std::to_string(second), "school", "pupil"}; });
    CHECK_NOTHROW(guesses.count({"ida", "school", "Ida's tablet"}, evening));
}

TEST_CASE("strangers' guesses don't hold up the device that has signed up") {
    const TemporaryFolder folder;
    LocalCloud service(folder.path / "cloud", {});
    const auto signIn = [&](const std::string& device, const std::string& password) {
        service.signIn({"", now, device, device}, {CloudCredential::password, password, "mum@example.org"});
    };
    service.createUser({"", now, "tablet", "home"}, "mum@example.org", "secret1");
    int guessed = 0;
    while (!isSlowedDown([&] { signIn("stranger " + std::to_string(guessed), "guess"); })) ++guessed;
    CHECK(guessed == 25);
    CHECK_NOTHROW(signIn("tablet", "secret1"));
}

TEST_CASE("wrong guesses at a student's name don't tell whether there is one") {
    School school;
    const auto answersTo = [&](std::vector<std::string> names) {
        Person stranger(school.folder);
        names.insert(names.begin(), 4, names[0]);
        std::string answers;
        for (const std::string& name : names)
            answers += isSlowedDown([&] {
                stranger.call("getLoginInformationForUser", {{"userName", name}, {"password", "guess"}});
            })
                           ? 's'
                           : 'w';
        return answers;
    };
    const std::string blanks(300, ' ');
    CHECK(answersTo({"Åsa", "åsa", "asa", "Å s a", "ASA.", "Åsa" + blanks}) == "wwwwwssssw");
    CHECK(answersTo({"Åse", "åse", "ase", "Å s e", "ASE.", "Åse" + blanks}) == "wwwwwssssw");
}

TEST_CASE("a student gets in for the first time, however much strangers elsewhere have guessed") {
    School school;
    Person anybody(school.folder);
    const auto useDevice = [&](const std::string& address) {
        anybody.caller = {.date = now, .copy = createToken(), .origin = address};
    };
    for (int stranger = 0; stranger < 30; ++stranger) {
        useDevice(std::to_string(stranger % 3));
        CHECK(anybody.call("getLoginInformationForUser", {{"userName", "Åsa"}, {"password", "guess"}})
                  .contains("error"));
    }
    useDevice("home");
    CHECK_NOTHROW(school.letIn(anybody));
}

TEST_CASE("a script at a school's one address keeps nobody else there out") {
    Guesses guesses;
    int tablets = 0;
    const auto isLetIn = [&](const std::string& name, double second, bool isRight = true) {
        const Guesses::Attempt attempt{name, "school", std::to_string(++tablets)};
        if (isSlowedDown([&] { guesses.count(attempt, now.plus(second)); })) return false;
        if (isRight) guesses.forgive(attempt, now.plus(second));
        return true;
    };
    for (const char* pupil : {"Ida", "Bo"}) CHECK(isLetIn(pupil, -7 * 24 * 3600));
    int guessed = 0;
    const auto guess = [&](double second) {
        for (int i = 0; i < 500; ++i) guessed += isLetIn("nr " + std::to_string(tablets), second, false);
    };
    guess(0);
    CHECK((isLetIn("Bo", 1) && isLetIn("Bo", 2)));
    CHECK(isLetIn("Ida", 3, /*isRight=*/false));
    CHECK_FALSE(isLetIn("Ida", 4));
    CHECK(isLetIn("Ida", 64));

    const auto newClass = [&](double second) {
        int count = 0;
        for (int pupil = 0; pupil < 30; ++pupil)
            count += isLetIn("new pupil " + std::to_string(pupil), second);
        return count;
    };
    guess(70);
    CHECK(newClass(70) == 0);
    guess(131);
    CHECK(newClass(131) == 30);
    CHECK(guessed < 160);
}

TEST_CASE("whoever knows an old password or registered first has no way left in after a reset") {
    const TemporaryFolder folder;
    std::string mail;
    Person stranger(folder), child(folder);
    LocalCloud service(
        folder.path / "cloud", Kelvaro::Backend::kelvaroProject(),
        {.sendMail = [&](auto& sent) { mail = sent.text; }, .pagesAddress = [] { return ""; }});
    const auto resetPassword = [&](const std::string& password) {
        service.sendPasswordReset({"", now}, "mum@example.org");
        const std::string token = mail.substr(mail.find("token=") + 6, 64);
        const std::string form = Kelvaro::Backend::resetPage(service, {"", now}, token, "");
        const bool haveOthersEnded = service.resetPassword({"", now}, token, password);
        CHECK((form.find("students") != form.npos) == haveOthersEnded);  // it is said beforehand
        return haveOthersEnded;
    };
    stranger.enter(service.createUser(stranger.caller, "mum@example.org", "secret1"));
    stranger.call("createAccount", {{"accountData", {{"accountType", "school"}}}});
    stranger.write({"users-groups", stranger.id, "red"}, {{"name", "Red"}});
    const Json access{{"userName", "ida"}, {"uid", stranger.id}, {"gid", "red"}, {"pid", "ida"}};
    Json member{
        {"ownerId", stranger.id}, {"groupId", "red"}, {"playerId", "ida"}, {"updates", {{"name", "Ida"}}}};
    stranger.call("createPlayerGroupMember", member);
    const Json login = stranger.call("AddNewRemoteUser", access);
    Person pupil(folder);
    const Json found = pupil.call("getLoginInformationForUser", login);
    pupil.enterWithToken(pupil.call("createUserToken", {{"uid", found.at("uid")}}).at("token"));
    CHECK_THROWS(Kelvaro::Backend::setModerator(folder.path / "cloud", "mum@example.org", true));

    // Signing in takes a while, in which the password changes.
    std::vector<std::future<std::string>> sessions;
    for (int i = 0; i < 4; ++i)
        sessions.push_back(std::async(std::launch::async, [&, i] {
            try {
                const CloudCaller caller{"", now, "", std::to_string(i)};
                return service.signIn(caller, {CloudCredential::password, "secret1", "mum@example.org"})
                    .token;
            } catch (const CloudError&) {
                return std::string("refused");
            }
        }));
    CHECK(resetPassword("secret2"));
    for (auto& session : sessions)
        CHECK_THROWS_WITH(service.read({session.get(), now}, {"users", stranger.id}),
                          "the session has ended");
    for (Person* before : {&stranger, &pupil})
        CHECK_THROWS_WITH(before->read({"users", before->id}), "the session has ended");
    CHECK(child.call("getLoginInformationForUser", login).contains("error"));
    CHECK_NOTHROW(Kelvaro::Backend::setModerator(folder.path / "cloud", "mum@example.org", true));

    // Now she may forget it again without ending what she has set up herself.
    Person mum(folder);
    mum.enter(service.signIn(mum.caller, {CloudCredential::password, "secret2", "mum@example.org"}));
    CHECK(mum.call("findRemoteAccessData", access).at("data").at("needsPassword") == true);
    const Json hers = mum.call("resetRemotePassword", access);
    mum.call("updateRemoteAccess", {{"uid", mum.id}, {"pid", "ida"}, {"updates", {{"disabled", false}}}});
    CHECK_FALSE(resetPassword("secret3"));
    CHECK(child.call("getLoginInformationForUser", hers).contains("uid"));
}

TEST_CASE("whoever registered first with another's address is a stranger again after the reset") {
    const TemporaryFolder folder;
    std::string mail;
    LocalCloud service(
        folder.path / "cloud", {},
        {.sendMail = [&](auto& sent) { mail = sent.text; }, .pagesAddress = [] { return ""; }});
    const auto isHeldUp = [&](const std::string& device) {
        return isSlowedDown([&] {
            service.signIn({"", now, device, device},
                           {CloudCredential::password, "guess", "mum@example.org"});
        });
    };
    service.createUser({"", now, "first", "first"}, "mum@example.org", "secret1");
    service.sendPasswordReset({"", now}, "mum@example.org");
    service.resetPassword({"", now}, mail.substr(mail.find("token=") + 6, 64), "secret2");
    for (int stranger = 0; !isHeldUp(std::to_string(stranger));) ++stranger;
    CHECK(isHeldUp("first"));
}

TEST_CASE("a reset link is good for an hour, and nobody's mailbox is flooded") {
    const TemporaryFolder folder;
    std::string mail;
    int letters = 0;
    LocalCloud service(
        folder.path / "cloud", {},
        {.sendMail = [&](auto& sent) { mail = sent.text, ++letters; }, .pagesAddress = [] { return ""; }});
    service.createUser({"", now}, "mum@example.org", "secret1");
    for (int wish = 0; wish < 5; ++wish) service.sendPasswordReset({"", now}, "mum@example.org");
    CHECK(letters == 3);  // while nobody has proven whose address it is
    CHECK(isSlowedDown([&] { service.sendPasswordReset({"", now}, "MUM@example.org"); }));
    const std::string token = mail.substr(mail.find("token=") + 6, 64);
    CHECK(service.isResetOpen({"", now.plus(3500)}, token));
    CHECK_THROWS(service.resetPassword({"", now.plus(3700)}, token, "secret2"));
    CHECK_THROWS(service.signIn({"", now}, {CloudCredential::customToken, token}));

    // Who has guessed in vain gets in with the new password at once.
    const CloudCredential secret2{CloudCredential::password, "secret2", "mum@example.org"};
    for (int guess = 0; guess < 6; ++guess) CHECK_THROWS(service.signIn({"", now}, secret2));
    service.resetPassword({"", now}, token, "secret2");
    CHECK_NOTHROW(service.signIn({"", now}, secret2));

    letters = 0;
    const DateTime later = now.plus(2 * 24 * 3600);
    const auto ask = [&](const std::string& device) {
        service.sendPasswordReset({"", later, device, "elsewhere"}, "mum@example.org");
    };
    for (int stranger = 0; !isSlowedDown([&] { ask(std::to_string(stranger)); });) ++stranger;
    CHECK(letters == 10);
    service.sendPasswordReset({"", later.plus(4 * 3600), "new", "home"}, "mum@example.org");
    CHECK(letters == 11);
}

TEST_CASE("strangers who ask for reset mails don't use up those of the owner's own device") {
    const TemporaryFolder folder;
    int letters = 0;
    LocalCloud service(folder.path / "cloud", {},
                       {.sendMail = [&](auto&) { ++letters; }, .pagesAddress = [] { return ""; }});
    const auto ask = [&](const std::string& device) {
        service.sendPasswordReset({"", now, device, device}, "mum@example.org");
    };
    service.createUser({"", now, "tablet", "tablet"}, "mum@example.org", "secret1");
    for (int stranger = 0; !isSlowedDown([&] { ask("stranger " + std::to_string(stranger)); });) ++stranger;
    CHECK(letters == 3);
    for (int wish = 0; wish < 5; ++wish) ask("tablet");
    CHECK(letters == 6);
    CHECK(isSlowedDown([&] { ask("tablet"); }));
}

TEST_CASE("whoever asks for a reset mail learns nothing of who has an account") {
    const TemporaryFolder folder;
    const auto fail = [] { throw CloudError(CloudError::Code::Failure, "no mail"); };
    bool isServerThere = true, isMailTaken = true;
    LocalCloud service(folder.path / "cloud", {},
                       {.sendMail = [&](auto&) { isMailTaken ? void() : fail(); },
                        .checkMailServer = [&] { isServerThere ? void() : fail(); },
                        .pagesAddress = [] { return ""; }});
    service.createUser({"", now}, "mum@example.org", "secret1");
    for (const char* address : {"mum@example.org", "who@example.org"}) {
        isServerThere = true;
        for (const bool isTaken : {true, false}) {
            isMailTaken = isTaken;
            const auto began = std::chrono::steady_clock::now();
            CHECK(service.sendPasswordReset({"", now}, address));
            CHECK(std::chrono::steady_clock::now() - began > std::chrono::milliseconds(1900));
        }
        isServerThere = false;
        CHECK_THROWS_WITH(service.sendPasswordReset({"", now}, address), "no mail");
    }
}
