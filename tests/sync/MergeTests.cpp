/*
 * Checks how RecordMerge brings the copies of one player together, with plain records and neither
 * app nor service. Copies holds two devices and the cloud; exchange does one round between a
 * device and the cloud, and meet does as many as both need to know everything. Most cases let the
 * devices differ, call meet and expect the same result on both. The others look at records from
 * other versions, at overfull ones and at copies that were restored or duplicated.
 */
#include <doctest/doctest.h>

#include "engine/core/Time.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/records/RecordMerge.h"

using namespace Kelvaro;

namespace {

/// Two devices' copies of one player, and the cloud's.
struct Copies {
    PlayerData a, b, cloud;
    engine::DateTime now = *engine::DateTime::parse("2024-05-01");

    /// `isAnswered`: the device learns that its write has arrived.
    void exchange(PlayerData& own, bool isAnswered = true) {
        // Time moves on with each exchange, so a later one also has the later save time.
        own.lastSaveTime = now = now.plus(1);
        // Tokens are booked before the record for the cloud is made, so that what is sent includes
        // the latest change.
        RecordMerge::bookTokens(own);
        cloud = RecordMerge::forCloud(own, cloud);
        // The cloud has taken the record by now, but the device doesn't know, and will send the
        // same things again next time.
        if (!isAnswered) return;
        // What was sent is passed as a copy, so that it isn't the same object as the record being
        // noted in.
        RecordMerge::noteSent(own, PlayerData(own));
        RecordMerge::merge(own, cloud);
    }
    void meet() {
        // Device a goes twice: its first round brings its news to the cloud, b then fetches that
        // and adds its own, and a needs another round to hear of b's.
        for (PlayerData* own : {&a, &b, &a}) exchange(*own);
    }
    static void buy(PlayerData& own, const char* item, int price) {
        own.boughtKelvaroStoreItems.push_back(item);
        // The balance falls by what the spent total rises, so the two together still give what was
        // earned.
        own.kelvaroTokens -= price;
        own.kelvaroTokensSpent += price;
    }
};

}  // namespace

TEST_CASE_FIXTURE(Copies, "tokens of two devices add up, also when an exchange is repeated") {
    a.kelvaroTokens = 10;
    meet();
    a.kelvaroTokens += 5;
    buy(b, "hat", 8);
    // Both writes arrive unanswered, so meet sends the same tokens once more, and they must not
    // count twice.
    exchange(a, /*isAnswered=*/false);
    exchange(b, /*isAnswered=*/false);
    meet();
    for (const PlayerData* own : {&a, &b}) {
        // 10 and 5 were earned and 8 spent: 10 + 5 - 8 = 7.
        CHECK(own->kelvaroTokens == 7);
        CHECK(own->kelvaroTokensSpent == 8);
        CHECK(own->boughtKelvaroStoreItems == PData::Ids{"hat"});
    }
    // Once the devices agree, merging again has to report that nothing changed.
    CHECK_FALSE(RecordMerge::merge(b, cloud));
}

TEST_CASE_FIXTURE(Copies, "tokens from before there was a token book are counted once") {
    a.kelvaroTokens = 40;
    // Equal times mean that the cloud has the latest save. The second subcase puts the save time
    // one second ahead, as for a save that wasn't sent.
    a.lastSaveTime = a.lastRemoteSaveTime = now;
    b = cloud = a;
    SUBCASE("all of them were sent") {}
    SUBCASE("the last of them weren't") {
        a.kelvaroTokens += 5;
        a.lastSaveTime = now.plus(1);
    }
    const int tokens = a.kelvaroTokens;
    for (PlayerData* own : {&a, &b}) RecordMerge::doubtCopy(*own);
    meet();
    // The 40 or 45 tokens stand in both copies, but must not add up to 80 or 85. The inner
    // parentheses are there because doctest can't take an expression with && apart.
    CHECK((a.kelvaroTokens == tokens && b.kelvaroTokens == tokens));
    for (PlayerData* own : {&a, &b}) own->kelvaroTokens += 10;
    meet();
    // What is earned from here on does add up: 10 on each device make 20 more.
    CHECK((a.kelvaroTokens == tokens + 20 && b.kelvaroTokens == tokens + 20));
}

