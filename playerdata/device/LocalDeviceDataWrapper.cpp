#include "playerdata/device/LocalDeviceDataWrapper.h"

#include "engine/core/Log.h"
#include "engine/files/Saves.h"

namespace Kelvaro {

bool LocalDeviceDataWrapper::LoadLocalDeviceDataJson() {
    engine::logInfo("UM.loadLocalDeviceDataJson");
    auto loaded = engine::saves().load<LocalDeviceFileData>(LocalDeviceFilePath);
    if (!loaded) return false;
    engine::logInfo("UM.LoadLocalDeviceDataJson - Exists");
    localDeviceFileData = std::move(*loaded);
    localDeviceFileData.CleanInvalidated();
    return true;
}

void LocalDeviceDataWrapper::SaveLocalDeviceFileDataJson() {
    localDeviceFileData.CleanInvalidated();
    engine::saves().save(LocalDeviceFilePath, localDeviceFileData);
}

bool LocalDeviceDataWrapper::saveWithFlags() {
    SaveLocalDeviceFileDataJson();
    lpdata_.SaveLocalData();
    return true;
}

bool LocalDeviceDataWrapper::SetCurrentUserId(const std::string& userId) {
    localDeviceFileData.currentUserId = userId;
    return saveWithFlags();
}

bool LocalDeviceDataWrapper::SetCurrentRemoteUserId(const std::string& userId) {
    localDeviceFileData.SetDeviceRemoteUserId(userId);
    lpdata_.userId = userId;
    if (userId.empty()) lpdata_.isSchoolAccount = lpdata_.isFamilyAccount = false;
    return saveWithFlags();
}

bool LocalDeviceDataWrapper::SetCurrentRemoteOwnerId(const std::string& ownerId) {
    localDeviceFileData.SetDeviceRemoteOwnerId(ownerId);
    lpdata_.ownerId = ownerId;
    return saveWithFlags();
}

bool LocalDeviceDataWrapper::SetCurrentAccountType(const std::string& accountType) {
    localDeviceFileData.SetDeviceAccountType(accountType);
    lpdata_.accountType = accountType;
    return saveWithFlags();
}

std::string LocalDeviceDataWrapper::GetCurrentPlayerGroupId() const {
    const LocalUserFileData* user = localDeviceFileData.TryFindCurrentLocalUserFileData();
    return user ? user->currentPlayerGroupId : "";
}

bool LocalDeviceDataWrapper::SetCurrentPlayerGroupId(const std::string& groupId) {
    return localDeviceFileData.SetCurrentPlayerGroupId(groupId) && saveWithFlags();
}

std::string LocalDeviceDataWrapper::GetCurrentPlayerId() const {
    const LocalUserFileData* user = localDeviceFileData.TryFindCurrentLocalUserFileData();
    return user ? user->currentPlayerId : "";
}

bool LocalDeviceDataWrapper::SetCurrentPlayerId(const std::string& playerId) {
    if (!localDeviceFileData.SetCurrentPlayerId(playerId)) return false;
    const LocalPlayerFileData* player = localDeviceFileData.TryFindCurrentLocalPlayerFileData();
    lpdata_.playerId = playerId;
    lpdata_.localSaveTime = player ? player->lastSaved : std::nullopt;
    lpdata_.remoteSaveTime = player ? player->lastRemoteSaved : std::nullopt;
    return saveWithFlags();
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
    return std::apply(LocalDeviceFileData::LocalUserPlayerFilePath,
                      localDeviceFileData.GetCurrentLocalUserAndPlayerNr());
}

void LocalDeviceDataWrapper::UnloadUserPlayerFiles() {
    localDeviceFileData.UnloadUserPlayerFiles();
    SaveLocalDeviceFileDataJson();
}

}  // namespace Kelvaro
