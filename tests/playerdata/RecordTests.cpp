/*
 * Checks how a player's record is read, repaired, changed, merged and written again. JSON text
 * becomes a PlayerData, which ConvertFromOldPlayerData splits into a user half and a player half;
 * these are loaded into the held UData and PData, and ConvertToOldPlayerData joins them again. The
 * later tests work on PData alone, on its stars, levels and lists of ids, and end with the merge
 * of a local copy with a remote one.
 */
#include <doctest/doctest.h>

#include "engine/core/Time.h"
#include "engine/files/Records.h"
#include "playerdata/records/DataHelper.h"
#include "playerdata/records/PlayerData.h"

using namespace engine;
using namespace Kelvaro;
using Util::DataHelper;

namespace {

// Both are optionals, so they can be passed as the date of a result as they are, but need a star
// where a plain date is set.
const auto yesterday = DateTime::parse("2024-05-01T08:30Z"), today = DateTime::parse("2024-05-02T08:30Z");

// Turns a count into flags that fill from the left: 2 gives true, true, false. Without a date the
// result is undated, which storing and merging treat in their own ways.
JLevelProgress result(int stars, std::optional<DateTime> date, float time = 0) {
    return {stars > 0, stars > 1, stars > 2, time, 0, 0, date};
}

// Takes the way of a stored file, repairs included, but keeps only the player half. Text that
// can't be read ends the test here, before an empty record could pass for a loaded one.
PData loaded(const std::string& json) {
    PlayerData data;
    REQUIRE(fromJson(json, data));
    PData player;
    player.loadValuesForPlayer_Internal(ConvertFromOldPlayerData(data).second);
    return player;
}

/// As files have it. Every member holds something else than in a new record.
constexpr const char* stored = R"({
"sendKelvaroEmailAllowed":true,"sendKelvaroNewsAllowed":true,"studentsName":"Åsa","studentsAge":2,
"studentsIconColor":"#FF8800","jLevelProgresses":{"Zoo":{"l_12":{"star1":1,"star2":1,"star3":0,"time":41.5,
"faults":2,"rereads":1,"lastSaved":"2024-05-01T08:30:00.12Z"},"l_2":{"star1":1,"star2":0,"star3":0,"time":3.0,
"faults":0,"rereads":0,"lastSaved":null}},"Farm":{}},"currentLevel":{"Zoo":2},"topLevel":{"Zoo":13},
"customizeWobbin":[1,0,0,0,0,0,0,0,0,0],"customizeZorbek":[2,0,0,0,0,0,0,0,0,0],
"customizePirla":[3,0,0,0,0,0,0,0,0,0],"customizeGondu":[4,0,0,0,0,0,0,0,0,0],
"customizeWobbinBoughtItems":[5,0,0,0,0,0,0,0,0,0,0,0,0,0,0],
"customizeZorbekBoughtItems":[6,0,0,0,0,0,0,0,0,0,0,0,0,0,0],
"customizePirlaBoughtItems":[7,0,0,0,0,0,0,0,0,0,0,0,0,0,0],
"customizeGonduBoughtItems":[8,0,0,0,0,0,0,0,0,0,0,0,0,0,0],"justFinishedASkillGame":true,
"justFinishedANewSkillGame":true,"starGainedForSkillGame":2,"justFinishedAJamGame":true,"userTotalStars":3,
"boughtKelvaroStoreItems":["hat"],"collectedKeys":["red"],"animatedKeys":["blue"],"kelvaroGamesPlayed":["band"],
"kelvaroWorldsPlayed":["moon"],"lastSaveTime":"2024-05-02T08:30:00Z","lastRemoteSaveTime":"2024-05-01T08:30:00Z",
"userIsDebugger":true,"userIsTester":true,"openingScreenShown":true,"useDoReMi":true,"settingsScreenShown":true,
"kelvaroTokens":9,"kelvaroTokensInit":false,"kelvaroTokensSpent":10,"difficulty":1,"inputMethod":2,
"muteBackgroundSound":true,"currentCourse":4,"userEmail":"mum@example.org","localeSetting":"Swedish",
"currentPerformSceneIndex":5,"hasGivenReviewOrFeedabck":true,"planetsUserData":{"mars":6},
"savedStars":{"Drums":[true,true,false]},"userLocaleSetting":"French","justFinishedCourse":"Zoo",
"tokenBook":{"c1":{"tokens":9,"spent":10,"changed":"2024-05-02T08:30:00Z"}},"copyId":"c1","syncedChoices":"{}",
"resetTime":"2024-04-01T08:30:00Z","erased":{"jLevelProgresses":{},"savedStars":{},"topLevel":{"Zoo":4},
"collectedKeys":[],"animatedKeys":[],"kelvaroGamesPlayed":[],"kelvaroWorldsPlayed":[],"boughtKelvaroStoreItems":[],
"customizeWobbinBoughtItems":[1],"customizeZorbekBoughtItems":[],"customizePirlaBoughtItems":[],
"customizeGonduBoughtItems":[],"tokenBook":{}},"resets":{},
"pictureInstructions":2,"isRewardPaid":true,
"thingsHere":[{"copyId":"c1","changed":"2024-05-02T08:30:00Z","things":["a.png\\tc0ffee"]}],"earlierCopyId":null})";

}  // namespace

