#pragma once

#include "playerdata/records/PlayerData.h"
#include "shared/Belongings.h"

/// Makes one record of two copies that have gone their own ways. Merging again changes nothing, so an
/// exchange with the cloud may be broken off and repeated at any point.
///
/// | what | who wins |
/// | --- | --- |
/// | stars, top levels | the better one (`DataHelper`) |
/// | keys, what was bought or played | both |
/// | tokens | what each copy has earned and spent adds up |
/// | what a game leaves for the map, things made here | they never leave the device |
/// | all else: the "choices" | this copy where it has changed them, else the other |
namespace Kelvaro::RecordMerge {

/// Tells whether a screen would show `own` differently now.
bool merge(PlayerData& own, PlayerData cloudCopy);
/// The cloud has `sent`, an earlier state of `own`.
void noteSent(PlayerData& own, const PlayerData& sent);
/// What is to take the place of `cloudCopy`.
PlayerData forCloud(PlayerData own, const PlayerData& cloudCopy);
/// The cloud's copy. A choice that its writer doesn't know, being of another version, is as `own` has it.
/// One with tables that no child could have filled counts as none.
PlayerData read(const engine::Json& node, const PlayerData& own);
/// What is to take the place of that node. What only another version knows stays in it.
engine::Json exchange(const PlayerData& own, engine::Json node);
/// Whether `own` was saved since it was last sent.
inline bool isUnsent(const PlayerData& own) { return own.lastSaveTime != own.lastRemoteSaveTime; }
/// Whether `own`, once merged with it, holds progress that the cloud lacks.
bool isAhead(const PlayerData& own, const PlayerData& cloudCopy);
/// Adds what was played under another record.
void takeAlong(PlayerData& own, PlayerData other);

/// The mascots wear nothing.
void undress(PlayerFields& player);
/// Leaves all gains and choices behind, here and in every copy that this one meets.
void startAnew(PlayerFields& player);

/// `now`: what the player has made on this device. What is new counts as a change to be sent, so that other
/// copies know of it. Gives what one of them knew of when it started anew: that is left behind, too.
Belongings::Things noteThings(PlayerFields& player, Belongings::Things now);

/// Its gains but for the tokens.
Gains gainsOf(const PlayerFields& player);
/// Takes out what is in `gone`, and hasn't been won anew or better since.
void takeOut(Gains& own, const Gains& gone);

/// For a record that an earlier run has written: its folder may have been restored since then, or copied to
/// another device. What is earned from now on gets a line of its own in the token book.
void doubtCopy(PlayerFields& player);
/// Enters in the token book how tokens have changed since the last time.
void bookTokens(PlayerFields& player);
/// Pays for a thing. Where it is bought on two devices, it is paid for once.
void buy(PlayerFields& player, const std::string& itemId, int cost);
/// `time`, or where that isn't later than `earlier`, the next moment that is.
engine::DateTime after(const std::optional<engine::DateTime>& earlier, const engine::DateTime& time);

}  // namespace Kelvaro::RecordMerge
