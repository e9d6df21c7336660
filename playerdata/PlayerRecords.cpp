// How the records are filled: from the device's files, or anew.

#include "playerdata/PlayerRecords.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "playerdata/records/RecordMerge.h"
#include "shared/Belongings.h"

namespace Kelvaro {

using engine::logInfo;
using engine::saves;

void PlayerRecords::old_loadUser() {
    logInfo("UM.old_loadUser called");
    old_createNewUserOrUseLocal();
    createNewPlayerOrUseLocal();
    logInfo("UM.old_loadUser - Done");
    onRecordsExchanged();
}

bool PlayerRecords::old_createNewUserOrUseLocal() {
    const Home home{{GetCurrentUserId()}, CurrentLocalUserFilePath()};
    if (std::exchange(userHome_, home) == home) return false;
    logInfo("UM.CurrentLocalUserFilePath: path = {0}", home.file);
    auto stored = saves().load<PlayerData>(home.file);
    logInfo("UM.old_loadLocalUser - TryGetLocalOldPlayerData - Success: {0}", stored.has_value());
    if (stored) {
        _udata = {};
        _pdata = {};
        RecordMerge::doubtCopy(*stored);
        loadValuesForOldUser(std::move(*stored));
    } else {
        old_createNewUser();
    }
    return true;
}

bool PlayerRecords::createNewPlayerOrUseLocal() {
    const std::string playerId = GetCurrentPlayerId();
    // An index may name a current player whom it doesn't list.
    const bool isUnlisted = !playerId.empty() && CurrentLocalUserPlayerFilePath().empty();
    if (isUnlisted) multiUserToChange().SetCurrentPlayerId(playerId);
    const Home home{{GetCurrentUserId(), playerId}, CurrentLocalUserPlayerFilePath()};
    if (home == playerHome_ && !isUnlisted) return false;
    playerHome_ = home;
    _cpdata = {};
    _cpdata.localPlayerId = playerId;
    if (home.file.empty()) return true;
    if (auto stored = saves().load<PlayerData>(home.file)) {
        RecordMerge::doubtCopy(*stored);
        loadValuesForOldPlayer(std::move(*stored));
    } else if (auto elsewhere = storedElsewhere(playerId)) {
        PlayerData own;
        RecordMerge::takeAlong(own, std::move(*elsewhere));
        own.lastSaveTime = engine::Time::date;  // the cloud may not have it
        loadValuesForOldPlayer(std::move(own));
    } else {
        logInfo("UM.createNewPlayer");
    }
    return true;
}

/// A child is the same one for every account, such as the school's, their own login and the one after that.
std::optional<PlayerData> PlayerRecords::storedElsewhere(const std::string& playerId) const {
    const LocalDeviceFileData* index = TryGetLocalDeviceFileData();
    if (!index) return std::nullopt;
    for (auto& [userId, user] : index->userFiles)
        if (userId != GetCurrentUserId() && user.playerFiles.get(playerId))
            if (auto record = saves().load<PlayerData>(fileOf({userId, playerId}))) return record;
    return std::nullopt;
}

void PlayerRecords::old_createNewUser() {
    logInfo("UM.old_createNewUser");
    _udata = {};
    _pdata = PData::createNewPlayer();
    onUserCreated();
}

void PlayerRecords::loadValuesForOldUser(PlayerData data) {
    auto [user, player] = ConvertFromOldPlayerData(std::move(data));
    _udata.loadValuesForUser(user);
    _udata.SetLastSaveTime(user.lastSaveTime);
    _udata.SetLastRemoteSaveTime(user.lastRemoteSaveTime);
    _pdata.loadValuesForPlayer_Internal(std::move(player));
}

void PlayerRecords::loadValuesForOldPlayer(PlayerData data) {
    _cpdata.loadValuesForPlayer_Internal(ConvertFromOldPlayerData(std::move(data)).second);
}

// Starting anew, and going on

void PlayerRecords::resetUserProfile() {
    logInfo("UM.resetUserProfile");
    writeWhatIsDue();
    const bool hasAllowedEmails = _udata.sendKelvaroEmailAllowed,
               hasAllowedNews = _udata.sendKelvaroNewsAllowed;
    old_createNewUser();
    _udata.SetKelvaroNotificationAllow(hasAllowedEmails, hasAllowedNews);
}

void PlayerRecords::resetPlayerInUse() {
    PlayerFields anew = pdata();
    RecordMerge::startAnew(anew);
    if (!HasCurrentPlayerId()) resetUserProfile();
    pdata().loadValuesForPlayer_Internal({std::move(anew)});
    Belongings::remove(GetCurrentPlayerId());
    SaveAllData(/*refresh=*/true);
}

void PlayerRecords::takeAlongPlayWithoutAccount() {
    const std::string userId = GetCurrentUserId();
    const bool isFree = lpdata.playTakenTo.empty() || lpdata.playTakenTo == userId;
    if (auto played = isFree ? saves().load<PlayerData>(oldLocalUserSavePath) : std::nullopt) {
        // Mails are allowed by whoever makes an account.
        played->sendKelvaroEmailAllowed = played->sendKelvaroNewsAllowed = false;
        changeStored(userHome_.id, [&](PlayerData& own) { RecordMerge::takeAlong(own, *played); });
        lpdata.playTakenTo = userId;
        SaveLPData();
    }
    SaveUserData(/*refresh=*/true);
}

bool PlayerRecords::hasPlayWithoutAccount() const {
    if (!GetCurrentUserId().empty()) return false;
    const auto hasStars = [](const auto& course) { return engine::contains(course.second, true); };
    return _pdata.CalculateTotalStars() > 0 || _pdata.kelvaroTokens + _pdata.kelvaroTokensSpent > 0 ||
           std::any_of(_pdata.savedStars.begin(), _pdata.savedStars.end(), hasStars);
}

void PlayerRecords::copyMainPlayerToCurrent() {
    const PlayerData main = *stored(userHome_.id);
    changeStored(playerHome_.id, [&](PlayerData& own) { RecordMerge::takeAlong(own, main); });
    SaveAllPlayerData(/*refresh=*/true);
}

void PlayerRecords::goOnAs(const std::string& playerId) {
    if (!IsCurrentPlayerId(playerId)) return;
    copyMainPlayerToCurrent();
    _pdata.loadValuesForPlayer_Internal({});
    if (lpdata.playTakenTo == GetCurrentUserId()) {
        Belongings::copy({}, playerId);
        lpdata.playTakenTo = playerId;
        SaveLPData();
    }
    SaveAllData(/*refresh=*/true);
}

// Deleting

void PlayerRecords::forgetPlayer(const std::string& playerId) {
    if (IsCurrentPlayerId(playerId)) ResetCurrentPlayerId();
    RemovePlayerId(playerId);
    forgetThingsOf(playerId);
}

void PlayerRecords::forgetAllPlayers() {
    for (const std::string& playerId : RecentPlayerIds()) forgetThingsOf(playerId);
    forgetThingsOf(GetCurrentUserId());
}

/// With what they had played here before there was an account.
void PlayerRecords::forgetThingsOf(const std::string& playerId) {
    Belongings::remove(playerId);
    if (playerId.empty() || lpdata.playTakenTo != playerId) return;
    lpdata.playTakenTo.clear();
    SaveLPData();
    saves().remove(oldLocalUserSavePath);
    Belongings::remove({});
}

// The current ones

void PlayerRecords::changeCurrent(const std::function<void(IMultiUserData&)>& change) {
    writeWhatIsDue();
    change(multiUserToChange());
    if (!areLoaded()) return;
    const bool isAnotherUser = old_createNewUserOrUseLocal();
    const bool isAnotherPlayer = createNewPlayerOrUseLocal();
    if (isAnotherUser || isAnotherPlayer) onRecordsExchanged();
}

void PlayerRecords::SetCurrentRemoteUserId(const std::string& remoteUserId) {
    if (!remoteUserId.empty()) useIndex();
    changeCurrent([&](IMultiUserData& current) { current.SetCurrentRemoteUserId(remoteUserId); });
}

void PlayerRecords::SetCurrentPlayerId(const std::string& playerId) {
    changeCurrent([&](IMultiUserData& current) { current.SetCurrentPlayerId(playerId); });
}

void PlayerRecords::UnloadUserPlayerFiles() { changeCurrent(&IMultiUserData::UnloadUserPlayerFiles); }

}  // namespace Kelvaro
