/*
 * Checks that finished levels are paid in tokens exactly once, and that the reward popup and the
 * counter show it properly. The balance in the player data rises as soon as the reward is left
 * there, while the popup lets tokens fly and the counter follows them, so the two numbers differ
 * for a while and are checked apart. Most cases run on a small canvas with popup and counter. Two
 * others play a level, restart and open real maps, to see which map celebrates and that the
 * balance stays.
 */
#include "courses/content/LevelReward.h"
#include "courses/rewards/KelvaroToken.h"
#include "courses/rewards/RewardAnimationScript.h"
#include "tests/wordgames/ScoredLevel.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// As much of a map as a reward needs, for a child who has 50 tokens.
struct RewardedChild : Tablet {
    // The balance is set before the canvas is built, so that the counter starts at 50. The popup
    // gets its avatar and its counter by the names in its fields.
    RewardedChild() {
        player().SetKelvaroTokens(50);
        showOnCanvas(R"({"name": "avatar", "Box": {}},
            {"template": "templates/KelvaroTokensButton.json", "Box": {"position": [700, 400]}},
            {"template": "templates/map/RewardPopup.json",
             "RewardAnimationScript": {"playerIcon": "avatar", "kelvaroTokensUIButton": ":KelvaroTokensUIButton"}})");
    }
    // Searches inactive objects too, because the popup hides itself when it is done.
    RewardAnimationScript& popup() { return *world().find<RewardAnimationScript>(/*inactiveToo=*/true); }
    KelvaroTokensUIButton& counter() { return *popup().kelvaroTokensUIButton; }
    std::string shown() { return counter().tokenLabel->text; }

    // Pays first, then prepares the popup and shows it last. By then the balance is already the
    // new one, and the counter still has to begin at the old.
    void reward(int stars) {
        LevelReward::leave(player(), "Animals", stars);
        popup().playRewardAnimation(1, stars);
        popup().object().show();
    }
};

}  // namespace

TEST_CASE("a level pays ten tokens and ten for each star, and the counter follows them as they land") {
    for (int stars = 0; stars <= 3; ++stars) {
        CAPTURE(stars);
        RewardedChild child;
        child.reward(stars);  // before the counter has started, as when a map opens
        CHECK(child.player().kelvaroTokens == 60 + 10 * stars);
        child.seconds(0.2);
        CHECK(child.shown() == "50");
        // With two stars the balance is 80 at once, but the counter reads 50 after 0.2 seconds, 60
        // after 1.8, 70 after 2.3 and 80 after 3.8. When the level's own ten have landed, as many
        // tokens are left as there are stars.
        child.seconds(1.6);
        CHECK(child.shown() == "60");
        CHECK(std::ssize(world().findAll<KelvaroToken>()) == stars);
        CHECK(child.popup().star2->isActiveInTree() == (stars > 1));
        child.seconds(0.5);
        CHECK(child.shown() == (stars > 0 ? "70" : "60"));
        child.seconds(1.5);
        CHECK(child.shown() == std::to_string(60 + 10 * stars));
        CHECK_FALSE(child.popup().object().isActive());

        // A balance that falls through a refresh, with no token in the air, is shown as it is.
        userManager().SavePlayerData([](PData& player) { player.SetKelvaroTokens(5); }, {"kelvaroTokens"},
                                     /*refresh=*/true);
        child.seconds(0.1);
        CHECK(child.shown() == "5");
    }
}

TEST_CASE("tokens are paid exactly once, however the reward is cut short") {
    // The test runs from its top for each subcase, so each starts with a fresh child and three
    // stars and must end at 50 + 10 + 30 = 90.
    RewardedChild child;
    child.reward(3);
    SUBCASE("a tap closes the card, and the tokens fly on") {
        child.play.wait(0.1);
        child.play.tap("tapCatcher");
        child.play.missing("tapCatcher");
        // The card is closed already. Neither another close nor another start of the tokens may
        // add to what is flying.
        child.popup().close();
        child.popup().runKelvaroTokensAnimation();
        child.seconds(1.6);
        CHECK(child.shown() == "60");
        child.seconds(2);
        CHECK(child.shown() == "90");
    }
    SUBCASE("hidden with tokens in the air, and shown again") {
        child.seconds(1.3);
        // Tokens in the air are dropped, so the counter goes straight to the balance. Showing the
        // popup again must not add them a second time.
        child.popup().object().hide();
        CHECK(child.shown() == "90");
        child.popup().object().show();
        child.seconds(4);
        CHECK(child.shown() == "90");
        CHECK_FALSE(child.popup().object().isActive());
    }
    SUBCASE("the scene is left") {
        child.seconds(1.3);
        child.showOnCanvas("");
        child.seconds(3);
    }
    SUBCASE("the app is closed at once") { child.restart(); }
    SUBCASE("an older version has left them to the map") {
        child.player().SetKelvaroTokens(50);
        // Puts the balance back and marks the reward as unpaid, so the map has to pay it. Of the
        // two calls below, the first pays 40 and the second nothing.
        child.player().isRewardPaid = false;
        child.player().SetJustFinishedSkillGame(true);
        child.player().SetStarGainedForSkillGame(3);
        child.popup().runKelvaroTokensAnimation();
        child.popup().runKelvaroTokensAnimation();
    }
    SUBCASE("an older version has left them to the map, and the child plays elsewhere first") {
        child.player().SetKelvaroTokens(30);
        child.player().isRewardPaid = false;
        child.player().SetJustFinishedSkillGame(true);
        child.player().SetStarGainedForSkillGame(3);
        // The unpaid reward must be settled before the new one takes its place: 30 + 40 for the
        // old one + 20 for one star makes 90.
        LevelReward::leave(child.player(), "Food", 1);
    }
    CHECK(child.player().kelvaroTokens == 90);
}

