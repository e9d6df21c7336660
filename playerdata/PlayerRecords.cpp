// How the records are filled: from the device's files, or anew.

#include "playerdata/PlayerRecords.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "playerdata/records/RecordMerge.h"

namespace Kelvaro {

using engine::logInfo;
using engine::saves;

// Fires `onRecordsExchanged` even if both records were held already, unlike `changeCurrent`.
void PlayerRecords::old_loadUser() {
    logInfo("UM.old_loadUser called");
    loadTakenPlay();
    old_createNewUserOrUseLocal();
    createNewPlayerOrUseLocal();
    logInfo("UM.old_loadUser - Done");
    onRecordsExchanged();
}

// Compares the file as well, so the same player with a new path counts as another one. After true
// the caller has to fill the record: only its id and file have been switched, and the fields are
// still the former ones.
bool PlayerRecords::Held::becomes(const RecordId& other, const std::string& itsFile) {
    if (id == other && file == itsFile) return false;
    id = other;
    file = itsFile;
    return true;
}

bool PlayerRecords::old_createNewUserOrUseLocal() {
    if (!_pdata.becomes({GetCurrentUserId()}, CurrentLocalUserFilePath())) return false;
    logInfo("UM.CurrentLocalUserFilePath: path = {0}", _pdata.file);
    auto stored = load(_pdata.file);
    logInfo("UM.old_loadLocalUser - TryGetLocalOldPlayerData - Success: {0}", stored.has_value());
    if (stored) {
        _udata = {};
        // Replaces the `PData` part alone; the id and file that `becomes` has just set stay.
        _pdata = PData();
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
    // Has to come before `becomes`, which gets the file path anew; until now that path was empty.
    if (isUnlisted) keepWhoPlays(whoPlays());
    const bool isAnother = _cpdata.becomes({GetCurrentUserId(), playerId}, CurrentLocalUserPlayerFilePath());
    if (!isAnother && !isUnlisted) return false;
    _cpdata = PData();
    _cpdata.localPlayerId = playerId;
    // Still true, since the former player's values have been replaced by an empty record.
    if (_cpdata.file.empty()) return true;
    if (auto stored = load(_cpdata.file)) {
        loadValuesForOldPlayer(std::move(*stored));
    } else if (auto elsewhere = storedElsewhere(playerId)) {
        // Only where the player's own file yields nothing. What another account has of them is
        // merged into a fresh record instead of being used as it is.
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
    // The first record that loads wins; a listed player whose file yields none is passed over.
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

// One file holds the account and its main player, so the record is split and each half goes to its
// own holder.
void PlayerRecords::loadValuesForOldUser(PlayerData data) {
    auto [user, player] = ConvertFromOldPlayerData(std::move(data));
    _udata.loadValuesForUser(user);
    _udata.SetLastSaveTime(user.lastSaveTime);
    _udata.SetLastRemoteSaveTime(user.lastRemoteSaveTime);
    _pdata.loadValuesForPlayer_Internal(std::move(player));
}

// Uses the player half only; the account half is dropped and `_udata` stays as it is.
void PlayerRecords::loadValuesForOldPlayer(PlayerData data) {
    _cpdata.loadValuesForPlayer_Internal(ConvertFromOldPlayerData(std::move(data)).second);
}

// Starting anew, and going on

void PlayerRecords::resetUserProfile() {
    logInfo("UM.resetUserProfile");
    writeWhatIsDue();
    // Read before `old_createNewUser` empties `_udata`, so that both permissions can be put back
    // afterwards.
    const bool hasAllowedEmails = _udata.sendKelvaroEmailAllowed,
               hasAllowedNews = _udata.sendKelvaroNewsAllowed;
    old_createNewUser();
    _udata.SetKelvaroNotificationAllow(hasAllowedEmails, hasAllowedNews);
}

/// The account's own settings stay.
void PlayerRecords::resetPlayerInUse() {
    PlayerFields anew = pdata();
    RecordMerge::startAnew(anew);
    pdata().loadValuesForPlayer_Internal({std::move(anew)});
    const std::string maker = whoPlays().maker();
    // Without an account the maker is empty, and `forgetThingsOf` returns at once for an empty id,
    // so that case is cleared here.
    if (maker.empty()) {
        Belongings::remove(maker);
        taken_ = {};  // nothing of it is left here
        saveTakenPlay();
    } else {
        forgetThingsOf(maker);
    }
    SaveAllData(/*refresh=*/true);
    saves().forgetEarlier();
}

// Only adds to the current player. `goOnAs` and `goOnAsNext` clear the main player afterwards, so
// they depend on this having run first.
void PlayerRecords::copyMainPlayerToCurrent() {
    const PlayerData main = *stored(_pdata.id);
    changeStored(_cpdata.id, [&](PlayerData& own) { RecordMerge::takeAlong(own, main); });
    SaveAllPlayerData(/*refresh=*/true);
}

// The current ones

void PlayerRecords::changeCurrent(const std::function<void()>& change) {
    writeWhatIsDue();
    change();
    // Before the first `old_loadUser` no file is set. Then the change alone is made, and that call
    // loads the records later.
    if (!areLoaded()) return;
    // Both calls are made before their results are combined: inside the `||`, a new user would
    // keep the second from running, and the former account's player would stay in `_cpdata`.
    const bool isAnotherUser = old_createNewUserOrUseLocal();
    const bool isAnotherPlayer = createNewPlayerOrUseLocal();
    if (isAnotherUser || isAnotherPlayer) onRecordsExchanged();
}

void PlayerRecords::play(const WhoPlays& who) {
    changeCurrent([&] { keepWhoPlays(who); });
}

void PlayerRecords::SetCurrentRemoteUserId(const std::string& remoteUserId) {
    const WhoPlays who = whoPlays();
    const LocalDeviceFileData* index = TryGetLocalDeviceFileData();
    // The same account keeps its present player, group and lock. For another one they come from
    // the index, or without an index only the id is set.
    if (who.userId == remoteUserId)
        play(who);
    else
        play(index ? index->lastPlaying(remoteUserId) : WhoPlays{.userId = remoteUserId});
}

void PlayerRecords::SetCurrentPlayerGroupId(const std::string& groupId) {
    WhoPlays who = whoPlays();
    who.groupId = groupId;
    play(who);
}

void PlayerRecords::SetLockedPlayer(bool isLocked) {
    WhoPlays who = whoPlays();
    who.isLockedStudent = isLocked;
    play(who);
}

void PlayerRecords::SetCurrentPlayerId(const std::string& playerId) {
    WhoPlays who = whoPlays();
    who.playerId = playerId;
    // A player set by id no longer counts as assumed, also when `ResetCurrentPlayerId` passes an
    // empty one. The setters for group and lock leave this flag alone.
    who.isAssumed = false;
    play(who);
}

void PlayerRecords::UnloadUserPlayerFiles() {
    // Deleting within `changeCurrent` puts due writes before it, so none of them comes later and
    // brings a deleted file back.
    changeCurrent([&] { multiUser().UnloadUserPlayerFiles(); });
}

}  // namespace Kelvaro
