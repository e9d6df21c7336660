// How `UserManagerScript` gets its records into their files.

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logInfo;

// Change, then save

void UserManagerScript::SaveUserData(const UserChange& changes, const Keys&, bool refresh) {
    if (changes) changes(_udata);
    saveUser(refresh, SaveCallOrigin::UserData);
}

// This and the next two differ just in the origin, which `savePlayer` writes to the log; the
// change and the file are handled alike.
void UserManagerScript::SavePlayerData(const PlayerChange& changes, const Keys&, bool refresh) {
    changePlayer(changes, refresh, SaveCallOrigin::PlayerData);
}

void UserManagerScript::SavePlayerProgress(const PlayerChange& changes, const Keys&, bool refresh) {
    changePlayer(changes, refresh, SaveCallOrigin::PlayerProgress);
}

void UserManagerScript::SaveCharactersCustomization(const PlayerChange& changes, const Keys&, bool refresh) {
    changePlayer(changes, refresh, SaveCallOrigin::CharactersCustomization);
}

void UserManagerScript::changePlayer(const PlayerChange& changes, bool refresh, SaveCallOrigin origin) {
    if (changes) changes(pdata());
    savePlayer(refresh, origin);
}

void UserManagerScript::SaveMuteBackgroundSound(bool isMuted) {
    SavePlayerData([=](PData& player) { player.SetMuteBackgroundSound(isMuted); }, {"muteBackgroundSound"},
                   false);
}

void UserManagerScript::SaveAllData(bool refresh) {
    saveUser(refresh, SaveCallOrigin::AllData);
    // A current player has a record and a file apart from the user's and needs a save of their
    // own. Without one, `saveUser` has covered `_pdata` already. The refresh is asked for once, by
    // the user's save.
    if (HasCurrentPlayerId()) savePlayer(false, SaveCallOrigin::AllData);
}

// The saves

void UserManagerScript::saveUser(bool refresh, SaveCallOrigin origin) {
    logInfo("UM.saveUser: {0}", origin);
    if (refresh) RefreshUser();
    scheduleWrite(isUserWriteDue_);
    logInfo("UM.saveUser: {0} - Done", origin);
}

void UserManagerScript::savePlayer(bool refresh, SaveCallOrigin origin) {
    logInfo("UM.savePlayer: {0}", origin);
    if (refresh) later(&UserManagerScript::call_refreshUserProgress);
    // Without a current player the main record is in use, and that is written along with the
    // user's data, hence the user's flag.
    scheduleWrite(HasCurrentPlayerId() ? isPlayerWriteDue_ : isUserWriteDue_);
    logInfo("UM.savePlayer: {0} - Done", origin);
}

void UserManagerScript::scheduleWrite(bool& isDue) {
    // `userHome_` gets its file in `old_createNewUserOrUseLocal`. Until then there is nowhere to
    // write, and empty records could replace stored ones, so the request is dropped.
    if (userHome_.file.empty())
        engine::logWarning("UM.save - nothing is written before the records are loaded");
    else if (!std::exchange(isDue, true))
        later(&UserManagerScript::writeWhatIsDue);
}

// Clearing the flags first lets a save asked for meanwhile queue its own step. `changeCurrent` and
// `resetUserProfile` call this directly, and a step left in the queue then finds nothing due.
void UserManagerScript::writeWhatIsDue() {
    if (std::exchange(isUserWriteDue_, false)) saveUserOld_Internal();
    if (std::exchange(isPlayerWriteDue_, false)) savePlayerOldPlayer_Internal();
}

void UserManagerScript::saveUserOld_Internal() {
    const engine::DateTime saveTime = engine::Time::date;
    logInfo("UM.saveUserOld_Internal - saveTime: {0}", saveTime);
    // One reading of the clock serves both halves, so their times can't differ within the file.
    _udata.lastSaveTime = _pdata.lastSaveTime = saveTime;
    // The path is the one noted when the records were loaded, not what the index names now, so the
    // records return to their own file.
    engine::saves().save(userHome_.file, ConvertToOldPlayerData(_udata, _pdata));
}

void UserManagerScript::savePlayerOldPlayer_Internal() {
    const engine::DateTime saveTime = engine::Time::date;
    logInfo("UM.savePlayerOldPlayer_Internal - saveTime: {0}", saveTime);
    _cpdata.lastSaveTime = saveTime;
    if (playerHome_.file.empty())
        engine::logError("UM.savePlayerOldPlayer_Internal - the index gives this player no file");
    else
        engine::saves().save(playerHome_.file, ConvertToOldPlayerData(_udata, _cpdata));
    // A local save says nothing about the cloud: the empty remote time is ignored and the known
    // one stays. The local time replaces the earlier one, since `onlyIfNotSet` is off.
    UpdateCurrentPlayerSaveTime(saveTime, std::nullopt, /*ignoreNull=*/true, /*onlyIfNotSet=*/false);
}

bool UserManagerScript::verifySavedProgress() const {
    const PData& player = pdata();
    logInfo("UM.verifySavedProgress -  lastSaveTime: {0} vs remoteSaveTime: {1}", player.lastSaveTime,
            player.lastRemoteSaveTime);
    // The flag is picked by the same rule as in `savePlayer`. A change waiting to be written makes
    // the answer false even if both times are equal.
    const bool isWriteDue = HasCurrentPlayerId() ? isPlayerWriteDue_ : isUserWriteDue_;
    return !isWriteDue && player.lastSaveTime == player.lastRemoteSaveTime;
}

}  // namespace Kelvaro
