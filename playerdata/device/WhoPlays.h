#pragma once

#include <string>

namespace Kelvaro {

/// Who is playing on this device: an account, and which of its players. `PlayerRecords::play` takes it as a
/// whole, so nothing of who played before is left in it:
///
///     WhoPlays who = user.whoPlays();
///     who.playerId = player.playerId;
///     user.play(who);
///
/// An empty text means none.
struct WhoPlays {
    std::string userId;                // as the cloud knows the account; empty: nobody is signed in
    std::string accountType, ownerId;  // "family", "school" or "student"; to whom its players belong
    bool isSchool = false, isFamily = false;
    bool isRemoteStudent = false;  // signed in with a student's own login
    bool isLockedStudent = false;  // may not change to another player
    bool isGuest = false;          // of a family: nobody plays, and that was chosen in this run
    bool isAssumed = false;        // the first of a family's players, until somebody says who is playing
    std::string groupId, playerId;

    /// The account has several players.
    bool hasPlayers() const { return isSchool || isFamily; }
    /// Whose it is what they make: the player's, whichever account is in; else the account's; and where
    /// nobody is signed in, nobody's, which is empty. All that is kept beside the records goes by it.
    const std::string& maker() const { return playerId.empty() ? userId : playerId; }
};

}  // namespace Kelvaro