TEST_CASE_FIXTURE(Copies, "who spends the same tokens on two devices keeps both things and owes nothing") {
    a.kelvaroTokens = 10;
    meet();
    buy(a, "hat", 10);
    buy(b, "scarf", 10);
    meet();
    // Two purchases of 10 from the same 10 tokens would leave -10; the balance stops at 0 instead.
    CHECK(a.kelvaroTokens == 0);
    CHECK(a.boughtKelvaroStoreItems.size() == 2);
    // The shortfall must not be held back and taken from later earnings, so these 3 tokens stay 3.
    b.kelvaroTokens += 3;
    meet();
    CHECK((a.kelvaroTokens == 3 && b.kelvaroTokens == 3));
}

TEST_CASE_FIXTURE(Copies, "a choice stands until somebody changes that very choice") {
    a.difficulty = 2;
    meet();
    a.customizeWobbin[0] = 4;
    a.justFinishedASkillGame = true;
    b.muteBackgroundSound = true;
    meet();
    for (const PlayerData* own : {&a, &b})
        CHECK((own->difficulty == 2 && own->customizeWobbin[0] == 4 && own->muteBackgroundSound));
    CHECK(a.justFinishedASkillGame);
    CHECK_FALSE(b.justFinishedASkillGame);  // or its map would pay the reward again

    // Going back to 0 is a choice like others, and has to win over the 2 that a still holds.
    b.difficulty = 0;
    meet();
    CHECK(a.difficulty == 0);
}

TEST_CASE_FIXTURE(Copies, "each star of a level stays, whichever device has won it") {
    a.jLevelProgresses["Zoo"]["l_1"] = {.star1 = 1, .star3 = 1};
    b.jLevelProgresses["Zoo"]["l_1"] = {.star2 = 1, .star3 = 1};
    meet();
    // Stars 1 and 3 from a and 2 and 3 from b give three: the third, won on both, counts once.
    for (PlayerData* own : {&a, &b}) CHECK(own->jLevelProgresses["Zoo"]["l_1"].GetStarCount() == 3);
    CHECK(a.userTotalStars == 3);
}

TEST_CASE_FIXTURE(Copies,
                  "each thing that was won or bought on one device is there on both, until all starts anew") {
    // Pointers to members let the same steps run over each list. A new list of gains has to be
    // entered here to be covered.
    const std::vector ids{&Gains::boughtKelvaroStoreItems, &Gains::kelvaroGamesPlayed,
                          &Gains::kelvaroWorldsPlayed, &Gains::collectedKeys, &Gains::animatedKeys};
    const std::vector numbers{&Gains::customizeWobbinBoughtItems, &Gains::customizeZorbekBoughtItems,
                              &Gains::customizePirlaBoughtItems, &Gains::customizeGonduBoughtItems};
    for (auto list : ids) a.*list = {"hat"}, b.*list = {"drum"};
    // Device a fills place 0 and b place 1, so the merged list has two ones, just as the lists of
    // ids then hold both hat and drum.
    for (auto list : numbers) (a.*list)[0] = (b.*list)[1] = 1;
    a.customizePirla = {1};
    const auto check = [&](std::size_t count) {
        meet();
        for (PlayerData* own : {&a, &b}) {
            for (auto list : ids) CHECK((own->*list).size() == count);
            for (auto list : numbers) CHECK(std::ranges::count(own->*list, 1) == int(count));
        }
    };
    check(2);
    b.customizePirla = {2};
    // Only a starts anew, while b still holds its gains and a newer choice. Merging must empty b
    // as well, and not bring the gains back from it.
    RecordMerge::startAnew(a);
    check(0);
    for (const PlayerData* own : {&a, &b}) CHECK(own->customizePirla == PlayerData().customizePirla);
}