TEST_CASE("a stored record comes back from the held ones letter for letter") {
    PlayerData data;
    REQUIRE(fromJson(stored, data));
    const auto [user, player] = ConvertFromOldPlayerData(data);
    UData heldUser;
    PData heldPlayer = PData::createNewPlayer();
    // The stored text holds no such id, so loading has to leave the one that the new player was
    // given.
    const std::string id = heldPlayer.localPlayerId;
    heldUser.loadValuesForUser(user);
    heldPlayer.loadValuesForPlayer_Internal(player);
    CHECK(heldPlayer.localPlayerId == id);
    // The text has two language entries, "Swedish" under localeSetting and "French" under
    // userLocaleSetting. The user half takes the second.
    CHECK(heldUser.localeSetting == "French");
    CHECK(heldPlayer.GetLevelGroupSavedStars("Drums", 0) == 2);

    std::string expected = stored;
    // The literal is broken into lines only to be readable, while the compact form has none. The
    // rest is compared as text, so the order of keys, 3.0 and the fraction of a second must
    // survive too.
    std::erase(expected, '\n');
    CHECK(toJson(ConvertToOldPlayerData(heldUser, heldPlayer), JsonForm::Compact) == expected);
    // An unset address is written as null and not left out; at() would throw if the key were
    // missing.
    CHECK(Json::parse(toJson(PlayerData())).at("userEmail").is_null());
}

TEST_CASE("what older versions wrote is brought up to date") {
    PData player = loaded(R"({"userTotalStars": 40, "topLevel": null, "collectedKeys": null,
        "jLevelProgresses": {"Zoo": {"l_0": {"star1": 1, "star3": 2147483647}, "l_1": null}, "Farm": null},
        "customizeWobbin": [1, 2, 3, 4, 5], "customizeGondu": [7, 7, 7, 7, 7, 7, 7, 7, 7, 7],
        "customizePirlaBoughtItems": [1], "customizeGonduBoughtItems": null})");
    // The stored 40 is not believed but counted anew: in l_0 star1 and star3 are set, which makes
    // 2. A huge number in a flag is still one star, and the null level adds none.
    CHECK(player.totalStars == 2);
    CHECK_FALSE(player.TryGetJLevelProgress("Zoo", 1));
    CHECK_FALSE(player.HasSetupCourse("Farm"));
    CHECK(player.localeSetting == "Automatic");
    CHECK(player.customizeWobbin == std::vector(10, 0));
    // Ten entries are the right length, yet these sevens are dropped as well. In this record the
    // Wobbin list has the old length of five.
    CHECK(player.customizeGondu == std::vector(10, 0));
    // A short list of bought items is filled up with zeros to fifteen and keeps what it had.
    CHECK(player.customizePirlaBoughtItems.size() == 15);
    CHECK(player.customizePirlaBoughtItems[0] == 1);
    CHECK(player.customizeGonduBoughtItems == std::vector(15, 0));

    // The same Pirla list as above, but now beside an empty Wobbin list, and this time its item is
    // not kept.
    player = loaded(R"({"customizeWobbinBoughtItems": [], "customizePirlaBoughtItems": [1]})");
    CHECK(player.customizePirlaBoughtItems == std::vector(15, 0));
}

