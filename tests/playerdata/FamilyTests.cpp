/*
 * Checks which file each player of an account gets, and that stars stay with their player through
 * restarts, full disks, damaged files and changes of account. Most cases play as one or more
 * players of a FamilyTablet, do something to the files or the account, restart, and count stars
 * again. The empty player id stands for the account's own record, and the index ties accounts and
 * players to the numbers in the file names. Helpers that switch the player don't switch back, so
 * the order of the checks matters.
 */
#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "engine/core/Time.h"
#include "tests/DiskTrouble.h"
#include "tests/playerdata/Tablet.h"

using namespace engine;
using namespace Kelvaro;

namespace {

const std::string indexFile = "KelvaroDeviceFileData.dat.json";

struct FamilyTablet : Tablet {
    // Without an address this enters the first account, to which a later enterFamily() comes back.
    FamilyTablet() { enterFamily(); }

    // Leaves this player in use, so after several calls the last one is current when the app
    // restarts.
    void playAs(const std::string& playerId, int starsEarned) {
        user().SetCurrentPlayerId(playerId);
        earnAndSave(0, starsEarned);
    }
    // Makes playerId the current player and leaves it so; later checks of stars() or of file paths
    // are about that player.
    int starsOf(const std::string& playerId) {
        user().SetCurrentPlayerId(playerId);
        return stars();
    }
    /// As when the current player's last save has reached the cloud.
    void confirm() { user().UpdateCurrentPlayerSaveTime({}, player().lastSaveTime, true, false); }
    const LocalDeviceFileData& index() { return *user().TryGetLocalDeviceFileData(); }
};

}  // namespace

TEST_CASE("each player of a family has a file, and a change of player loses no save that is on its way") {
    FamilyTablet tablet;
    CHECK(tablet.user().lpdata.useLocalDeviceFileData);
    // With earn in place of earnAndSave, the player changes while the save may still be waiting.
    tablet.earn(0, 1);
    tablet.user().SetCurrentPlayerId("ida");
    tablet.earn(0, 2);
    tablet.user().SetCurrentPlayerId("bo");
    tablet.earn(0, 3);
    // Also makes ida the current player again, which is why she is the one found after the
    // restart.
    CHECK(tablet.starsOf("ida") == 2);
    tablet.restart();

    CHECK(tablet.user().GetCurrentPlayerId() == "ida");
    CHECK(tablet.player().localPlayerId == "ida");
    CHECK(tablet.stars() == 2);
    CHECK(tablet.starsOf("bo") == 3);
    // The account has the number 1, and bo, who came after ida, the number 2; the file name below
    // is made of the same two.
    CHECK(tablet.user().multiUser().GetCurrentUserAndPlayerNrString() == "1 , 2");
    CHECK(tablet.has("KelvaroUserInfo_01_02.dat.json"));
    // This star was earned before a player was chosen, so it is in the account's file, which has
    // no player number.
    CHECK(tablet.starsOf("") == 1);
    CHECK(tablet.has("KelvaroUserInfo_01.dat.json"));
}

TEST_CASE("on a full disk a player who comes back finds what couldn't be written yet") {
    FamilyTablet tablet;
    // Lasts to the end of the case, so the disk is still full when ida comes back.
    const FullDisk full(100);
    tablet.playAs("ida", 2);
    tablet.playAs("bo", 3);
    // Her two stars can't come from a file here; they have to be held in memory while bo plays.
    REQUIRE(tablet.starsOf("ida") == 2);
}

TEST_CASE("saving all data saves the player in use too, who may have a language of their own") {
    FamilyTablet tablet;
    GameManagerScript::instance->setLocaleSetting("French");
    tablet.user().SetCurrentPlayerId("ida");
    // Ida has no language of her own yet and gets the one set before she was chosen.
    CHECK(tablet.user().GetLocalization() == "French");
    tablet.player().SetLocaleSetting("German");
    // Belongs to the account's record while the language above is the player's, so the checks
    // after the restart show that both were saved.
    tablet.user().udata().SetUseDoReMi(true);
    tablet.user().SaveAllData(false);
    tablet.restart();
    CHECK(tablet.user().GetLocalization() == "German");
    CHECK(tablet.user().udata().useDoReMi);
}

