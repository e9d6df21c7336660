/*
 * Calls the service directly, without the app, and checks what each caller may read, write and
 * call, and what is left in the store afterwards. People made on the same folder share one store,
 * so that what one does can be seen by another. Time passes only where a case moves caller.date.
 * Some cases open the store's file themselves, to put in amounts or older states that would be
 * slow or impossible to reach by calls. A refusal comes in two forms, a thrown CloudError or an
 * answer with "error" in it, and the checks keep them apart.
 */
#include <doctest/doctest.h>

#include "engine/core/ReadFile.h"
#include "engine/text/Characters.h"
#include "service/functions/Student.h"
#include "tests/Moderator.h"
#include "tests/service/School.h"

using namespace backendTests;

TEST_CASE("an account becomes a family's once, and its first player goes on with what it has played") {
    TemporaryFolder folder;
    Person mum(folder, "mum@example.org");
    mum.write({"users", mum.id, "userData_fablink"},
              {{"userTotalStars", 12}, {"studentsName", "Ida"}, {"useDoReMi", true}});
    CHECK(mum.call("convertToFamilyAccount").contains("success"));
    // The account is a family's already, and asking for the same again succeeds without a second
    // group or player, as the counts of one below show. Only another type is refused.
    CHECK(mum.call("createAccount", {{"accountData", {{"accountType", "family"}}}}).contains("success"));
    CHECK(mum.call("createAccount", {{"accountData", {{"accountType", "school"}}}}).contains("error"));
    CHECK(mum.read({"users", mum.id, "isFamilyAccount"}) == true);

    const Json groups = mum.call("getAssignedGroups", {{"ownerId", mum.id}}).at("groups");
    REQUIRE(groups.size() == 1);
    CHECK(groups.front().at("name") == "Family");
    CHECK(groups.front().at("memberCount") == 1);
    const Json player = mum.read({"users-groupMembers", mum.id, groups.front().at("groupId")}).front();
    CHECK((player.at("totalStars_fablink") == 12 && player.at("name") == "Ida"));
    // The stars and the name have moved to the player. The setting isn't part of what was played,
    // so it stays with the account.
    CHECK(mum.read({"users", mum.id, "userData_fablink"}) == Json{{"useDoReMi", true}});
    CHECK(mum.read({"users-oldPlayers-fablink", mum.id, player.at("playerId"), "userTotalStars"}) == 12);
}

TEST_CASE("nobody gets at what is another account's") {
    School school;
    const std::string& teacher = school.teacher.id;
    Person nobody(school.folder), stranger(school.folder, "stranger@example.org");
    // A student's node names its teacher as ownerId. Anybody may write this into a node of their
    // own, so it must open nothing by itself.
    stranger.write({"users", stranger.id, "ownerId"}, teacher);
    for (Person* person : {&nobody, &stranger}) {
        // The empty path is the root, and "users" alone is everybody. Both would include the
        // teacher's node, so they have to be refused like the node itself, and so has an empty
        // key.
        for (const CloudPath& path : {CloudPath{},
                                      {"users"},
                                      {"students"},
                                      {"users", teacher},
                                      {"users", ""},
                                      {"users-groups", teacher},
                                      school.progress("ida")}) {
            CHECK_THROWS_WITH(person->read(path), "permission denied");
            // Writing null deletes, so this asks whether a stranger could remove what is there.
            CHECK_THROWS_WITH(person->write(path, nullptr), "permission denied");
        }
        for (const char* function :
             {"createPlayerGroupMember", "updatePlayerGroupMember", "deletePlayerGroupMember"})
            CHECK_THROWS_WITH(person->call(function, school.member("ida")), "permission denied");
        for (const char* function :
             {"AddNewRemoteUser", "updateRemoteAccess", "deleteRemoteAccess", "findRemoteAccessData"})
            CHECK_THROWS_WITH(person->call(function, school.access("ida")), "permission denied");
        CHECK_THROWS_WITH(person->call("createMyUserLoginLink", {{"userId", teacher}}), "permission denied");
        CHECK_FALSE(person->call("createUserToken", {{"uid", teacher}}).contains("token"));
    }
    // Nor along with what is one's own.
    CHECK_THROWS_WITH(stranger.service.write(stranger.caller, {{{"users", stranger.id, "name"}, "Stranger"},
                                                               {school.progress("ida"), nullptr}}),
                      "permission denied");
    CHECK(stranger.call("getAssignedGroups", {{"ownerId", teacher}}) == Json{{"success", false}});
    // The argument isn't an object. That has to end as a CloudError, which a caller can deal with,
    // and not as an error of the JSON library.
    CHECK_THROWS_AS(school.teacher.call("createAccount", 5), CloudError);
    CHECK_THROWS_AS(school.teacher.call("noSuchFunction"), CloudError);
}

