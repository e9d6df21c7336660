/*
 * Puts the index of accounts and players behind IMultiUserData. In play() a change goes into the
 * index first, then into the LPData flags, and at last to the index file; the getters ask the
 * index, not the flags. Pointers into the index are good only until the next save, because
 * CleanInvalidated() rebuilds the list of accounts.
 */
#include "playerdata/device/LocalDeviceDataWrapper.h"

#include "engine/core/Log.h"
#include "engine/files/Saves.h"

namespace Kelvaro {

bool LocalDeviceDataWrapper::LoadLocalDeviceDataJson() {
    engine::logInfo("UM.loadLocalDeviceDataJson");
    auto loaded = engine::saves().load<LocalDeviceFileData>(LocalDeviceFilePath);
    if (!loaded) return false;
    engine::logInfo("UM.LoadLocalDeviceDataJson - Exists");
    // This replaces the whole index, `membersKept` too, which isn't stored and so begins empty. If
    // nothing was loaded, the index in memory is left as it was.
    localDeviceFileData = std::move(*loaded);
    localDeviceFileData.CleanInvalidated();
    return true;
}

void LocalDeviceDataWrapper::SaveLocalDeviceFileDataJson() {
    localDeviceFileData.CleanInvalidated();
    engine::saves().save(LocalDeviceFilePath, localDeviceFileData);
}

void LocalDeviceDataWrapper::play(const WhoPlays& who) {
    localDeviceFileData.play(who);
    const LocalPlayerFileData* player = localDeviceFileData.TryFindCurrentLocalPlayerFileData();
    lpdata_.userId = who.userId;
    lpdata_.accountType = who.accountType;
    lpdata_.ownerId = who.ownerId;
    // Taken from the index, not from `who`: with nobody signed in there is no current account, and
    // the player is empty whatever `who` says.
    lpdata_.playerId = GetCurrentPlayerId();
    lpdata_.localSaveTime = player ? player->lastSaved : std::nullopt;
    lpdata_.remoteSaveTime = player ? player->lastRemoteSaved : std::nullopt;
    // Has to come after the last use of `player`, which it invalidates. The flags themselves
    // aren't saved here.
    SaveLocalDeviceFileDataJson();
}

std::string LocalDeviceDataWrapper::GetCurrentPlayerGroupId() const {
    const LocalUserFileData* user = localDeviceFileData.TryFindCurrentLocalUserFileData();
    return user ? user->currentPlayerGroupId : "";
}

std::string LocalDeviceDataWrapper::GetCurrentPlayerId() const {
    const LocalUserFileData* user = localDeviceFileData.TryFindCurrentLocalUserFileData();
    return user ? user->currentPlayerId : "";
}

std::string LocalDeviceDataWrapper::GetCurrentPlayerName() const {
    const LocalPlayerFileData* player = localDeviceFileData.TryFindCurrentLocalPlayerFileData();
    return player ? player->name : "";
}

std::string LocalDeviceDataWrapper::GetCurrentUserAndPlayerNrString() const {
    const auto [userNr, playerNr] = localDeviceFileData.GetCurrentLocalUserAndPlayerNr();
    return fmt::format("{0} , {1}", userNr, playerNr);
}

std::string LocalDeviceDataWrapper::CurrentLocalUserFilePath() const {
    return LocalDeviceFileData::LocalUserFilePath(localDeviceFileData.GetCurrentLocalUserAndPlayerNr().first);
}

std::string LocalDeviceDataWrapper::CurrentLocalUserPlayerGroupsFilePath() const {
    return LocalDeviceFileData::LocalUserPlayerGroupsFilePath(
        localDeviceFileData.GetCurrentLocalUserAndPlayerNr().first);
}

std::string LocalDeviceDataWrapper::CurrentLocalUserPlayerFilePath() const {
    // Spreads the pair, so {1, 3} calls LocalUserPlayerFilePath(1, 3); a -1 in either place gives
    // an empty path.
    return std::apply(LocalDeviceFileData::LocalUserPlayerFilePath,
                      localDeviceFileData.GetCurrentLocalUserAndPlayerNr());
}

void LocalDeviceDataWrapper::UnloadUserPlayerFiles() {
    localDeviceFileData.UnloadUserPlayerFiles();
    // Otherwise the stored index would go on listing players whose files are gone.
    SaveLocalDeviceFileDataJson();
}

}  // namespace Kelvaro
