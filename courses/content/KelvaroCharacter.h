#pragma once

namespace Kelvaro {

/// A mascot, as content names it. The player's record counts them in another order.
enum class KelvaroCharacter { Wobbin = 0, Pirla = 1, Zorbi = 2, Gondu = 3, None = 4 };

}  // namespace Kelvaro