TEST_CASE("a student's login opens their own progress and nothing else, while the teacher allows it") {
    School school;
    Person ida(school.folder);
    // Ida has a login already and gets no second one. Bo is to have the same name, which is taken,
    // so a 2 is added to his.
    CHECK(school.teacher.call("AddNewRemoteUser", school.access("ida")).contains("error"));
    CHECK(school.teacher.call("AddNewRemoteUser", school.access("bo")).at("userName") == "Åsa2");
    CHECK(ida.call("getLoginInformationForUser", {{"userName", "Åsa"}, {"password", "guess"}})
              .contains("error"));
    school.login["userName"] = "a\u030aSA";  // by another keyboard, with capitals locked
    // Capitals must not matter in a password that was given out, either.
    school.login["password"] = upperCase(school.login.at("password").get<std::string>());
    school.letIn(ida);

    ida.write(school.progress("ida"), {{"userTotalStars", 6}});
    CHECK(ida.read({"users", ida.id, "ownerId"}) == school.teacher.id);
    CHECK(ida.call("getAssignedGroups", {{"ownerId", school.teacher.id}}).at("groups").contains("red"));
    // A student may see who is in the group, but not how the others are getting on, as the next
    // line checks.
    CHECK(ida.read({"users-groupMembers", school.teacher.id, "red"}).size() == 2);
    CHECK_THROWS(ida.read(school.progress("bo")));
    CHECK_THROWS(ida.read({"users", school.teacher.id}));
    CHECK_THROWS(ida.write({"users-groupMembers", school.teacher.id, "red", "bo"}, nullptr));
    CHECK_THROWS(ida.call("deleteUserData"));

    // From here the access is disabled. This has to reach the session Ida has open, not only new
    // logins: she can no longer read even her own progress.
    CHECK(school.teacher.call("updateRemoteAccess", school.access("ida")).at("success") == true);
    CHECK(school.teacher.call("findRemoteAccessData", school.access("ida")).at("data").at("disabled") ==
          true);
    CHECK(school.teacher.call("createRemoteLoginQRcode", school.access("ida")).contains("error"));
    CHECK_THROWS(ida.read(school.progress("ida")));
    CHECK(Person(school.folder).call("getLoginInformationForUser", school.login).contains("error"));
    CHECK(school.teacher.call("deleteRemoteAccess", school.access("ida")).contains("success"));
    // Taking away the login leaves what was played with it.
    CHECK(school.teacher.read(school.progress("ida")).at("userTotalStars") == 6);

    Json access = school.access("ida");
    // A limit on names has to count characters: in UTF-8 each of these letters and signs takes
    // three bytes.
    access["userName"] = "கார்த்திகேயன் சுப்பிரமணியம்";  // long only in bytes
    school.login = school.teacher.call("AddNewRemoteUser", access);
    CHECK(school.login.at("userName") == access["userName"]);
    Person anew(school.folder);
    school.letIn(anew);
}

