/*
 * Checks that a child's record outlives restarts, a troubled cloud, damaged files and failing
 * saves, mostly on a device without an account. Such a device has one record file, with the save
 * before it under .previous and files set aside under .damaged and a number. Many cases save
 * twice, so that the file and .previous differ, then spoil something, restart and tell by the
 * number of stars which one was read. tablet.restart() comes back with the records loaded;
 * play.restart() is used where the time before that matters.
 */
#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "app/localization/LocalizationManager.h"
#include "engine/core/Time.h"
#include "tests/DiskTrouble.h"
#include "tests/playerdata/Tablet.h"

using namespace engine;
using namespace Kelvaro;

namespace {
const std::string userFile = "KelvaroUserInfo.dat.json";
}

TEST_CASE("without an account all is there after a restart, even what was saved as the app closed") {
    Tablet tablet;
    // As long as a UUID written out: a player without an account gets an id too.
    CHECK(tablet.player().localPlayerId.size() == 36);
    CHECK(analytics().userProperties.contains("User Setup Date"));
    GameManagerScript::instance->setLocaleSetting("Hebrew");
    tablet.user().SavePlayerData(
        [](PData& player) {
            player.SetStudentsName("Mirabel");
            player.SetupCourse("Drums");
            player.SetLevelGroupSavedStars("Drums", 4, 2);
        },
        {"studentsName", "savedStars"}, false);
    // No time passes between this and the restart, so the save has to be made as the app closes.
    tablet.earn(0, 3);
    tablet.restart();

    CHECK(tablet.stars() == 3);
    CHECK(tablet.player().GetLevelGroupSavedStars("Drums", 4) == 2);
    CHECK(tablet.player().studentsName == "Mirabel");
    // Hebrew runs from right to left, so this shows that the language came back.
    CHECK(LocalizationManager::instance->checkForRTLUse());
    CHECK(tablet.logged("UM.saveUserOld_Internal") == 1);  // for all three
    CHECK(tablet.logged("Mirabel") == 0);
    CHECK_FALSE(tablet.has("KelvaroDeviceFileData.dat.json"));
}

TEST_CASE("the records load whatever the cloud does") {
    for (const bool isFamily : {false, true})
        for (const char* condition : {"slow", "away", "failing", "never"}) {
            INFO(std::string(condition), isFamily ? " for a family" : "");
            // A new tablet for each of the eight pairs, so no round finds the files of another.
            Tablet tablet;
            if (isFamily) tablet.enterFamily();
            tablet.user().SetCurrentPlayerId("ida");
            tablet.earn(0, 3);
            tablet.play.cloud(condition);
            tablet.restart();
            // Loading may wait for the cloud for a limited time; with "never" an answer wouldn't
            // come at all.
            CHECK(Time::realNow < 5.5);
            CHECK(tablet.stars() == 3);

            tablet.earn(1, 2);
            tablet.seconds(10);  // what comes late changes nothing
            CHECK(tablet.stars() == 5);
            tablet.play.cloud("fine");
            tablet.restart();
            CHECK(tablet.stars() == 5);
            CHECK(tablet.user().UseMultiuser() == isFamily);
        }
}

TEST_CASE("nothing is saved over a record that hasn't been loaded") {
    Tablet tablet;
    tablet.earnAndSave(0, 3);
    const std::string before = tablet.read(userFile);
    tablet.play.cloud("never");
    // Returns before the records are loaded, and with this cloud they are still missing when the
    // saves below are asked for.
    tablet.play.restart();
    tablet.user().SaveAllData(false);
    tablet.earnAndSave(1, 1);
    // Makes sure the two saves really came too early; otherwise the comparison at the end would
    // prove nothing.
    REQUIRE_FALSE(tablet.user().IsInitialized());
    tablet.restart();
    CHECK(tablet.read(userFile) == before);
}

TEST_CASE("a damaged file is set aside, and the save before it serves") {
    Tablet tablet;
    tablet.earnAndSave(0, 3);
    // Moves the save with three stars to .previous, while the file itself now holds five.
    tablet.earnAndSave(1, 2);
    std::string damaged = tablet.read(userFile);
    SUBCASE("cut short") { damaged.resize(damaged.size() / 2); }
    SUBCASE("of zero bytes") { damaged.clear(); }
    SUBCASE("all zeros, as after a power cut") { damaged.assign(damaged.size(), '\0'); }
    SUBCASE("no record") { damaged = "null"; }
    tablet.put(userFile, damaged);
    tablet.restart();
    CHECK(tablet.stars() == 3);
    CHECK(tablet.logged(userFile + " is damaged (") == 1);

    tablet.earnAndSave(2, 1);
    // A second save also replaces .previous, and the damaged text has to outlast both. Stars: 3 +
    // 1 + 1 = 5.
    tablet.earnAndSave(3, 1);
    tablet.restart();
    CHECK(tablet.stars() == 5);
    CHECK(tablet.has(userFile + ".damaged1"));
    CHECK(tablet.read(userFile + ".damaged1") == damaged);
}

TEST_CASE("where nothing can be read the child starts anew, and no file is lost") {
    Tablet tablet;
    for (const char* damaged : {"first", "second"}) {
        tablet.put(userFile, damaged);
        // With the save before spoiled as well, nothing is left to fall back on.
        tablet.put(userFile + ".previous", damaged);
        tablet.restart();
        CHECK(tablet.stars() == 0);
        tablet.earnAndSave(0, 1);
    }
    CHECK(tablet.read(userFile + ".damaged1") == "first");
    // The second round finds .damaged1 taken and uses the next number, so the first round's files
    // stay.
    CHECK(tablet.read(userFile + ".previous.damaged2") == "second");
}