TEST_CASE("whoever's file is missing starts anew, and nobody else") {
    FamilyTablet tablet;
    tablet.user().udata().SetUserEmail("mum@example.org");
    tablet.earnAndSave(0, 1);
    tablet.playAs("ida", 3);
    // Each subcase starts again from a fresh tablet with one star for the account and three for
    // ida, who is the current player.
    SUBCASE("the current player's") {
        remove(tablet.file("KelvaroUserInfo_01_01.dat.json"));
        tablet.restart();
        CHECK(tablet.stars() == 0);
        CHECK(tablet.user().udata().userEmail == "mum@example.org");
        CHECK(tablet.starsOf("") == 1);
    }
    SUBCASE("the account's") {
        remove(tablet.file("KelvaroUserInfo_01.dat.json"));
        tablet.restart();
        CHECK(tablet.stars() == 3);
        CHECK(tablet.starsOf("") == 0);
    }
}

TEST_CASE("a damaged index or damaged settings cost no child a star") {
    for (const std::string& name : {indexFile, std::string("settings.json")}) {
        INFO(name);
        FamilyTablet tablet;
        tablet.playAs("ida", 2);
        tablet.playAs("bo", 3);
        // The first 50 characters are no whole JSON text, so the file can't be parsed.
        tablet.put(name, tablet.read(name).substr(0, 50));
        tablet.restart();
        // These are bo's, who played last: neither damaged file may lose who was in use.
        CHECK(tablet.stars() == 3);
        CHECK(tablet.starsOf("ida") == 2);
        CHECK(tablet.has(name + ".damaged1"));
    }
}

TEST_CASE("what the version before wrote is read without a complaint") {
    const std::string recordFile = "KelvaroUserInfo_01_01.dat.json";
    FamilyTablet tablet;
    tablet.playAs("ida", 2);
    Json index = Json::parse(tablet.read(indexFile)), record = Json::parse(tablet.read(recordFile));
    // The names bound here refer into index, so the additions are in the text that dump() writes
    // below.
    for (auto& [userId, user] : index["userFiles"].items())
        for (auto& [playerId, player] : user["playerFiles"].items()) player["things"] = {"a painting"};
    record["earlierCopyId"] = "c0ffee";
    tablet.put(indexFile, index.dump());
    tablet.put(recordFile, record.dump());
    tablet.restart();
    CHECK(tablet.stars() == 2);
    // These old members are passed over without a copy being set aside, unlike the unknown member
    // "pets" in KeepingTests.cpp, which leads to a .damaged1.
    for (const std::string& file : {indexFile, recordFile}) CHECK_FALSE(tablet.has(file + ".damaged1"));
}

TEST_CASE("when the index is gone no child gets another's file, and the file is kept") {
    FamilyTablet tablet;
    tablet.playAs("ida", 2);
    const std::string idas = tablet.read("KelvaroUserInfo_01_01.dat.json");
    remove(tablet.file(indexFile));
    // The copy of the save before has to go too, or the index could be read from it.
    remove(tablet.file(indexFile + ".previous"));
    tablet.restart();
    CHECK(tablet.starsOf("bo") == 0);
    tablet.earnAndSave(0, 1);
    // Without an index the name of ida's file can be given out again. What she had in it has to be
    // found unchanged beside it.
    CHECK(tablet.read("KelvaroUserInfo_01_01.dat.json.damaged1") == idas);
}

TEST_CASE("a second account takes the first one's place only if the cloud has all of it") {
    FamilyTablet tablet;
    tablet.playAs("ida", 2);
    // Sets the time of the last save in the cloud to that of the last save here, which marks ida's
    // record as wholly stored there.
    tablet.confirm();
    SUBCASE("it has") {
        tablet.enterFamily("dad@example.org");
        // The first account has left the index, and the second has taken over its number 1
        // together with the file name.
        CHECK(tablet.index().userFiles.size() == 1);
        CHECK(tablet.user().CurrentLocalUserFilePath() == "KelvaroUserInfo_01.dat.json");
        CHECK_FALSE(saves().exists("KelvaroUserInfo_01_01.dat.json"));
    }
    SUBCASE("it lacks something") {
        // A change after confirm() makes the record here newer than the one in the cloud. Either
        // of these two subcases is enough to keep the first account.
        SUBCASE("of a player") { tablet.earn(1, 1); }
        SUBCASE("of the account") { tablet.user().SaveUserData(false); }
        const int stars = tablet.stars();
        tablet.enterFamily("dad@example.org");
        CHECK(tablet.user().CurrentLocalUserFilePath() == "KelvaroUserInfo_02.dat.json");
        CHECK(tablet.starsOf("bo") == 0);
        // Stars of the second account, which must not show up when the first one comes back.
        tablet.earn(5, 3);
        tablet.enterFamily();
        CHECK(tablet.stars() == stars);
    }
}