TEST_CASE("a student's name is found as the keyboard at home writes it, and stays one student's") {
    School school;
    // The left name is what the teacher enters and the right what the student types. Between them
    // lie accents, letters such as Ł and ø, the dotted and dotless i, ß as ss, the Greek sigma at
    // the end of a word, capitals, spaces, dots and the shape of the apostrophe.
    for (const auto& [name, typed] : std::map<std::string, std::string>{{"Łukasz", "lukasz"},
                                                                        {"İpek", "IPEK"},
                                                                        {"SeánO’Brien", "Sean O'Brien"},
                                                                        {"MaxM.", "Max M"},
                                                                        {"Søren", "soren"},
                                                                        {"Aslı Đorđe", "ASLI DORDE"},
                                                                        {"Αλέξης", "ΑΛΕΞΗΣ"},
                                                                        {"Großmann", "grossmann"},
                                                                        {"राम", "राम"},
                                                                        {"Игорь", "игорь"},
                                                                        {"李小", "李 小"}}) {
        CAPTURE(name);
        Json access = school.access("bo");
        access["userName"] = name;
        const Json login = school.teacher.call("AddNewRemoteUser", access);
        CHECK(login.at("userName") == name);
        Person bo(school.folder);
        // Gives the player's id, or an empty text where the login is refused, so that one lambda
        // serves both checks.
        const auto entered = [&](const std::string& userName) {
            return bo
                .call("getLoginInformationForUser",
                      {{"userName", userName}, {"password", login.at("password")}})
                .value("pid", "");
        };
        CHECK(entered(typed) == "bo");
        // Bo can have only one login at a time, so without this the next name would be refused.
        // The name must also stop working at once.
        CHECK(school.teacher.call("deleteRemoteAccess", access).contains("success"));
        CHECK(entered(typed).empty());
    }
    Json access = school.access("bo");
    access["userName"] = "Asa";  // Åsa is there already
    // Asa and Åsa are the same when typed on a plain keyboard. If both were given out as they are,
    // "asa" could mean two students.
    CHECK(school.teacher.call("AddNewRemoteUser", access).at("userName") == "Asa2");
    {
        // The braces close this connection before the service is called again.
        Sqlite data(school.folder.path / "cloud");  // as an earlier version left it
        LocalTree tree(data);
        data.transact([&] {
            tree.remove({"studentIndex", "plainNames"});
            // The index says that it is made although its plain names are gone. Typing "asa" must
            // find Ida even so.
            tree.set({"studentIndex", "isMade"}, true);
        });
    }
    school.login["userName"] = "asa";
    CHECK(school.teacher.call("getLoginInformationForUser", school.login).at("pid") == "ida");
}

TEST_CASE("members and groups change, and take with them what was only theirs") {
    School school;
    Person& teacher = school.teacher;
    teacher.write({"users-groups", teacher.id, "blue"}, {{"name", "Blue"}});
    teacher.write({"users-groupMembers", teacher.id, "blue", "bo"}, {{"name", "bo"}});
    // Who leaves one of two groups keeps the login for the other.
    Json inBlue = school.member("ida");
    inBlue["groupId"] = "blue";
    // Ida joins blue and leaves it again, and is still in red, so neither her login nor her
    // progress may go.
    teacher.call("createPlayerGroupMember", inBlue);
    teacher.call("deletePlayerGroupMember", inBlue);
    CHECK(teacher.call("getLoginInformationForUser", school.login).at("pid") == "ida");

    teacher.call("updatePlayerGroup", {{"groupId", "red"}, {"updates", {{"name", "Crimson"}}}});
    // Updates have to be names with values. Anything else is refused and leaves the group as it
    // was.
    CHECK_THROWS(teacher.call("updatePlayerGroup", {{"groupId", "red"}, {"updates", {"Crimson"}}}));
    teacher.call("deletePlayerGroupMember", school.member("ida"));
    // Two members less Ida is one. The comparison is with the whole node, so nothing else may have
    // been added to it.
    CHECK(teacher.read({"users-groups", teacher.id, "red"}) == Json{{"memberCount", 1}, {"name", "Crimson"}});
    CHECK(teacher.read(school.progress("ida")).is_null());
    // A device that was away doesn't bring her back.
    CHECK_THROWS(teacher.write(school.progress("ida"), {{"userTotalStars", 3}}));
    // An id that was deleted stays barred, also for the teacher, or a late request would make her
    // anew without a login.
    CHECK_THROWS(teacher.call("createPlayerGroupMember", school.member("ida")));
    CHECK(teacher.call("getLoginInformationForUser", school.login).contains("error"));
    CHECK_THROWS(teacher.call("updatePlayerGroupMember", school.member("ida")));

    teacher.call("deletePlayerGroup", {{"groupId", "red"}});
    CHECK(teacher.read({"users-groupMembers", teacher.id, "red"}).is_null());
    // Bo was put in blue as well, so he outlives the group red and keeps what he has played.
    CHECK_FALSE(teacher.read(school.progress("bo")).is_null());
}

