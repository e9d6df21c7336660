/*
 * Takes profiles from memory to disk and back, and checks that stars and recordings stay with the
 * child they belong to. Some cases work on the bytes alone, through writeProfiles and
 * readProfiles. The others let a JUserManager on a Stage select children and note results, and
 * then look into savedUsers.gd, its .previous copy and the folder of each profile. Where a profile
 * file has to be there from the start, it is written first and the scene opened after it.
 */
#include "challenges/profiles/JUserManager.h"
#include "challenges/records/ProfileFile.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "tests/Stage.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// The result goes to picture 49, the last index of a list of fifty, so a round trip has to carry a
// whole list and not just its beginning.
JUser playedProfile(const std::string& name) {
    JUser user{.userName = name, .userProfileNr = 3, .skinSelection = 2, .hairColor = {1, 0, 0.5f, 255}};
    user.noteResult(LevelKind::questions, 49, {1, 0, 1}, {12.5f, 2, 3});
    return user;
}

constexpr const char* withManager = R"([{"name": "manager", "JUserManager": {}}])";

}  // namespace

TEST_CASE("profiles are read as they were written") {
    // The lists run from none at all to a name beyond ASCII, one of 200 characters, whose length
    // no longer fits the seven bits that one length byte holds in this format, and a profile
    // without any data.
    for (const auto& users :
         {std::vector<JUser>{}, {playedProfile("Þóra"), playedProfile(std::string(200, 'x')), JUser()}})
        CHECK(readProfiles(writeProfiles(users)) == users);
}

TEST_CASE("an older file from another writer is read, and its profile grows when it is selected") {
    Stage stage;
    // Written before the scene opens, so that the manager finds it when it starts.
    files().write("savedUsers.gd", testFile("fuzz/corpus/profiles-older"));
    stage.open(withManager);
    JUserManager& manager = stage.the<JUserManager>();
    REQUIRE(manager.savedUsers.size() == 2);
    CHECK(manager.savedUsers[0]->starsCollected.size() == 3);
    // Before this call the stars are still the three entries of the older file; the checks below
    // expect the longer lists and an ID of 36 characters only once the profile is selected.
    manager.selectUser(0);
    JUser& user = *manager.selectedUser;
    CHECK(user.userID.size() == 36);
    CHECK(user.jUserVariablesLevelType3.size() == 50);
    CHECK(user.starsOf(LevelKind::questions, 1) == JUser::Stars{1, 0, 1});
    CHECK(user.statisticsOf(LevelKind::instructions, 0) == JUserVariable{41.5f, 2, 1});
    CHECK(user.getUserLevelProgress(LevelKind::instructions) == 1);
    // Both are called so in the file, and mustn't share a folder.
    CHECK(user.userName == "Þóra");
    CHECK(manager.savedUsers[1]->userName == "Þóra 2");
}

TEST_CASE("each child finds their own stars and recordings again, whatever they are called") {
    Stage stage(withManager);
    const auto play = [&](const char* playerId, const char* name, JUser::Stars stars) {
        stage.the<JUserManager>().selectPlayer(playerId, name);
        stage.the<JUserManager>().noteResult(LevelKind::instructions, 0, stars, {5});
    };
    // Results add up star by star: {1, 1, 0} and a later {0, 1, 0} stay {1, 1, 0}, while {0, 0, 1}
    // and {1, 0, 0} make {1, 0, 1} for the other Ida.
    play("1", "Ida", {1, 1, 0});
    const std::string recording = stage.the<JUserManager>().folder()->recording(1, 1);
    files().write(recording, "what Ida told");
    play("2", "Ida", {0, 0, 1});
    play("1", "Ida", {0, 1, 0});
    play("2", "Ida", {1, 0, 0});

    stage.the<JUserManager>().loadUsers();
    const std::string former = stage.the<JUserManager>().savedUsers[0]->userName;
    // The folder has its new name already while the list still holds the former one. Selecting
    // player 1 as Ada must get from there to a profile with its stars and its recording.
    ProfileFolder::of(former)->linkTo(*ProfileFolder::of("Ada"));  // and then the battery ran out
    // With player 1 now called Ada, the plain name is free, and player 2 is expected to bear it
    // without finding a recording there.
    const std::tuple<const char*, const char*, JUser::Stars, bool> children[]{{"1", "Ada", {1, 1, 0}, true},
                                                                              {"2", "Ida", {1, 0, 1}, false}};
    for (const auto& [playerId, name, stars, hasTold] : children) {
        CAPTURE(playerId);
        JUserManager& profiles = stage.the<JUserManager>();
        profiles.selectPlayer(playerId, name);
        CHECK(profiles.selectedUser->userName == name);
        CHECK(profiles.selectedUser->starsOf(LevelKind::instructions, 0) == stars);
        CHECK(files().exists(profiles.folder()->recording(1, 1)) == hasTold);
    }
}