TEST_CASE("a record that somebody has filled up holds nobody up, and is made good") {
    const auto fill = [](engine::Json& table, const engine::Json& member) {
        for (int nr = 0; nr < 6'000; ++nr) table[std::to_string(nr)] = member;
    };
    PlayerData own;
    own.jLevelProgresses["Zoo"]["l_1"] = {.star1 = 1};
    engine::Json node{{"kelvaroTokens", 5}};
    fill(node["tokenBook"], {{"tokens", 1}});
    // The token book is read in full at this size, while a world with as many levels is left out
    // as a whole.
    CHECK(RecordMerge::read(node, own).tokenBook.size() == 6'000);
    fill(node["jLevelProgresses"]["Zoo"], {{"star1", 1}});
    CHECK(RecordMerge::read(node, own).jLevelProgresses.empty());
    // In place of the 6,000 levels, one goes back to the cloud, as own has one.
    CHECK(RecordMerge::exchange(own, node)["jLevelProgresses"]["Zoo"].size() == 1);
}

TEST_CASE_FIXTURE(Copies, "a folder that was restored takes no tokens away that came later") {
    a.kelvaroTokens = 5;
    meet();
    const PlayerData backup = a;
    a.kelvaroTokens += 4;
    exchange(a);
    // The restored copy has 5 tokens and knows nothing of the 4 that the cloud has already taken
    // from this same device. With the 3 still to come, 5 + 4 + 3 = 12 must result, whether they
    // are earned before or after meeting the cloud.
    a = backup;
    RecordMerge::doubtCopy(a);
    SUBCASE("where it plays on before it meets the cloud") {
        a.kelvaroTokens += 3;
        meet();
    }
    SUBCASE("and after that") {
        meet();
        a.kelvaroTokens += 3;
        meet();
    }
    CHECK((a.kelvaroTokens == 12 && b.kelvaroTokens == 12));
}

TEST_CASE_FIXTURE(Copies, "two devices that were copies of each other keep what each has earned") {
    a.kelvaroTokens = 40;
    SUBCASE("all of it was sent") { exchange(a); }
    SUBCASE("nothing was sent yet") { RecordMerge::bookTokens(a); }
    SUBCASE("the last of it wasn't") {
        exchange(a);
        a.kelvaroTokens += 5;
        a.lastSaveTime = now = now.plus(1);
        RecordMerge::bookTokens(a);
    }
    int tokens = a.kelvaroTokens;
    // The copy includes the token book, so both devices start with the same entries. doubtCopy has
    // to run on both before they meet, or what they earn apart could be taken for the same.
    b = a;
    for (int run = 0; run < 2; ++run) {
        for (PlayerData* own : {&a, &b}) RecordMerge::doubtCopy(*own);
        meet();
        for (PlayerData* own : {&a, &b}) {
            own->kelvaroTokens += 10;
            // Both save at the same moment, so the time can't tell their earnings apart.
            own->lastSaveTime = now;
            RecordMerge::bookTokens(*own);
        }
        // Each run adds 10 on each device: 40 becomes 60 and then 80, or 45 becomes 65 and then
        // 85.
        tokens += 20;
        exchange(b, /*isAnswered=*/false);
        if (run == 1) meet();  // the first time, both are closed before they know of each other
    }
    CHECK((a.kelvaroTokens == tokens && b.kelvaroTokens == tokens));
}

TEST_CASE_FIXTURE(Copies, "starting anew is followed everywhere, and takes nothing that was won afterwards") {
    // A clock that is a day behind dates the new start earlier than the levels it is to clear, so
    // comparing times alone would keep them.
    const engine::DateTime slowClock = now.plus(-24 * 60 * 60);
    for (const char* level : {"l_1", "l_2"})
        a.jLevelProgresses["Zoo"][level] = {.star1 = 1, .lastSaved = now};
    a.savedStars["Drums"] = {true, true, false};
    a.kelvaroTokens = 5;
    a.boughtKelvaroStoreItems = {"hat"};
    meet();

    engine::Time::date = slowClock;
    RecordMerge::startAnew(b);
    b.jLevelProgresses["Zoo"]["l_1"] = {.star2 = 1, .lastSaved = slowClock};
    b.savedStars["Bells"] = {true, false, false};
    b.kelvaroTokens += 2;
    a.jLevelProgresses["Zoo"]["l_2"] = {.star1 = 1, .star2 = 1, .lastSaved = now.plus(1)};
    a.savedStars["Flute"] = {true, false, false};
    a.kelvaroTokens += 1;
    meet();
    // A repeated round must not bring back what was left behind.
    meet();
    for (const PlayerData* own : {&a, &b}) {
        const PData player{*own};
        // The total fits the second star of l_1 and the two stars of l_2, which were saved after
        // the new start.
        CHECK((player.TryGetJLevelProgress("Zoo", 1)->star2 == 1 && player.CalculateTotalStars() == 3));
        CHECK(player.CountLevelGroupSavedStars("Drums") == 0);
        CHECK(player.CountLevelGroupSavedStars("Bells") == 1);
        CHECK(player.CountLevelGroupSavedStars("Flute") == 1);
        CHECK(player.boughtKelvaroStoreItems.empty());
        // The 5 tokens from before are gone, the 2 of b and the 1 of a remain.
        CHECK(player.kelvaroTokens == 3);
    }
}

TEST_CASE_FIXTURE(Copies, "who starts anew a second time leaves behind what was won since the first time") {
    // The second pass wins fewer stars than the first, so a star left over from the first would
    // show as 3 where 1 is expected.
    for (const int stars : {3, 1}) {
        a.jLevelProgresses["Zoo"]["l_1"] = {
            .star1 = 1, .star2 = stars > 1, .star3 = stars > 2, .lastSaved = now};
        a.savedStars["Drums"] = {true, false, false};
        a.boughtKelvaroStoreItems = {"hat"};
        a.topLevel["Zoo"] = a.currentLevel["Zoo"] = 2;
        a.kelvaroTokens += 5;
        meet();
        CHECK((PData{b}.CountLevelGroupSavedStars("Drums") == 1 && b.userTotalStars == stars));
        RecordMerge::startAnew(a);
        meet();
        for (const PlayerData* own : {&a, &b}) {
            const PData player{*own};
            CHECK(player.CalculateTotalStars() == 0);
            CHECK(player.CountLevelGroupSavedStars("Drums") == 0);
            CHECK(player.boughtKelvaroStoreItems.empty());
            CHECK((player.GetTopLevelNr("Zoo") == 0 && player.GetCurrentLevelNr("Zoo") <= 0));
            CHECK(player.kelvaroTokens == 0);
        }
    }
}

TEST_CASE_FIXTURE(Copies, "what only another version knows outlasts this one, and the other way round") {
    a.inputMethod = 2;
    exchange(a);
    engine::Json node = toCloud(PlayerData(cloud));
    // Makes the record look as if written by a version that doesn't know inputMethod but has a
    // field unknown here.
    node.erase("inputMethod");
    node["fromTomorrow"] = 7;
    node["difficulty"] = 1;
    // The device's own record is given along, and its inputMethod of 2 must survive although the
    // node lacks one.
    const PlayerData read = RecordMerge::read(node, a);
    RecordMerge::merge(a, read);
    CHECK((a.inputMethod == 2 && a.difficulty == 1));
    // The new node is built upon the old one, which is how the unknown field gets through.
    node = RecordMerge::exchange(a, node);
    CHECK((node.at("fromTomorrow") == 7 && node.at("inputMethod") == 2));
}

TEST_CASE_FIXTURE(Copies, "a record that has grown beyond all measure holds nobody up") {
    for (int nr = 0; nr < 60'000; ++nr) {
        a.boughtKelvaroStoreItems.push_back(std::to_string(nr));
        a.tokenBook.emplace_back(std::to_string(nr), TokenLine());
    }
    const auto start = std::chrono::steady_clock::now();
    exchange(a);
    CHECK(std::chrono::steady_clock::now() - start <
          std::chrono::seconds(20));  // which takes minutes where it grows by the square
}