TEST_CASE("when the account changes while the app runs, the records follow") {
    FamilyTablet tablet;
    const std::string first = tablet.user().lpdata.userId;
    SUBCASE("none takes another's records along") {
        tablet.earn(0, 1);
        tablet.user().SetCurrentRemoteUserId("second");
        CHECK(tablet.stars() == 0);
        // Three stars for the second account, so that the one star found below can only be the
        // first's own.
        tablet.earn(0, 3);
        tablet.user().SetCurrentRemoteUserId(first);
        CHECK(tablet.stars() == 1);
    }
    SUBCASE("not even under the number of one that has left") {
        // Changed in memory without a save. The second account then gets the number 1 as well, so
        // the file name alone can't tell the two records apart.
        tablet.player().SetKelvaroTokens(5);
        tablet.user().SetCurrentRemoteUserId("second");
        REQUIRE(tablet.user().CurrentLocalUserFilePath() == "KelvaroUserInfo_01.dat.json");
        CHECK(tablet.player().kelvaroTokens == 0);
    }
}

TEST_CASE("an eleventh player takes the place of the one longest away whom the cloud has") {
    FamilyTablet tablet;
    for (int i = 1; i <= 10; ++i) {
        tablet.playAs(std::to_string(i), 3);
        // Marks 3 and 4 as stored in the cloud; the other eight have to be kept.
        if (i == 3 || i == 4) tablet.confirm();
    }
    // By the order of play 3 would be the longest away; using it once more leaves 4 as the first
    // to go.
    tablet.user().SetCurrentPlayerId("3");
    // Brings in a new player, who has to start without the stars of the one replaced, and returns
    // the file given to them.
    auto fileOf = [&](const char* playerId) {
        CHECK(tablet.starsOf(playerId) == 0);
        tablet.earnAndSave(0, 1);
        return tablet.user().CurrentLocalUserPlayerFilePath();
    };
    CHECK(fileOf("11") == "KelvaroUserInfo_01_04.dat.json");
    CHECK(fileOf("12") == "KelvaroUserInfo_01_03.dat.json");
    // No player the cloud has is left to replace, since 11 and 12 were not confirmed, so a new
    // number is used although there are already ten.
    CHECK(fileOf("13") == "KelvaroUserInfo_01_11.dat.json");
    CHECK(tablet.starsOf("1") == 3);

    tablet.user().UnloadUserPlayerFiles();
    CHECK(tablet.stars() == 0);
    CHECK(tablet.user().CurrentUserRecentPlayerFilesCount() == 1);
    CHECK_FALSE(saves().exists("KelvaroUserInfo_01_11.dat.json"));
}

TEST_CASE("a file that was only kept for its group makes room for another group's once the cloud has it") {
    FamilyTablet tablet;
    const RecordId ida{tablet.user().GetCurrentUserId(), "ida"};
    tablet.user().KeepMembers({"ida"});
    // Changes a record that is stored without making ida the current player. It gets a save time
    // but none for the cloud, so the next KeepMembers has to leave it.
    tablet.user().changeStored(ida, [](PlayerData& record) {
        record.jLevelProgresses["Animals"]["l_1"] = {.star1 = 1};
        record.lastSaveTime = Time::date;
    });
    tablet.user().KeepMembers({"bo"});
    CHECK(tablet.user().stored(ida));
    // With both times equal the cloud has the record, and the same call that kept it before now
    // drops it.
    tablet.user().changeStored(ida,
                               [](PlayerData& record) { record.lastRemoteSaveTime = record.lastSaveTime; });
    tablet.user().KeepMembers({"bo"});
    CHECK_FALSE(tablet.user().stored(ida));
}

TEST_CASE("of accounts with one number the one used last stays in the index") {
    LocalDeviceFileData index;
    REQUIRE(fromJson(R"({"userFiles": {"none": null,
        "old": {"localUserNr": 1, "lastLoaded": "2024-05-01"}, "unused": {"localUserNr": 1},
        "new": {"localUserNr": 1, "lastLoaded": "2024-05-02", "playerFiles": {"ida": {}, "none": null}},
        "a": {"localUserNr": 2}, "b": {"localUserNr": 2}}})",
                     index));
    index.CleanInvalidated();
    std::string users;
    for (auto& [id, user] : index.userFiles)
        users += user.localUserId + std::to_string(user.PlayerFilesCount());
    // Of the three with number 1 the latest lastLoaded wins, and its null player isn't counted,
    // hence new1. The accounts a and b share the number 2 but were never loaded, so neither gives
    // way. The ids come from the keys, as the text has no localUserId.
    CHECK(users == "new1a0b0");
}