TEST_CASE("a school of a thousand students deletes a group, and all of it, however many others there are") {
    School school;
    Person& teacher = school.teacher;
    // As many fields as a real member has, since the size of what is read and written counts here,
    // not only the number.
    const auto fields = [&](const std::string& id) -> Json {
        return {{"playerId", id},         {"name", "Child " + id},           {"status", "active"},
                {"iconColor", "#2F7FD6"}, {"creationDate", now.shortText()}, {"totalStars_fablink", 3}};
    };
    std::string last;
    // Twenty groups of fifty make the thousand. Deleting the last one must not depend on the
    // nineteen others.
    for (int groupNr = 0; groupNr < 20; ++groupNr) {
        last = createUuid();
        Json members = Json::object();
        for (int nr = 0; nr < 50; ++nr) {
            const std::string id = createUuid();
            members[id] = fields(id);
        }
        teacher.write({"users-groups", teacher.id, last}, {{"groupId", last}, {"name", "Group"}});
        teacher.write({"users-groupMembers", teacher.id, last}, members);
    }
    CHECK(teacher.call("deletePlayerGroup", {{"groupId", last}}).at("success") == true);
    CHECK(teacher.read({"users-groupMembers", teacher.id, last}).is_null());

    // Students of others, more than one request may read.
    Sqlite data(school.folder.path / "cloud");
    LocalTree tree(data);
    for (int part = 0; part < 5; ++part) {
        // The allowance is what one request may use. It is renewed for each part, as if five
        // requests had come one after the other.
        tree.allowance = {};
        data.transact([&] {
            // Five parts of 40 students with 100,000 characters each make 20 million. Deleting the
            // account can succeed only if it finds its own students without reading these.
            for (int nr = 0; nr < 40; ++nr)
                tree.set({"students", createUuid()}, {{"groupId", std::string(100'000, 'x')}});
        });
    }
    CHECK(teacher.call("deleteUserData").at("success") == true);
    // A refused login is an answer without a uid, and it is at() that throws.
    CHECK_THROWS(Person(school.folder).call("getLoginInformationForUser", school.login).at("uid"));
}

TEST_CASE("an account gives out logins for the largest school, and no more than can end in one request") {
    School school;
    const auto giveOut = [&](int count) {
        Sqlite data(school.folder.path / "cloud");
        LocalTree tree(data);
        Json players;
        for (int nr = 0; nr < count; ++nr) players["player " + std::to_string(nr)] = "somebody";
        // set replaces the whole list, so the second call below leaves 5,000 logins and not
        // 11,000.
        data.transact([&] { tree.set({"studentIndex", "players", school.teacher.id}, players); });
    };
    giveOut(6'000);
    CHECK(school.teacher.call("AddNewRemoteUser", school.access("bo")).contains("error"));
    giveOut(5'000);
    // 5,000 leave room for one more, while 6,000 were too many. The limit lies between them, and a
    // refused try must not keep the next from succeeding.
    CHECK(school.teacher.call("AddNewRemoteUser", school.access("bo")).contains("password"));
}

TEST_CASE("a student gets a name of their own, however many have the same") {
    School school;
    {
        Sqlite data(school.folder.path / "cloud");
        LocalTree tree(data);
        data.transact([&] {
            const Json ida = tree.get({"studentIndex", "players", school.teacher.id, "ida"});
            // The student's entry is made large, and 298 names, from Åsa2 to Åsa299, then lead to
            // it. Whoever read the entry for each name while looking for a free one would read
            // about 30 million characters, more than one request may.
            tree.set({"students", ida, "groupId"}, std::string(100'000, 'x'));
            for (int number = 2; number < 300; ++number)
                tree.set({"studentIndex", "names", sha256(Kelvaro::nameKey("Åsa" + std::to_string(number)))},
                         ida);
        });
    }
    school.login = school.teacher.call("AddNewRemoteUser", school.access("bo"));
    Person bo(school.folder);
    school.letIn(bo);
    // The 3 stars are Bo's own, so his login hasn't ended up at the student who has all the other
    // names.
    CHECK(bo.read(school.progress("bo")) == Json{{"userTotalStars", 3}});
}

TEST_CASE("nobody fills the gallery's review, neither for their school nor for everybody") {
    School school;
    // Each tune gets a speed of its own, since the same one sent twice would take only one place.
    // sendAll holds this lambda by reference, so the count goes on from person to person.
    auto send = [speed = 0](Person& person) mutable {
        return person.call("createNewBeat", smallBeat(++speed));
    };
    const auto sendAll = [&](Person& person) {
        int sent = 0;
        while (!send(person).contains("error")) ++sent;
        return sent;
    };
    Person ida(school.folder), moderator(school.folder, "moderator@example.org");
    makeModerator(school.folder.path / "cloud", "moderator@example.org");
    school.letIn(ida);
    const Json first = send(ida);
    // With the first that makes ten for a student. The teacher then gets 50, so 60 of the school's
    // are waiting together.
    CHECK(sendAll(ida) == 9);
    CHECK(sendAll(school.teacher) == 50);
    // A tune that has been published no longer waits, so exactly one place is free again.
    moderator.call("updateBeatStatus", {{"beatId", first.at("beatId")}, {"status", "published"}});
    CHECK(sendAll(ida) == 1);

    Person stranger(school.folder);
    // From another origin, so that these three are counted together and apart from the school.
    stranger.caller.origin = "elsewhere";
    std::vector<int> sent;
    for (const char* email : {"a@example.org", "b@example.org", "c@example.org"}) {
        stranger.enter(stranger.service.createUser(stranger.caller, email, "secret1"));
        sent.push_back(sendAll(stranger));
    }
    // Each further account from the same origin gets half of what the one before it got, so new
    // accounts soon bring nothing more.
    CHECK(sent == std::vector{60, 30, 15});
    // However many are waiting, the moderator can still send.
    CHECK(send(moderator).contains("beatId"));
}

TEST_CASE("a tune whose answer was lost waits for review once, and again only after it has changed") {
    School school;
    const auto send = [&](int speed) {
        return school.teacher.call("createNewBeat", smallBeat(speed)).at("beatId");
    };
    const Json first = send(1);
    // The second answer names the tune that is waiting already, so a device that never got the
    // first can simply send again.
    CHECK(send(1) == first);
    school.teacher.caller.date = now.plus(1);
    const Json second = send(2);
    CHECK(second != first);
    CHECK(send(2) == second);
}

TEST_CASE("no secret is in the service's file, and nothing of an account that was deleted") {
    School school;
    auto isInFile = [&](const std::string& text) {
        const auto file = school.folder.path / "cloud";
        // SQLite keeps recent changes in a log beside the file until they are moved over, so a
        // search in the file alone could miss them.
        return (*readFile(file) + readFile(file.string() + "-wal").value_or("")).find(text) !=
               std::string::npos;
    };
    school.teacher.call("updateUserData", {{"accountData", {{"city", "Lundby"}, {"pinCode", "pin-4711"}}}});
    const std::string token =
        school.teacher.call("createUserToken", {{"uid", school.teacher.id}}).at("token");
    // The city is kept as it is. Finding it shows that the search works, without which the next
    // line would prove nothing.
    CHECK(isInFile("Lundby"));
    CHECK_FALSE((isInFile("pin-4711") || isInFile(school.login.at("password")) || isInFile(token)));

    school.teacher.call("deleteUserData");
    // SQLite may leave deleted rows in unused parts of its file. This looks at the bytes, so it is
    // not enough that queries find nothing.
    for (const std::string& trace : {school.teacher.id, std::string("Lundby"), std::string("Åsa")})
        CHECK_FALSE(isInFile(trace));
    CHECK_THROWS(Person(school.folder).enterWithToken(token));
}

TEST_CASE("a login link signs its maker in on one device") {
    TemporaryFolder folder;
    Person mum(folder, "mum@example.org"), elsewhere(folder);
    const Json link = mum.call("createMyUserLoginLink", {{"userId", mum.id}, {"createQRCode", true}});
    CHECK(link.at("qrcode").at("dataURL").get<std::string>().starts_with("data:image/svg+xml,"));
    // A QR code holds at most 2,953 bytes, so 5,000 can't fit. That has to come back as an answer
    // with an error.
    CHECK(mum.call("createQRCode", {{"url", std::string(5000, 'x')}}).contains("error"));
    // The token is whatever follows the last equals sign of the address.
    const std::string url = link.at("url"), token = url.substr(url.rfind('=') + 1);

    CHECK(elsewhere.call("verifyToken", {{"token", token}}).at("tokenData").at("uid") == mum.id);
    elsewhere.enterWithToken(token);
    CHECK(elsewhere.id == mum.id);

    // Who got no answer tries again. Whoever has taken a picture of the link doesn't get in.
    Person onlooker(folder);
    for (const auto& [device, isValid] : {std::pair(&elsewhere, true), {&onlooker, false}}) {
        // Without a session the service has to know the device by the rest of what its caller
        // sends. That is what tells the one that used the link from the onlooker.
        device->caller.session.clear();
        CHECK(device->call("verifyToken", {{"token", token}}).at("valid") == isValid);
    }
    CHECK_THROWS(onlooker.enterWithToken(token));
    CHECK_NOTHROW(elsewhere.enterWithToken(token));
    // One second past ten minutes the link is spent even for the device that used it. Trying again
    // is meant for a lost answer, not for signing in later.
    elsewhere.caller.date = now.plus(601);
    CHECK_THROWS(elsewhere.enterWithToken(token));
}

TEST_CASE("a login link that nobody has used ends after a month") {
    TemporaryFolder folder;
    Person mum(folder, "mum@example.org"), elsewhere(folder);
    const std::string url = mum.call("createMyUserLoginLink", {{"userId", mum.id}}).at("url"),
                      token = url.substr(url.rfind('=') + 1);
    // 31 days in seconds, with no use before it, so only the link's age can be the reason.
    elsewhere.caller.date = now.plus(31 * 24 * 3600);
    CHECK(elsewhere.call("verifyToken", {{"token", token}}).at("valid") == false);
}

TEST_CASE("a device stays signed in until it hasn't been used for a year") {
    constexpr double month = 30 * 24 * 3600;
    TemporaryFolder folder;
    Person mum(folder, "mum@example.org");
    // The gaps are 5, 6, 6 and 7 months. Each is under a year though the last use is two years
    // after the start, so the year has to count from the last use and not from signing in.
    for (const int used : {5, 11, 17, 24}) {
        mum.caller.date = now.plus(used * month);
        CHECK_NOTHROW(mum.read({"users", mum.id}));
    }
    // 13 months of 30 days after the last use are 390 days, more than a year.
    mum.caller.date = now.plus(37 * month);
    CHECK_THROWS_WITH(mum.read({"users", mum.id}), "the session has ended");
}

TEST_CASE("the school platform's token is exchanged for one of ours") {
    TemporaryFolder folder;
    Person pupil(folder);
    const std::string token = "Skolon|17|pupil@example.org";
    CHECK(pupil.call("loginUserByProvider", {{"provider", "Skolon"}, {"accessToken", "guess"}})
              .contains("error"));
    pupil.enterWithToken(
        pupil.call("loginUserByProvider", {{"provider", "Skolon"}, {"accessToken", token}}).at("userToken"));
    // The middle part of the token is the pupil's id at the provider, and it is kept with the
    // account.
    CHECK(pupil.read({"users", pupil.id, "providerUID"}) == "17");
}

TEST_CASE("a school with more students than one request may read can get a new password, and leave") {
    constexpr int classes = 5, pupils = 40;
    const TemporaryFolder folder;
    std::string mail;
    LocalProject project = kelvaroProject();
    // A function only for this case. It stores a whole class in one request, as the caller's own
    // students, and the class number in each name keeps the ids apart.
    project.functions["addClass"] = [](LocalRequest& request, const Json& number) {
        for (int pupil = 0; pupil < pupils; ++pupil) {
            const std::string name = number.dump() + "-" + std::to_string(pupil);
            Student{.userId = name,
                    .userName = name,
                    .ownerId = request.userId,
                    .groupId = std::string(100'000, 'x'),
                    .playerId = name}
                .store(request);
        }
        return Json();
    };
    // The letter ends up in mail, which is declared before the service and so outlives it.
    LocalCloud service(
        folder.path / "cloud", project,
        {.sendMail = [&](auto& sent) { mail = sent.text; }, .pagesAddress = [] { return ""; }});
    CloudCaller teacher{service.createUser({"", now}, "teacher@example.org", "secret1").token, now};
    for (int number = 0; number < classes; ++number) service.call(teacher, "addClass", number);

    service.sendPasswordReset({"", now}, "teacher@example.org");
    // "token=" has 6 characters, and the 64 after it are the token. Setting the password must work
    // without going through all the students.
    CHECK(service.resetPassword({"", now}, mail.substr(mail.find("token=") + 6, 64), "secret2"));
    // Signing in with secret2 shows that the new password holds, and gives the session for what
    // follows.
    teacher.session =
        service.signIn({"", now}, {CloudCredential::password, "secret2", "teacher@example.org"}).token;
    // Leaving has to take all 200 students along, though together they are too much for one
    // request.
    CHECK_NOTHROW(service.deleteUser(teacher));
}