TEST_CASE("a music course keeps three flags for each of fifty levels") {
    PData player;
    // Before SetupCourse there is nowhere to put the stars, so the call is refused and the level
    // number is -1.
    CHECK_FALSE(player.SetLevelGroupSavedStars("Drums", 2, 2));
    CHECK(player.GetCurrentLevelNr("Drums") == -1);
    player.SetupCourse("Drums");
    CHECK(player.GetCurrentLevelNr("Drums") == 0);
    CHECK(player.SetLevelGroupSavedStars("Drums", 2, 3));
    // The later value replaces the better one. Level 2 ends with two stars and level 49 gets
    // three, hence the 5 counted below.
    CHECK(player.SetLevelGroupSavedStars("Drums", 2, 2));
    CHECK(player.SetLevelGroupSavedStars("Drums", 49, 3));
    // Valid levels are 0 to 49. INT_MAX has to be turned away before it is multiplied by three for
    // an index, which would overflow.
    for (int beyond : {-1, 50, INT_MAX}) CHECK_FALSE(player.SetLevelGroupSavedStars("Drums", beyond, 1));
    player.SetTopLevelNr("Drums", 3);

    // Setting up a course again must not wipe its flags or its top level.
    player.SetupCourse("Drums");
    const std::vector<bool>& flags = player.savedStars["Drums"];
    // Level 2 has the flags 6 to 8. The slice begins one earlier, at the last flag of level 1, to
    // show that the neighbour was left alone.
    CHECK(std::vector(flags.begin() + 5, flags.begin() + 9) == std::vector{false, true, true, false});
    CHECK(player.GetTopLevelNr("Drums") == 3);
    CHECK(player.CountLevelGroupSavedStars("Drums") == 5);
    CHECK(player.GetTotalStars() == 0);  // they count on their own maps

    // Seven flags make two whole levels, with 3 stars and 1. The odd flag at the end belongs to no
    // whole level and is not counted.
    player.savedStars["Bells"] = {true, true, true, true, false, false, true};
    CHECK(player.TryGetLevelGroupSavedStarsList("Bells") == std::vector{3, 1});
    CHECK(player.FindStartedCourses() == PData::Ids{"Drums", "Bells"});
}

TEST_CASE("results are kept by course and level, dated, and counted") {
    // Sets the clock, since a result without a date is stored with the present one.
    Time::date = *today;
    PData player;
    CHECK_FALSE(player.SetJLevelProgress("Zoo", -1, result(3, {})));
    // The refused level must not leave an empty course behind.
    CHECK_FALSE(player.HasSetupCourse("Zoo"));
    CHECK(player.SetJLevelProgress("Zoo", 12, result(3, {})));
    CHECK(player.TryGetJLevelProgress("Zoo", 12)->lastSaved == today);
    // Storing replaces the earlier result even when it has fewer stars, and keeps a date that is
    // given. Choosing the better one is left to the merge.
    CHECK(player.SetJLevelProgress("Zoo", 12, result(1, yesterday)));
    CHECK(player.SetJLevelProgress("Farm", 0, result(2, {})));
    CHECK(player.TryGetJLevelProgress("Zoo", 12)->lastSaved == yesterday);
    CHECK(player.TryGetJLevelProgressStarCount("Zoo", 12) == 1);
    CHECK_FALSE(player.TryGetJLevelProgressStarCount("Zoo", 1));
    CHECK(player.GetTotalStars() == 3);

    // The number is the run of digits in the key, whatever stands before it, so the minus in
    // "l_-3" is ignored. No digits, or more than an int can hold, give no number.
    const std::pair<const char*, std::optional<int>> keys[] = {
        {"l_7", 7}, {"level12", 12}, {"5", 5}, {"l_-3", 3}, {"l_", {}}, {"", {}}, {"l_99999999999", {}}};
    for (auto& [key, number] : keys) CHECK_MESSAGE(JLevelProgress::TryGetLevelNrFromKey(key) == number, key);
}

