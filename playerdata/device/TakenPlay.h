#pragma once

#include <string>
#include <vector>

#include "playerdata/records/PlayerFields.h"

namespace Kelvaro {

/// What a family that was founded here has taken along of the play without an account, as it was then.
struct TakenPlay {
    engine::TextOrNone taker;   // its first player; until there is one, the account, as the device has it
    engine::TextOrNone email;   // by which its adults sign in
    Gains gains;                // without tokens
    int tokens = 0, spent = 0;  // tokens below 0 where those of an earlier part were spent since
    std::vector<std::string> things;  // see `Belongings`

    FIELDS(taker, email, gains, tokens, spent, things)
};

/// No two of them hold the same, so each family's part can be told from those of others and from what has
/// come since.
struct TakenPlays {
    static constexpr const char* file = "KelvaroTakenPlay.json";

    std::vector<TakenPlay> all;

    FIELDS(all)
};

}  // namespace Kelvaro
