#include "courses/content/LevelReward.h"

#include <algorithm>

#include "courses/content/CourseProgress.h"

namespace Kelvaro {

int LevelReward::tokensFor(int stars) {
    return tokenWorth * (1 + std::clamp(stars, 0, CourseProgress::starsPerLevel));
}

void LevelReward::leave(PData& player, const std::string& course, int stars) {
    pay(player);
    player.SetJustFinishedSkillGame(true);
    player.SetStarGainedForSkillGame(stars);
    player.justFinishedCourse = course;
}

void LevelReward::raise(PData& player, int stars) {
    if (player.justFinishedASkillGame)
        player.SetStarGainedForSkillGame(player.starGainedForSkillGame + stars);
    else
        player.SetKelvaroTokens(player.kelvaroTokens + tokenWorth * stars);
}

/// Older files don't name the course.
bool LevelReward::isWaiting(const PData& player, const std::string& course) {
    return player.justFinishedASkillGame &&
           (player.justFinishedCourse.empty() || player.justFinishedCourse == course);
}

void LevelReward::pay(PData& player) {
    if (!player.justFinishedASkillGame) return;
    player.SetKelvaroTokens(player.kelvaroTokens + tokensFor(player.starGainedForSkillGame));
    player.SetStarGainedForSkillGame(0);
    player.SetJustFinishedSkillGame(false);
}

}  // namespace Kelvaro