TEST_CASE("the map pays for a finished level, and not again when it is opened once more") {
    ScoredLevel level;
    level.playLevel("rhh", 5);
    // The reward is there on the first visit and gone on the second, while the balance stays at 30
    // throughout.
    for (int visit = 0; visit < 2; ++visit) {
        level.restart();
        level.play.open("Map_Animals");
        level.seconds(0.2);
        CHECK(bool(world().find<RewardAnimationScript>()) == (visit == 0));
        CHECK(level.player().kelvaroTokens == 30);
    }
}

TEST_CASE("each play earns its tokens, and only its own course's map celebrates it") {
    ScoredLevel level;
    level.playLevel("rrr", 5);
    level.playLevel("rhh", 5);  // again, without a visit to the map
    level.restart();
    // Food comes first to show that a foreign map neither celebrates the reward nor uses it up.
    // The 70 tokens are 30 for "rhh", as in the case before, and 40 for "rrr".
    for (const std::string map : {"Map_Food", "Map_Animals"}) {
        level.play.open(map);
        level.seconds(0.2);
        CHECK(bool(world().find<RewardAnimationScript>()) == (map == "Map_Animals"));
        CHECK(level.player().kelvaroTokens == 70);
    }
}

TEST_CASE("a map without tokens shows none, and the reward's picture follows the top level") {
    RewardedChild child;
    RewardAnimationScript& popup = child.popup();
    // This switches off the flying tokens, not the pay, so the balance still reaches 90.
    popup.kelvaroTokensActive = false;
    child.reward(3);
    child.seconds(2);
    CHECK(child.player().kelvaroTokens == 90);
    CHECK_FALSE(world().find<KelvaroToken>());

    // Top levels 4 and 5 share picture 4, and 8 has picture 7. Numbers outside the range, 30 as
    // well as -1, end at picture 7 too.
    for (auto [topLevel, picture] : {std::pair{0, 0}, {4, 4}, {5, 4}, {8, 7}, {30, 7}, {-1, 7}}) {
        popup.playRewardAnimation(topLevel, 1);
        CHECK(popup.currentReward->picture == popup.rewardItems[picture]);
    }
}

TEST_CASE("a counter moves towards the balance from either side and never past it") {
    RewardedChild child;
    child.seconds(0.1);
    // The balance is 50 and each step at most 10: 20 goes to 30 and 80 to 70, but 45 and 53 stop
    // at 50.
    for (auto [before, after] : {std::pair{20, 30}, {45, 50}, {50, 50}, {53, 50}, {80, 70}}) {
        child.counter().currentTokenValue = before;
        child.counter().addTokens(10);
        CHECK(child.shown() == std::to_string(after));
    }
    child.earn(0, 2);
    // The same counter now shows the child's stars instead of the tokens.
    child.counter().stars = true;
    KelvaroTokensUIButton::UpdateAllUserKelvaroTokensUI(true);
    CHECK(child.shown() == "2");
}

TEST_CASE("a counter that blinks twice in a row comes back to its own colour") {
    RewardedChild child;
    // A reference, which follows the blinking, while the next line keeps a copy of the colour to
    // return to.
    const Color& color = child.counter().get<Graphic>()->color;
    const Color own = color;
    child.counter().blinkWarningCouldNotPurchase();
    CHECK(color != own);
    // Starts while the warning colour is still showing, which must not be taken for the counter's
    // own.
    child.counter().blinkWarningCouldNotPurchase();
    child.seconds(1);
    CHECK(color == own);
}