TEST_CASE("what was cleared stays cleared in a file that isn't wholly understood") {
    Tablet tablet;
    tablet.player().studentsIconColor = "#FF8800";
    tablet.earnAndSave(0, 3);
    tablet.player().studentsIconColor = {};
    // The colour is now empty in the file but still set in .previous, from where it must not be
    // filled in.
    tablet.earnAndSave(1, 2);
    Json other = Json::parse(tablet.read(userFile));
    SUBCASE("a further member") { other["pets"] = {"cat"}; }
    SUBCASE("a member of another kind") { other["kelvaroTokens"] = "many"; }
    tablet.put(userFile, other.dump());
    tablet.restart();
    CHECK(tablet.player().studentsIconColor.empty());
}

TEST_CASE("of another version's file all that is understood serves, and a copy is kept") {
    Tablet tablet;
    tablet.player().SetKelvaroTokens(7);
    tablet.earnAndSave(0, 3);
    tablet.earnAndSave(1, 2);
    Json other = Json::parse(tablet.read(userFile));
    SUBCASE("a further member") { other["pets"] = {"cat"}; }
    // The file no longer holds the 7, so the tokens checked below have to come from the save
    // before.
    SUBCASE("a member of another kind") { other["kelvaroTokens"] = {{"gold", "Mirabel"}}; }
    tablet.put(userFile, other.dump());
    tablet.restart();
    // Both starts read the same file and complain, hence two messages, yet one copy is enough.
    tablet.restart();
    CHECK(tablet.stars() == 5);
    CHECK(tablet.player().kelvaroTokens == 7);
    CHECK(tablet.logged("holds what this version doesn't understand (/") == 2);
    // The message names the place of what isn't understood, not its content, which may be a
    // child's name.
    CHECK(tablet.logged("Mirabel") == 0);

    tablet.earnAndSave(2, 1);
    tablet.earnAndSave(3, 1);
    CHECK(tablet.read(userFile + ".damaged1") == other.dump());
    CHECK_FALSE(tablet.has(userFile + ".damaged2"));
}

TEST_CASE("a save that fails leaves the old file, says so once, and is made when it can be") {
    Tablet tablet;
    tablet.earnAndSave(0, 3);
    const std::string before = tablet.read(userFile);
    {
        // Optional, so that each subcase can start its own trouble, which then ends with this
        // block.
        std::optional<FullDisk> full;
        std::optional<ReadOnlyFolder> readOnly;
        SUBCASE("on a full disk") { full.emplace(100); }
        SUBCASE("in a read-only folder") { readOnly.emplace(tablet.data); }
        tablet.earnAndSave(1, 1);
        tablet.earnAndSave(2, 1);
        // Time enough for further tries, which must not add a second message.
        tablet.seconds(12);
    }
    CHECK(tablet.read(userFile) == before);
    CHECK(tablet.logged(userFile + " can't be saved (") == 1);
    tablet.seconds(6);
    // The save is made without a new change once the trouble is over: 3 + 1 + 1 = 5.
    CHECK(Json::parse(tablet.read(userFile)).at("userTotalStars") == 5);

    // There is a last try as the app closes.
    {
        const FullDisk full(100);
        tablet.earnAndSave(3, 1);
    }
    tablet.restart();
    CHECK(tablet.stars() == 6);
}

TEST_CASE("a damaged file that can't be set aside at first is never written over") {
    Tablet tablet;
    tablet.earnAndSave(0, 3);
    tablet.earnAndSave(1, 2);
    tablet.put(userFile, "damaged");
    tablet.play.restart();
    {
        // Read-only just while the records load, when the damaged file should be set aside.
        const ReadOnlyFolder readOnly(tablet.data);
        tablet.waitUntilLoaded();
    }
    CHECK(tablet.stars() == 3);
    CHECK(tablet.logged("it can't be set aside") == 1);
    // The folder can be written again, so the damaged file has to be set aside before this save
    // takes its name.
    tablet.earnAndSave(2, 1);
    CHECK(tablet.read(userFile + ".damaged1") == "damaged");
    // Still the good save with three stars: the damaged file wasn't moved over it.
    CHECK(Json::parse(tablet.read(userFile + ".previous")).at("userTotalStars") == 3);
}

TEST_CASE("a change that fails starts no save, and a refresh reaches the screens") {
    Tablet tablet;
    int refreshes = 0;
    GameManagerScript::instance->onProgressChanged.connect([&] { ++refreshes; });
    // The error reaches the caller, and the absent file below shows that no save was begun.
    CHECK_THROWS(tablet.user().SavePlayerData([](PData&) { throw std::runtime_error("no"); }, {}, true));
    tablet.seconds(0.2);
    CHECK_FALSE(tablet.has(userFile));

    tablet.user().SavePlayerProgress(true);
    // Asks for no refresh, but must not cancel the one asked for just before; the screens hear of
    // it once.
    tablet.user().SavePlayerProgress(false);
    tablet.seconds(0.2);
    CHECK(refreshes == 1);
}

TEST_CASE("a reset profile replaces the stored one with the next save") {
    Tablet tablet;
    tablet.user().services.allowNews(true);
    tablet.earnAndSave(0, 3);
    tablet.user().resetUserProfile();
    // The reset has changed the record in memory alone, so the restart below brings the three
    // stars back. The consent to news outlasts the reset.
    CHECK(tablet.stars() == 0);
    CHECK(tablet.user().udata().sendKelvaroNewsAllowed);
    tablet.restart();
    CHECK(tablet.stars() == 3);

    // Reset within the change that is being saved, so this time the empty profile is what gets
    // stored.
    tablet.user().SaveUserData([&](UData&) { tablet.user().resetUserProfile(); }, {}, false);
    tablet.restart();
    CHECK(tablet.stars() == 0);
}