TEST_CASE("the save times of the current player change as they are told") {
    FamilyTablet tablet;
    const auto a = DateTime::parse("2024-05-01"), b = DateTime::parse("2024-05-02");
    using Date = std::optional<DateTime>;
    auto check = [&](Date local, Date remote) {
        const auto times = tablet.user().TryGetCurrentPlayerSaveTime().value();
        const LocalPlayerFileData& entry = *tablet.index().TryFindCurrentLocalPlayerFileData();
        // The inner brackets are needed because doctest can't take apart an expression with &&.
        CHECK((times.local == local && entry.lastSaved == local));
        CHECK((times.remote == remote && entry.lastRemoteSaved == remote));
    };
    CHECK_FALSE(tablet.user().TryGetCurrentPlayerSaveTime());
    tablet.playAs("ida", 1);
    const Date saved = tablet.player().lastSaveTime;
    // The local time was set by the save, so b is passed over; the remote one was empty and takes
    // a.
    tablet.user().UpdateCurrentPlayerSaveTime(b, a, /*ignoreNull=*/true, /*onlyIfNotSet=*/true);
    check(saved, a);
    // The empty local time is ignored, while the remote one may now be replaced.
    tablet.user().UpdateCurrentPlayerSaveTime({}, b, true, false);
    tablet.user().SetCurrentPlayerId("bo");
    check({}, {});
    tablet.user().SetCurrentPlayerId("ida");
    tablet.restart();
    check(saved, b);
    // Without ignoreNull an empty time clears the local one, and the remote one goes back from b
    // to the earlier a.
    tablet.user().UpdateCurrentPlayerSaveTime({}, a, false, false);
    check({}, a);
}

TEST_CASE("the device's flags have their keys in the settings, and their copy holds no token") {
    Tablet tablet;
    tablet.put("settings.json", R"({"lp_isOpeningScreenShown": 1, "lp_useLocalDeviceFileData": 1,
        "remoteStudentLoggedIn": 1, "isLockedStudent": 2, "isFamilyAccount": 1, "remoteUserTokenId": "t0ken",
        "remoteUserTokenUpdatedDate": "2024-05-01T10:30:00.0000000+02:00", "localSaveTime": "soon"})");
    // Doesn't wait for the records as tablet.restart() does; the flags have to be there before
    // them.
    tablet.play.restart();
    const LPData& flags = tablet.user().lpdata;
    CHECK((flags.isOpeningScreenShown && flags.useLocalDeviceFileData && flags.isRemoteStudent));
    // The setting holds 2, which isn't taken for true.
    CHECK_FALSE(flags.isLockedStudent);
    CHECK(flags.MaxPlayers() == 5);
    CHECK(flags.remoteUserTokenId == "t0ken");
    // 10:30 at two hours ahead of UTC is 08:30 UTC.
    CHECK(flags.remoteUserTokenUpdateDate == DateTime::parse("2024-05-01T08:30Z"));
    // "soon" is no date and leaves the time empty.
    CHECK_FALSE(flags.localSaveTime);
    const std::string copy = files().read("lpdata.json").value();
    CHECK(Json::parse(copy).at("isRemoteStudent") == true);
    CHECK(copy.find("t0ken") == copy.npos);
}

TEST_CASE("the service knows who is signed in and whether there is a connection") {
    FamilyTablet tablet;
    tablet.play.cloud("fine");
    tablet.restart();
    Session& user = tablet.user().session;
    CHECK(user.IsFIBUserSignedIn());
    CHECK(analytics().userId == user.fib_currentUser->id);
    CHECK(analytics().entries().back().values == Json{{"Provider", "Kelvaro"}});

    tablet.await(user.FIBSendDeviceData());
    const auto devices = user.GetCurrentUserReference().child("devices");
    CHECK(tablet.await(devices.get()).value["kelvaro"]["deviceModel"] == "Tablet");

    CHECK(user.FIBIsConnected());
    tablet.play.cloud("away");
    // The loss of the connection takes a moment to be noticed.
    tablet.seconds(0.2);
    CHECK_FALSE(user.FIBIsConnected());
    CHECK(tablet.logged("secret1") == 0);
    // The token is read from the stored session, so the search is for the one really in use.
    CHECK(tablet.logged(Json::parse(tablet.read("session.json")).at("token")) == 0);
}
