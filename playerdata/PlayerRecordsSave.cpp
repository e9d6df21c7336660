// How the records get into their files.

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "engine/tasks/Tasks.h"
#include "playerdata/PlayerRecords.h"
#include "playerdata/records/RecordMerge.h"

namespace Kelvaro {

using engine::logInfo;

namespace {

/// No two saves have the same time: by it the device knows whether the cloud has the last one.
void stamp(PData& player) {
    player.lastSaveTime = RecordMerge::after(player.lastSaveTime, engine::Time::date);
    RecordMerge::bookTokens(player);
}

}  // namespace

// Change, then save

void PlayerRecords::SaveUserData(const UserChange& changes, const Keys&, bool refresh) {
    // An empty `changes` saves the record as it stands. The keys aren't looked at: whatever they
    // name, the whole record is written.
    if (changes) changes(_udata);
    saveUser(refresh, SaveCallOrigin::UserData);
}

void PlayerRecords::SavePlayerData(const PlayerChange& changes, const Keys&, bool refresh) {
    changePlayer(changes, refresh, SaveCallOrigin::PlayerData);
}

void PlayerRecords::SavePlayerProgress(const PlayerChange& changes, const Keys&, bool refresh) {
    changePlayer(changes, refresh, SaveCallOrigin::PlayerProgress);
}

void PlayerRecords::SaveCharactersCustomization(const PlayerChange& changes, const Keys&, bool refresh) {
    changePlayer(changes, refresh, SaveCallOrigin::CharactersCustomization);
}

void PlayerRecords::changePlayer(const PlayerChange& changes, bool refresh, SaveCallOrigin origin) {
    // The change is made in memory at once, while the file follows in a later step, so further
    // changes made before that step share its write.
    if (changes) changes(pdata());
    savePlayer(refresh, origin);
}

void PlayerRecords::SaveMuteBackgroundSound(bool isMuted) {
    SavePlayerData([=](PData& player) { player.SetMuteBackgroundSound(isMuted); }, {"muteBackgroundSound"},
                   false);
}

void PlayerRecords::SaveAllData(bool refresh) {
    saveUser(refresh, SaveCallOrigin::AllData);
    if (HasCurrentPlayerId()) savePlayer(false, SaveCallOrigin::AllData);
}

// The saves

void PlayerRecords::saveUser(bool refresh, SaveCallOrigin origin) {
    logInfo("UM.saveUser: {0}", origin);
    if (refresh) RefreshUser();
    // The account's data has no file of its own: `saveUserOld_Internal` writes `_udata` together
    // with `_pdata`, so `_pdata` is what gets marked.
    scheduleWrite(_pdata);
    logInfo("UM.saveUser: {0} - Done", origin);
}

void PlayerRecords::savePlayer(bool refresh, SaveCallOrigin origin) {
    logInfo("UM.savePlayer: {0}", origin);
    if (refresh) later([this] { onProgressChanged(); });
    scheduleWrite(inUse());
    logInfo("UM.savePlayer: {0} - Done", origin);
}

// The flag keeps a burst of saves down to one write: of three calls in a row the first finds
// false, sets it and queues the step, and the other two find true and queue nothing. A save asked
// for before loading is dropped and leaves no mark, so loading doesn't make up for it.
void PlayerRecords::scheduleWrite(Held& record) {
    if (!areLoaded())
        engine::logWarning("UM.save - nothing is written before the records are loaded");
    else if (!std::exchange(record.isWriteDue, true))
        later([this] { writeWhatIsDue(); });
}

// A flag is cleared before its write, so a save asked for during the write queues a new one.
// `stored` calls this directly; the step still in the queue then finds both flags false and does
// nothing.
void PlayerRecords::writeWhatIsDue() {
    if (std::exchange(_pdata.isWriteDue, false)) saveUserOld_Internal();
    if (std::exchange(_cpdata.isWriteDue, false)) savePlayerOldPlayer_Internal();
}

void PlayerRecords::saveUserOld_Internal() {
    stamp(_pdata);
    _udata.lastSaveTime = _pdata.lastSaveTime;
    logInfo("UM.saveUserOld_Internal - saveTime: {0}", _pdata.lastSaveTime);
    write(_pdata.file, ConvertToOldPlayerData(_udata, _pdata));
    onSaved(_pdata.id);
}

void PlayerRecords::savePlayerOldPlayer_Internal() {
    stamp(_cpdata);
    logInfo("UM.savePlayerOldPlayer_Internal - saveTime: {0}", _cpdata.lastSaveTime);
    if (_cpdata.file.empty())
        engine::logError("UM.savePlayerOldPlayer_Internal - the index gives this player no file");
    else
        write(_cpdata.file, ConvertToOldPlayerData(_udata, _cpdata));
    UpdateCurrentPlayerSaveTime(_cpdata.lastSaveTime, std::nullopt, /*ignoreNull=*/true,
                                /*onlyIfNotSet=*/false);
    onSaved(_cpdata.id);
}

bool PlayerRecords::verifySavedProgress() const {
    const Held& player = inUse();
    logInfo("UM.verifySavedProgress -  lastSaveTime: {0} vs remoteSaveTime: {1}", player.lastSaveTime,
            player.lastRemoteSaveTime);
    // While a write is due, memory may be ahead of `lastSaveTime`, so equal times prove nothing
    // yet. Saved at 10:05 with a remote time of 10:00, or with no remote time, the answer is
    // false.
    return !player.isWriteDue && player.lastSaveTime == player.lastRemoteSaveTime;
}

void PlayerRecords::RefreshUser() {
    later([this] {
        logInfo("UM.refresh_UserInternal");
        onUserRefreshed();
    });
}

// Steps capture `this`, so the owner is asked again when the step's turn comes; if it has gone by
// then, the step is dropped.
void PlayerRecords::later(std::function<void()> step) const {
    engine::tasks().onMainThread([owner = owner_, step = std::move(step)] {
        if (owner.isAlive()) step();
    });
}

std::optional<PlayerData> PlayerRecords::load(const std::string& file) const {
    auto record = engine::saves().load<PlayerData>(file);
    // A copy counts as doubtful until `write` has noted its path in `filesWritten_`.
    if (record && !filesWritten_.contains(file)) RecordMerge::doubtCopy(*record);
    return record;
}

void PlayerRecords::write(const std::string& file, const PlayerData& record) {
    filesWritten_.insert(file);
    engine::saves().save(file, record);
}

// Any record, held or not

std::optional<PlayerData> PlayerRecords::stored(const RecordId& id) {
    writeWhatIsDue();
    if (PData* held = heldRecord(id)) {
        RecordMerge::bookTokens(*held);
        return ConvertToOldPlayerData(_udata, *held);
    }
    const std::string file = fileOf(id);
    // No file means that there is no such record, and gives nothing; a known file that can't be
    // loaded gives an empty record instead, which `changeStored` can fill and write.
    if (file.empty()) return std::nullopt;
    return load(file).value_or(PlayerData());
}

void PlayerRecords::changeStored(const RecordId& id, const std::function<void(PlayerData&)>& change) {
    auto record = stored(id);
    const std::string file = fileOf(id);
    if (!record || file.empty()) return;
    change(*record);
    write(file, *record);
    // A held record must take over the changed copy, or its next save would write the old values
    // back over the file. The save times are read before the copy is moved away.
    if (id == _pdata.id) {
        loadValuesForOldUser(std::move(*record));
    } else if (id == _cpdata.id) {
        UpdateCurrentPlayerSaveTime(record->lastSaveTime, record->lastRemoteSaveTime, /*ignoreNull=*/true,
                                    /*onlyIfNotSet=*/false);
        loadValuesForOldPlayer(std::move(*record));
    } else {
        NoteSaveTimes(id, record->lastSaveTime, record->lastRemoteSaveTime);
    }
}

// With the remote times gone from the index and the records, `verifySavedProgress` can't take an
// earlier upload as proof. Players without a file are passed over by `changeStored`.
void PlayerRecords::doubtCloud() {
    ForgetRemoteSaveTimes();
    std::vector<std::string> playerIds = RecentPlayerIds();
    playerIds.emplace_back();  // the main player
    for (const std::string& playerId : playerIds)
        changeStored({GetCurrentUserId(), playerId},
                     [](PlayerData& record) { record.lastRemoteSaveTime.reset(); });
}

}  // namespace Kelvaro
