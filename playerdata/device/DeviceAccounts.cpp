#include "playerdata/device/DeviceAccounts.h"

#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"

namespace Kelvaro {

using engine::logInfo;

void DeviceAccounts::LoadLPData() {
    lpdata.LoadLocalData();
    _useMultiuser = lpdata.IsSchoolOrFamilyAccount();
    logInfo("UM.Awake - _useMultiUser = {0}", _useMultiuser);
    _useLocalDeviceFileData = _useMultiuser || lpdata.useLocalDeviceFileData;
    logInfo(
        "UM.Awake - _useLocalDeviceFileData = _useMultiuser {0} or _lpdata.useLocalDeviceFileData {1} = {2}",
        _useMultiuser, lpdata.useLocalDeviceFileData, _useLocalDeviceFileData);
    lpdata.useLocalDeviceFileData = _useLocalDeviceFileData;
    SaveLPData();
    loadDeviceData();
}

// The kind of account

void DeviceAccounts::SetUseMultiuser(bool value) {
    if (value != _useMultiuser) logInfo("UM.SetMultiUser: {0} was {1}", value, _useMultiuser);
    _useMultiuser = value;
    if (value) useIndex();
}

// The index

void DeviceAccounts::useIndex() {
    if (std::exchange(_useLocalDeviceFileData, true)) return;
    lpdata.useLocalDeviceFileData = true;
    SaveLPData();
    loadDeviceData();
}

void DeviceAccounts::loadDeviceData() {
    logInfo("UM.loadDeviceData");
    logInfo("UM.loadDeviceData - createNewDeviceDataOrUseLocal: {0}", createNewDeviceDataOrUseLocal());
}

DeviceAccounts::LoadDeviceDataResult DeviceAccounts::createNewDeviceDataOrUseLocal() {
    if (!_useLocalDeviceFileData) {
        logInfo("UM.createNewDeviceDataOrUseLocal - Local Device FileData disabled");
        return LoadDeviceDataResult::DISABLED;
    }
    if (_localDeviceData.LoadLocalDeviceDataJson()) {
        logInfo("UM.createNewDeviceDataOrUseLocal - Exists");
        // The flags are written last, so the app may have ended before that.
        const LocalDeviceFileData& index = _localDeviceData.localDeviceFileData;
        if (index.currentRemoteUserId != lpdata.userId)
            keepWhoPlays(index.lastPlaying(index.currentRemoteUserId));
        return LoadDeviceDataResult::LOADED;
    }
    logInfo("UM.createNewDeviceDataOrUseLocal - Does not Exists");
    logInfo("UM.createNewDeviceData");
    _localDeviceData.localDeviceFileData = {.localDeviceId = engine::createUuid()};
    SaveLocalDeviceFileData();
    return LoadDeviceDataResult::CREATED;
}

const LocalDeviceFileData* DeviceAccounts::TryGetLocalDeviceFileData() const {
    return _useLocalDeviceFileData ? &_localDeviceData.localDeviceFileData : nullptr;
}

void DeviceAccounts::SaveLocalDeviceFileData() {
    if (_useLocalDeviceFileData) _localDeviceData.SaveLocalDeviceFileDataJson();
}

int DeviceAccounts::CurrentUserRecentPlayerFilesCount() const {
    const auto* user = _localDeviceData.localDeviceFileData.TryFindCurrentLocalUserFileData();
    if (!user) return 0;
    const auto hasPlayed = [](const auto& entry) { return entry.second.lastLoaded.has_value(); };
    return int(std::count_if(user->playerFiles.begin(), user->playerFiles.end(), hasPlayed));
}

std::vector<std::string> DeviceAccounts::RecentPlayerIds() const {
    std::vector<std::string> ids;
    if (const auto* user = _localDeviceData.localDeviceFileData.TryFindCurrentLocalUserFileData())
        for (auto& [id, player] : user->playerFiles) ids.push_back(id);
    return ids;
}

std::vector<std::string> DeviceAccounts::OpenedGroups(const std::string& groupId) {
    auto* user = _localDeviceData.localDeviceFileData.TryFindCurrentLocalUserFileData();
    if (!user) return {};
    if (!engine::contains(user->openedGroups, groupId)) user->openedGroups.push_back(groupId);
    return user->openedGroups;
}

void DeviceAccounts::KeepMembers(const std::vector<std::string>& playerIds) {
    if (!_useLocalDeviceFileData) return;
    _localDeviceData.localDeviceFileData.KeepMembers(playerIds);
    SaveLocalDeviceFileData();
}

void DeviceAccounts::DescribeCurrentPlayer(const std::string& name, const std::string& iconColor) {
    auto* player = _localDeviceData.localDeviceFileData.TryFindCurrentLocalPlayerFileData();
    if (!player || (player->name == name && player->iconColor == iconColor)) return;
    player->name = name;
    player->iconColor = iconColor;
    SaveLocalDeviceFileData();
}

void DeviceAccounts::RemoveUserId(const std::string& userId) {
    if (_localDeviceData.localDeviceFileData.RemoveUserId(userId)) SaveLocalDeviceFileData();
}

void DeviceAccounts::RemovePlayerId(const std::string& playerId) {
    LocalDeviceFileData& index = _localDeviceData.localDeviceFileData;
    bool hasChanged = false;
    for (auto& [userId, user] : index.userFiles) hasChanged |= index.RemoveUserPlayerId(userId, playerId);
    if (hasChanged) SaveLocalDeviceFileData();
}

// The current ones

const IMultiUserData& DeviceAccounts::multiUser() const {
    if (_useLocalDeviceFileData) return _localDeviceData;
    return _multiUser;
}

IMultiUserData& DeviceAccounts::multiUser() {
    if (_useLocalDeviceFileData) return _localDeviceData;
    return _multiUser;
}

WhoPlays DeviceAccounts::whoPlays() const {
    return {.userId = lpdata.userId,
            .accountType = GetCurrentAccountType(),
            .ownerId = GetCurrentRemoteOwnerId(),
            .isSchool = lpdata.isSchoolAccount,
            .isFamily = lpdata.isFamilyAccount,
            .isRemoteStudent = lpdata.isRemoteStudent,
            .isLockedStudent = lpdata.isLockedStudent,
            .isGuest = lpdata.isGuest,
            .isAssumed = lpdata.isPlayerAssumed,
            .groupId = GetCurrentPlayerGroupId(),
            .playerId = GetCurrentPlayerId()};
}

void DeviceAccounts::keepWhoPlays(const WhoPlays& who) {
    if (!who.userId.empty()) useIndex();
    if (who.hasPlayers() != IsSchoolOrFamilyAccount()) SetUseMultiuser(who.hasPlayers());
    multiUser().play(who);
    lpdata.isSchoolAccount = who.isSchool;
    lpdata.isFamilyAccount = who.isFamily;
    lpdata.isRemoteStudent = who.isRemoteStudent;
    lpdata.isLockedStudent = who.isLockedStudent && !who.playerId.empty();  // it ends with its student
    lpdata.isGuest = who.isGuest && who.playerId.empty();
    lpdata.isPlayerAssumed = who.isAssumed && !who.playerId.empty();
    SaveLPData();
}

// Paths

std::string DeviceAccounts::CurrentLocalUserFilePath() const {
    const std::string path = multiUser().CurrentLocalUserFilePath();
    return path.empty() ? oldLocalUserSavePath : path;
}

std::string DeviceAccounts::CurrentLocalUserPlayerGroupsFilePath() const {
    const std::string path = multiUser().CurrentLocalUserPlayerGroupsFilePath();
    return path.empty() ? oldLocalPlayerSavePath : path;
}

std::string DeviceAccounts::fileOf(const RecordId& id) const {
    if (id == RecordId()) return oldLocalUserSavePath;
    const LocalUserFileData* user = _localDeviceData.localDeviceFileData.userFiles.get(id.userId);
    if (!user) return {};
    if (id.isMain()) return LocalDeviceFileData::LocalUserFilePath(user->localUserNr);
    const LocalPlayerFileData* player = user->playerFiles.get(id.playerId);
    return player ? LocalDeviceFileData::LocalUserPlayerFilePath(user->localUserNr, player->localPlayerNr)
                  : "";
}

// Save times

std::optional<DeviceAccounts::SaveTimes> DeviceAccounts::TryGetCurrentPlayerSaveTime() const {
    if (!IsCurrentPlayerId(lpdata.playerId)) return std::nullopt;
    return SaveTimes{lpdata.localSaveTime, lpdata.remoteSaveTime};
}

void DeviceAccounts::UpdateCurrentPlayerSaveTime(Date local, Date remote, bool ignoreNull,
                                                 bool onlyIfNotSet) {
    auto updateOne = [&](Date& known, const Date& time) {
        const bool stays = (onlyIfNotSet && known) || (ignoreNull && !time);
        if (!stays) known = time;
        return !stays;
    };
    auto update = [&](const char* name, Date& knownLocal, Date& knownRemote) {
        const bool isLocalNew = updateOne(knownLocal, local), isRemoteNew = updateOne(knownRemote, remote);
        if (!isLocalNew && !isRemoteNew) return false;
        logInfo("UM.{0} - IN (local: {1}, remote: {2}", name, local, remote);
        logInfo("UM.{0} - OUT(local: {1}, remote: {2}", name, knownLocal, knownRemote);
        return true;
    };
    if (update("UpdateCurrentPlayerSaveTime", lpdata.localSaveTime, lpdata.remoteSaveTime)) SaveLPData();
    auto* player = _localDeviceData.localDeviceFileData.TryFindCurrentLocalPlayerFileData();
    if (player &&
        update("UpdateLocalDeviceCurrentPlayerSaveTime", player->lastSaved, player->lastRemoteSaved))
        SaveLocalDeviceFileData();
}

void DeviceAccounts::NoteSaveTimes(const RecordId& id, Date local, Date remote) {
    LocalUserFileData* user = _localDeviceData.localDeviceFileData.userFiles.get(id.userId);
    LocalPlayerFileData* player = user ? user->playerFiles.get(id.playerId) : nullptr;
    if (!player || (player->lastSaved == local && player->lastRemoteSaved == remote)) return;
    player->lastSaved = local;
    player->lastRemoteSaved = remote;
    SaveLocalDeviceFileData();
}

bool DeviceAccounts::isSent(const std::string& playerId) const {
    const auto* user = _localDeviceData.localDeviceFileData.TryFindCurrentLocalUserFileData();
    const LocalPlayerFileData* player = user ? user->playerFiles.get(playerId) : nullptr;
    return !player || player->lastSaved == player->lastRemoteSaved;
}

void DeviceAccounts::ForgetRemoteSaveTimes() {
    LocalUserFileData* user = _localDeviceData.localDeviceFileData.TryFindCurrentLocalUserFileData();
    if (!user) return;
    for (auto& [playerId, player] : user->playerFiles) player.lastRemoteSaved.reset();
    lpdata.remoteSaveTime.reset();
    SaveLPData();
    SaveLocalDeviceFileData();
}

}  // namespace Kelvaro
