#pragma once

#include <string>

#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro {

/// The tokens of one play. They are paid in the save that keeps its stars; what waits in the player's record
/// until the map of that course opens is only the word to show them.
namespace LevelReward {

constexpr int tokenWorth = 10;

/// One token for the level and one for each star.
int tokensFor(int stars);
/// In place of one that is still waiting, because the child played again or went elsewhere.
void leave(PData& player, const std::string& course, int stars);
/// The same play has won some more.
void raise(PData& player, int stars);
bool isWaiting(const PData& player, const std::string& course);
/// It has been shown, or never will be. Tokens that an older version has left to the map are paid.
void finish(PData& player);

}  // namespace LevelReward

}  // namespace Kelvaro