TEST_CASE("what a child told before there was a profile is theirs, and no other child's of that name") {
    Stage stage(withManager);
    JUserManager& profiles = stage.the<JUserManager>();
    const std::string recording = ProfileFolder::of("Ida")->recording(1, 1);
    files().write(recording, "what Ida told");
    // The name in each pair is the one the profile should get; what is handed over is "Ida" every
    // time.
    for (const auto& [playerId, name] : {std::pair("1", "Ida"), {"2", "Ida 2"}, {"1", "Ida"}}) {
        profiles.selectPlayer(playerId, "Ida");
        CHECK(profiles.selectedUser->userName == name);
    }
    CHECK(profiles.folder()->recording(1, 1) == recording);
    // No result was noted here, so the recording alone brings a profile into the file. "Ida 2" has
    // neither, and isn't written.
    CHECK(readProfiles(*files().read("savedUsers.gd")).size() == 1);  // adults see it, too
}

TEST_CASE("a class that is deleted leaves nothing, and the profiles are written once") {
    Stage stage(withManager);
    JUserManager& profiles = stage.the<JUserManager>();
    for (const std::string child : {"Ada", "Bo", "Ida"}) {
        profiles.selectPlayer(child, child);
        profiles.noteResult(LevelKind::instructions, 0, {1, 1, 1}, {5});
        files().write(profiles.folder()->recording(1, 1), "told");
    }
    for (const char* child : {"Ada", "Bo"}) Belongings::remove(child);
    stage.frames(2);
    CHECK(readProfiles(*files().read("savedUsers.gd")).size() == 1);
    // The copy shows that there was one write for both removals: had each been written, it would
    // hold two profiles and not three.
    CHECK(readProfiles(*files().read("savedUsers.gd.previous")).size() == 3);
    for (const char* child : {"Ada", "Bo"}) CHECK_FALSE(files().exists(std::string("../Wendrel/") + child));
    CHECK(files().exists("../Wendrel/Ida/Recordings/S1 C1.wav"));
}

TEST_CASE("a family takes along only the pictures that were played since the one before it") {
    Stage stage(withManager);
    JUserManager& profiles = stage.the<JUserManager>();
    const auto play = [&](int levelNr) {
        profiles.selectPlayer("", "Ida");
        profiles.noteResult(LevelKind::instructions, levelNr, {1, 1, 1}, {5});
    };
    const auto starsOf = [&](const char* playerId, int levelNr) {
        profiles.selectPlayer(playerId, "Ida");
        return profiles.selectedUser->starsOf(LevelKind::instructions, levelNr)[0];
    };
    play(0);
    const Belongings::Things taken = Belongings::list({});
    play(1);
    Belongings::Things rest = Belongings::list({});
    // What was there before the second picture was played is struck out, which leaves picture 1
    // for "bo".
    for (const std::string& thing : taken) rest.erase(thing);
    Belongings::copy({}, "bo", rest);
    CHECK((starsOf("bo", 0) == 0 && starsOf("bo", 1) == 1));
    // Only what was listed earlier is removed, so picture 1, played after that, stays where it
    // was.
    Belongings::remove({}, taken);
    CHECK((starsOf("", 0) == 0 && starsOf("", 1) == 1));
}

TEST_CASE("a file that is cut short or holds another class is refused") {
    const std::string bytes = testFile("fuzz/corpus/profiles-older");
    for (std::size_t length = 0; length < bytes.size(); length += 7)
        CHECK_THROWS_AS(readProfiles(bytes.substr(0, length)), Nrbf::Error);
    std::string other = bytes;
    // Both names have 13 letters, so lengths and positions in the file remain right and the class
    // name is the only thing to refuse. The loop ends because the new name doesn't contain the
    // old.
    for (std::size_t at; (at = other.find("JUserVariable")) != other.npos;)
        other.replace(at, 13, "SystemProcess");
    CHECK_THROWS_AS(readProfiles(other), Nrbf::Error);
}

TEST_CASE("a damaged profile file is kept aside, and the one before it serves") {
    Stage stage;
    files().write("savedUsers.gd", "damaged");
    files().write("savedUsers.gd.previous", writeProfiles({playedProfile("Ida")}));
    stage.open(withManager);
    JUserManager& manager = stage.the<JUserManager>();
    manager.selectUserNamed("../Bo");
    // A name that is a path gets no folder, though its results are still kept in the list.
    CHECK_FALSE(manager.folder());
    manager.noteResult(LevelKind::instructions, 0, {1, 1, 1}, {5});
    // Ida from the .previous file, and the profile that was just selected.
    CHECK(readProfiles(*files().read("savedUsers.gd")).size() == 2);
    CHECK(files().read("savedUsers.gd.damaged1") == "damaged");
}
