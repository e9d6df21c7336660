/*
 * Pays tokens into the player's record and keeps the word of them until it is shown. `leave` opens
 * a reward, `raise` adds to it and `finish` closes it; `isRewardPaid` keeps `finish` from paying a
 * second time.
 */
#include "courses/content/LevelReward.h"

#include <algorithm>

#include "courses/content/CourseProgress.h"

namespace Kelvaro {

// Two stars give 10 * (1 + 2) = 30 tokens; stars out of range are clamped.
int LevelReward::tokensFor(int stars) {
    return tokenWorth * (1 + std::clamp(stars, 0, CourseProgress::starsPerLevel));
}

void LevelReward::leave(PData& player, const std::string& course, int stars) {
    // Must come first: it closes the waiting reward before its stars are overwritten.
    finish(player);
    player.SetKelvaroTokens(player.kelvaroTokens + tokensFor(stars));
    player.isRewardPaid = true;
    player.SetJustFinishedSkillGame(true);
    player.SetStarGainedForSkillGame(stars);
    player.justFinishedCourse = course;
}

// Without the share for the level itself, which `leave` has paid: one star, then two more, gives
// 20 + 20, the same as `tokensFor(3)`.
void LevelReward::raise(PData& player, int stars) {
    player.SetKelvaroTokens(player.kelvaroTokens + tokenWorth * stars);
    if (player.justFinishedASkillGame)
        player.SetStarGainedForSkillGame(player.starGainedForSkillGame + stars);
}

/// Older files don't name the course.
bool LevelReward::isWaiting(const PData& player, const std::string& course) {
    return player.justFinishedASkillGame &&
           (player.justFinishedCourse.empty() || player.justFinishedCourse == course);
}

void LevelReward::finish(PData& player) {
    if (!player.justFinishedASkillGame) return;
    if (!player.isRewardPaid)
        player.SetKelvaroTokens(player.kelvaroTokens + tokensFor(player.starGainedForSkillGame));
    player.isRewardPaid = false;
    player.SetStarGainedForSkillGame(0);
    player.SetJustFinishedSkillGame(false);
}

}  // namespace Kelvaro
