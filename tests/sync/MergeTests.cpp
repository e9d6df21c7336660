#include <doctest/doctest.h>

#include "engine/core/Time.h"
#include "playerdata/records/RecordMerge.h"

using namespace Kelvaro;

namespace {

/// Two devices' copies of one player, and the cloud's.
struct Copies {
    PlayerData a, b, cloud;
    engine::DateTime now = *engine::DateTime::parse("2024-05-01");

    /// `isAnswered`: the device learns that its write has arrived.
    void exchange(PlayerData& own, bool isAnswered = true) {
        own.lastSaveTime = now = now.plus(1);
        RecordMerge::bookTokens(own);
        cloud = RecordMerge::forCloud(own, cloud);
        if (!isAnswered) return;
        RecordMerge::noteSent(own, PlayerData(own));
        RecordMerge::merge(own, cloud);
    }
    void meet() {
        for (PlayerData* own : {&a, &b, &a}) exchange(*own);
    }
    static void buy(PlayerData& own, const char* item, int price) {
        own.boughtKelvaroStoreItems.push_back(item);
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
    exchange(a, /*isAnswered=*/false);
    exchange(b, /*isAnswered=*/false);
    meet();
    for (const PlayerData* own : {&a, &b}) {
        CHECK(own->kelvaroTokens == 7);
        CHECK(own->kelvaroTokensSpent == 8);
        CHECK(own->boughtKelvaroStoreItems == PData::Ids{"hat"});
    }
    CHECK_FALSE(RecordMerge::merge(b, cloud));
}

TEST_CASE_FIXTURE(Copies, "who spends the same tokens on two devices keeps both things and owes nothing") {
    a.kelvaroTokens = 10;
    meet();
    buy(a, "hat", 10);
    buy(b, "scarf", 10);
    meet();
    CHECK(a.kelvaroTokens == 0);
    CHECK(a.boughtKelvaroStoreItems.size() == 2);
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

    b.difficulty = 0;
    meet();
    CHECK(a.difficulty == 0);
}
