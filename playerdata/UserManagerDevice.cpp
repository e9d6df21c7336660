// What `UserManagerScript` knows of this device: its index, who is the current one, and their files.

#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logInfo;

// The index

void UserManagerScript::loadDeviceData() {
    logInfo("UM.loadDeviceData");
    // The loading happens inside this log call's argument: take the line out and the index is
    // neither read nor created.
    logInfo("UM.loadDeviceData - createNewDeviceDataOrUseLocal: {0}", createNewDeviceDataOrUseLocal());
}

UserManagerScript::LoadDeviceDataResult UserManagerScript::createNewDeviceDataOrUseLocal() {
    if (!_useLocalDeviceFileData) {
        logInfo("UM.createNewDeviceDataOrUseLocal - Local Device FileData disabled");
        return LoadDeviceDataResult::DISABLED;
    }
    if (_localDeviceData.LoadLocalDeviceDataJson()) {
        logInfo("UM.createNewDeviceDataOrUseLocal - Exists");
        return LoadDeviceDataResult::LOADED;
    }
    logInfo("UM.createNewDeviceDataOrUseLocal - Does not Exists");
    logInfo("UM.createNewDeviceData");
    // The whole index is replaced, so nothing of a failed load stays behind, and fields other than
    // the id get their defaults. It is saved at once so that the next start finds the same id.
    _localDeviceData.localDeviceFileData = {.localDeviceId = engine::createUuid()};
    SaveLocalDeviceFileData();
    return LoadDeviceDataResult::CREATED;
}

const LocalDeviceFileData* UserManagerScript::TryGetLocalDeviceFileData() const {
    // Null stands for an index that is switched off, so callers must test the pointer.
    return _useLocalDeviceFileData ? &_localDeviceData.localDeviceFileData : nullptr;
}

void UserManagerScript::SaveLocalDeviceFileData() {
    if (_useLocalDeviceFileData) _localDeviceData.SaveLocalDeviceFileDataJson();
}

int UserManagerScript::CurrentUserRecentPlayerFilesCount() const {
    const auto* user = _localDeviceData.localDeviceFileData.TryFindCurrentLocalUserFileData();
    // A device without a listed current user has no recent files, which gives 0.
    return user ? user->PlayerFilesCount() : 0;
}

// The current ones

const IMultiUserData& UserManagerScript::multiUser() const {
    if (_useLocalDeviceFileData) return _localDeviceData;
    return _multiUser;
}

// `multiUser` returns one of this object's own members; the cast takes back the const that the
// const method put on it, so both methods pick the store by one rule.
IMultiUserData& UserManagerScript::multiUserToChange() { return const_cast<IMultiUserData&>(multiUser()); }

// Switches the current user or player and brings the records in line. The order matters: due saves
// are written while the index still names their owner, since saving a player also notes the time
// with the index's current player. Before initialization only the index changes, and
// `old_loadUser` fills the records.
void UserManagerScript::changeCurrent(const std::function<void(IMultiUserData&)>& change) {
    writeWhatIsDue();
    change(multiUserToChange());
    if (!_isInitialized) return;
    // Two variables rather than one `||` of the calls: that would skip the player's check whenever
    // the user had changed.
    const bool isAnotherUser = old_createNewUserOrUseLocal();
    const bool isAnotherPlayer = createNewPlayerOrUseLocal();
    if (isAnotherUser || isAnotherPlayer) RefreshUser();
}

void UserManagerScript::SetCurrentUserId(const std::string& userId) {
    changeCurrent([&](IMultiUserData& current) { current.SetCurrentUserId(userId); });
}

void UserManagerScript::SetCurrentRemoteUserId(const std::string& remoteUserId) {
    changeCurrent([&](IMultiUserData& current) { current.SetCurrentRemoteUserId(remoteUserId); });
}

void UserManagerScript::SetCurrentPlayerId(const std::string& playerId) {
    changeCurrent([&](IMultiUserData& current) { current.SetCurrentPlayerId(playerId); });
}

void UserManagerScript::UnloadUserPlayerFiles() { changeCurrent(&IMultiUserData::UnloadUserPlayerFiles); }

// Unlike the setters above, this one and the next two change the index directly, without writing
// due saves or loading records.
void UserManagerScript::SetCurrentRemoteOwnerId(const std::string& remoteOwnerId) {
    multiUserToChange().SetCurrentRemoteOwnerId(remoteOwnerId);
}

void UserManagerScript::SetCurrentAccountType(const std::string& accountType) {
    multiUserToChange().SetCurrentAccountType(accountType);
}

void UserManagerScript::SetCurrentPlayerGroupId(const std::string& groupId) {
    multiUserToChange().SetCurrentPlayerGroupId(groupId);
}

// Paths

std::string UserManagerScript::CurrentLocalUserFilePath() const {
    const std::string path = multiUser().CurrentLocalUserFilePath();
    // An index without a path means playing without an account. `old_createNewUserOrUseLocal`
    // recognises that state by this very path.
    return path.empty() ? oldLocalUserSavePath : path;
}

std::string UserManagerScript::CurrentLocalUserPlayerGroupsFilePath() const {
    const std::string path = multiUser().CurrentLocalUserPlayerGroupsFilePath();
    return path.empty() ? oldLocalPlayerSavePath : path;
}

// Save times

std::optional<UserManagerScript::SaveTimes> UserManagerScript::TryGetCurrentPlayerSaveTime() const {
    // `lpdata` keeps the times of one player, so they are of use only while that player is the
    // current one.
    if (!IsCurrentPlayerId(lpdata.playerId)) return std::nullopt;
    return SaveTimes{lpdata.localSaveTime, lpdata.remoteSaveTime};
}

// Keeps two copies of the times in step, one in `lpdata` and one in the index's entry for the
// current player, and saves a copy only if it took something over. With 9:00 known, a local time
// of 9:30, no remote time and `ignoreNull` set, the local time becomes 9:30 and the remote one
// stays; without `ignoreNull` the remote one would be cleared.
void UserManagerScript::UpdateCurrentPlayerSaveTime(Date local, Date remote, bool ignoreNull,
                                                    bool onlyIfNotSet) {
    auto updateOne = [&](Date& known, const Date& time) {
        const bool stays = (onlyIfNotSet && known) || (ignoreNull && !time);
        if (!stays) known = time;
        return !stays;
    };
    auto update = [&](const char* name, Date& knownLocal, Date& knownRemote) {
        // Both updates run before the test, so a new local time doesn't keep the remote one from
        // being looked at.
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

}  // namespace Kelvaro
