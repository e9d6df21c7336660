#pragma once

#include "courses/content/KelvaroStoreItemSO.h"

namespace Kelvaro {

/// Sells it to the player in use: tokens and item change in one save. False, and nothing changes, if it is
/// owned or the player has too few tokens.
bool purchase(const KelvaroStoreItemSO& item);

}  // namespace Kelvaro
