#pragma once

#include <string>

#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro {

/// The tokens of one play. They wait in the player's record until the map of that course shows them.
namespace LevelReward {

constexpr int tokenWorth = 10;

/// One token for the level and one for each star.
int tokensFor(int stars);
/// A reward that is still waiting, because the child played again or went elsewhere, is paid on the spot.
void leave(PData& player, const std::string& course, int stars);
/// The same play has won some more.
void raise(PData& player, int stars);
bool isWaiting(const PData& player, const std::string& course);
/// The tokens and the word that they were paid get into one save, so nothing pays them twice.
void pay(PData& player);

}  // namespace LevelReward

}  // namespace Kelvaro