TEST_CASE("a list of ids holds each once") {
    PData player;
    // Adding and removing tell whether the list has changed, so a repeat gives false.
    CHECK(player.AddCollectedKey("red"));
    CHECK_FALSE(player.AddCollectedKey("red"));
    CHECK(player.GetCollectedKeysCount() == 1);
    CHECK_FALSE(player.HasAnimatedKey("red"));
    CHECK(player.RemoveCollectedKey("red"));
    CHECK_FALSE(player.RemoveCollectedKey("red"));
}

TEST_CASE("of two results more stars win, and the newer one only among equals") {
    struct Case {
        const char* name;
        JLevelProgress local, remote;
        bool remoteWins;
    };
    // The names describe the remote result as seen from the local one. An undated result counts as
    // older than a dated one. In the last row only the times, 10 and 20, tell the two apart, and
    // the local one stays.
    const Case cases[] = {
        {"newer with fewer stars", result(2, yesterday), result(1, today), false},
        {"dated with fewer stars", result(3, {}), result(2, today), false},
        {"older with more stars", result(1, today), result(2, yesterday), true},
        {"newer with as many", result(2, yesterday), result(2, today), true},
        {"dated with as many", result(2, {}), result(2, yesterday), true},
        {"older with as many", result(2, today), result(2, yesterday), false},
        {"as old with as many", result(2, today, 10), result(2, today, 20), false},
    };
    for (const Case& c : cases) {
        INFO(c.name);
        PData local, remote;
        // Written straight into the map, because SetJLevelProgress would give the undated results
        // a date and spoil those rows.
        local.jLevelProgresses["Zoo"]["l_3"] = c.local;
        remote.jLevelProgresses["Zoo"]["l_3"] = c.remote;
        CHECK(DataHelper::MergeBestPlayerData(local, remote) == c.remoteWins);
        CHECK(*local.TryGetJLevelProgress("Zoo", 3) == (c.remoteWins ? c.remote : c.local));
    }
}

TEST_CASE("a merge gathers the progress of both copies, and leaves all else") {
    PData local = loaded(R"({"jLevelProgresses": {"Zoo": {"l_0": {"star1": 1}}, "Sea": {"l_0": {"star1": 1}}},
        "savedStars": {"Drums": [true, false, false]}, "topLevel": {"Zoo": 5, "Sea": 1},
        "currentLevel": {"Zoo": 1}, "kelvaroTokens": 3})");
    const PData remote =
        loaded(R"({"jLevelProgresses": {"Zoo": {"l_1": {"star1": 1}}, "Farm": {"l_0": {"star1": 1}}},
        "savedStars": {"Drums": [false, true, false, true, false, false]}, "topLevel": {"Zoo": 3, "Sea": 2, "Farm": 4},
        "currentLevel": {"Zoo": 2}, "kelvaroTokens": 50})");

    CHECK(DataHelper::MergeBestPlayerData(local, remote));
    // One star each from Zoo l_0 and l_1, Sea l_0 and Farm l_0.
    CHECK(local.GetTotalStars() == 4);
    // Flags are joined one by one: 100 and 010 make 110, which is 2 stars, and the second level
    // comes from the remote copy alone.
    CHECK(local.TryGetLevelGroupSavedStarsList("Drums") == std::vector{2, 1});
    // The higher number wins for each course, and a course that only the remote copy knows is
    // added.
    CHECK(local.topLevel == OrderedMap<int>{{"Zoo", 5}, {"Sea", 2}, {"Farm", 4}});
    CHECK(local.GetCurrentLevelNr("Zoo") == 1);
    CHECK(local.kelvaroTokens == 3);

    // Two equal copies give false, as neither has anything for the other.
    CHECK_FALSE(DataHelper::MergeBestPlayerData(local, PData(local)));
    CHECK(DataHelper::MergeBestPlayerData(local, remote));  // which is still behind
}
