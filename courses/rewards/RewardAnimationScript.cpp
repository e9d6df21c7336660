/*
 * Runs the reward popup: showing it pays out a finished skill game, reveals the stars in turn and
 * sends tokens to the counter. playRewardAnimation() has to come before the popup is shown,
 * because onEnable() starts routines that use the stars set there. present() and sendTokens() then
 * run side by side, and leave() waits for the tokens before it hides the popup. An active
 * tapCatcher marks the card as open, and isSending_ covers the time in which tokens are still to
 * be made.
 */
#include "courses/rewards/RewardAnimationScript.h"

#include "courses/content/LevelReward.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "courses/rewards/KelvaroToken.h"
#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(RewardAnimationScript);

namespace {
constexpr double starInterval = 0.35;  // seconds from one star to the next, and from token to token
constexpr double openFor = 3;          // seconds
}  // namespace

void RewardAnimationScript::playRewardAnimation(int topLevel, int starCount) {
    collectedStars = std::clamp(starCount, 0, 3);  // it comes from a file
    levelToMoveTo = topLevel;
    star1->setActive(starCount > 0);
    star2->setActive(starCount > 1);
    star3->setActive(starCount > 2);
    // Every fifth level repeats the picture before it: levels 4 and 5 both give 4, level 6 gives
    // 5, and 9 and 10 both give 8. Past the end of rewardItems the picture stays as it was.
    const int picture = topLevel - topLevel / 5;
    if (picture >= 0 && picture < std::ssize(rewardItems)) currentReward->picture = rewardItems[picture];
}

void RewardAnimationScript::onEnable() {
    // Those that were in the air when it was last hidden.
    for (auto* token : flights->getAll<KelvaroToken>(/*inactiveToo=*/true)) world().destroy(token->object());
    runKelvaroTokensAnimation();
    run(present());
}

void RewardAnimationScript::onDisable() {
    // Reset here so that a sendTokens() that didn't reach its end can't keep a later leave()
    // waiting. The counter then shows the full balance, whatever was still in the air.
    isSending_ = false;
    if (kelvaroTokensUIButton) kelvaroTokensUIButton->updateKelvaroTokensUI(true);
}

Routine RewardAnimationScript::present() {
    tapCatcher->show();
    card->transform.setLocalScale({0.3f, 0.3f, 1});
    tween(*card).scaleTo(1, 0.35f).ease(Ease::OutBack);
    const std::array stars{star1, star2, star3};
    // A star's own active flag says whether it was won; its parent is what gets hidden here and
    // shown in turn, so the place of a star not won stays hidden.
    for (auto& star : stars) star->parent()->hide();
    for (auto& star : stars) {
        co_await seconds(starInterval);
        if (!star->isActive() || !tapCatcher->isActive()) continue;
        star->parent()->show();
        star->getAbove<AudioSource>()->play();
    }
    // The three intervals above already took 1.05 seconds, so 1.95 remain of the 3.
    co_await seconds(openFor - stars.size() * starInterval);
    close();
}

bool RewardAnimationScript::showsTokens() const {
    return kelvaroTokensUIButton && kelvaroTokenTemplate && kelvaroTokensActive;
}

void RewardAnimationScript::holdTokensBack(int starCount) {
    if (showsTokens()) kelvaroTokensUIButton->awaitTokens(LevelReward::tokensFor(starCount));
}

void RewardAnimationScript::runKelvaroTokensAnimation() {
    // The flag lets the payment through only after a skill game; showing the popup at other times
    // just presents the card.
    if (!UserManagerScript::instance || !userManager().pdata().justFinishedASkillGame) return;
    userManager().SavePlayerData(LevelReward::finish,
                                 {"kelvaroTokens", "starGainedForSkillGame", "justFinishedASkillGame"},
                                 /*refresh=*/false);
    if (!showsTokens()) return;
    // This comes after the payment, since awaitTokens() subtracts from the balance as it is now.
    // Done earlier, it would show too little.
    holdTokensBack(collectedStars);
    run(sendTokens());
}

Routine RewardAnimationScript::sendTokens() {
    isSending_ = true;
    co_await seconds(0.5);
    const Ref<KelvaroTokensUIButton> counter = kelvaroTokensUIButton;
    counter->addTokens(KelvaroToken::worth);  // for the level itself no token flies
    for (int i = 0; i < collectedStars; ++i) {
        co_await seconds(starInterval);
        kelvaroTokenTemplate->make(flights.get())
            .get<KelvaroToken>()
            ->animateKelvaroToken(playerIcon ? *playerIcon : *card,
                                  counter->sign ? *counter->sign : counter->object(), counter);
    }
    isSending_ = false;
}

void RewardAnimationScript::close() {
    // A tap and the timer in present() can both get here; the second finds tapCatcher hidden and
    // stops, so leave() isn't started twice.
    if (!tapCatcher->isActive()) return;
    tapCatcher->hide();
    run(leave());
}

Routine RewardAnimationScript::leave() {
    card->get<AudioSource>()->play();
    co_await tween(*card).scaleTo(0, 0.25f).ease(Ease::InBack);
    // An empty `flights` isn't enough: no token exists yet in the first moments of sendTokens(),
    // nor perhaps between two of them. Tokens destroy themselves on arrival, which brings the
    // count down to 0.
    co_await until([this] { return !isSending_ && flights->childCount() == 0; });
    object().hide();
}

void RewardAnimationScript::goToNextNode() {
    auto* avatar = playerIcon ? playerIcon->get<PlayerIconMovementScript>() : nullptr;
    if (avatar) avatar->moveToLevel(levelToMoveTo);
}

}  // namespace Kelvaro
