// How `UserManagerScript` fills its records: from the device's files, anew, or from the cloud.

#include "app/outside/KelvaroAnalytics.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logInfo;
using engine::saves;

void UserManagerScript::old_loadUser() {
    logInfo("UM.old_loadUser called");
    // The user comes first: the player's home is made up of the current user's id as well, and the
    // refresh waits until both records are filled.
    old_createNewUserOrUseLocal();
    createNewPlayerOrUseLocal();
    logInfo("UM.old_loadUser - Done");
    RefreshUser();
}

bool UserManagerScript::old_createNewUserOrUseLocal() {
    const Home home{.userId = GetCurrentUserId(), .file = CurrentLocalUserFilePath()};
    // The same user with the same file is loaded already; loading again would throw away changes
    // in memory that aren't written yet.
    if (home == userHome_) return false;
    // The new home is stored before anything is saved, so a save from here on goes to the new
    // file, while the old value tells whether the device was used without an account.
    const bool hadNoAccount = std::exchange(userHome_, home).file == oldLocalUserSavePath;
    logInfo("UM.CurrentLocalUserFilePath: path = {0}", home.file);
    auto stored = saves().load<PlayerData>(home.file);
    logInfo("UM.old_loadLocalUser - TryGetLocalOldPlayerData - Success: {0}", stored.has_value());
    if (stored) {
        // Emptied first, so that nothing of the former account shows through where the file has no
        // value.
        _udata = {};
        _pdata = {};
        loadValuesForOldUser(std::move(*stored), DataOrigin::Local);
    } else if (hadNoAccount) {
        // What was played without an account goes along to one that is new on this device.
        saveUser(false, SaveCallOrigin::UserData);
    } else {
        old_createNewUser();
    }
    return true;
}

bool UserManagerScript::createNewPlayerOrUseLocal() {
    const std::string playerId = GetCurrentPlayerId();
    // An index may name a current player whom it doesn't list.
    const bool isUnlisted = !playerId.empty() && CurrentLocalUserPlayerFilePath().empty();
    // Set on the index directly: `SetCurrentPlayerId` goes through `changeCurrent`, which may call
    // this method again. The path is asked for anew afterwards, and the equality test is passed
    // over for such a player.
    if (isUnlisted) multiUserToChange().SetCurrentPlayerId(playerId);
    const Home home{GetCurrentUserId(), playerId, CurrentLocalUserPlayerFilePath()};
    if (home == playerHome_ && !isUnlisted) return false;
    playerHome_ = home;
    _cpdata = {};
    _cpdata.localPlayerId = playerId;
    // Without a file the record stays empty but for the player's id. The answer is still true,
    // since the former player's record is gone and screens need a refresh.
    if (home.file.empty()) return true;
    if (auto stored = saves().load<PlayerData>(home.file))
        loadValuesForOldPlayer(std::move(*stored), DataOrigin::Local);
    else
        logInfo("UM.createNewPlayer");
    return true;
}

void UserManagerScript::old_createNewUser() {
    logInfo("UM.old_createNewUser");
    logInfo("UM.old_createNewUser - marketing_email_permission: {0}", marketingPermissionToggleValue);
    _udata = {};
    _udata.SetKelvaroNotificationAllow(marketingPermissionToggleValue, marketingPermissionToggleValue);
    _pdata = PData::createNewPlayer();
    KelvaroAnalytics::KAmplitude::setUserProperty("User Setup Date", engine::Time::date.shortText());
}

void UserManagerScript::resetUserProfile(bool andLogOut) {
    logInfo("UM.resetUserProfile - andLogout {0}", andLogOut);
    if (andLogOut && fib_currentUser)
        KelvaroAnalytics::KAmplitude::setUserId(fib_currentUser->id + "_logged_out");
    // Due saves must go out before the records are replaced, or the waiting step would write the
    // fresh values in place of the last changes.
    writeWhatIsDue();
    old_createNewUser();
}

void UserManagerScript::resetPlayerInUse() {
    if (HasCurrentPlayerId()) {
        // What identifies the player is carried over into an empty record; the rest, progress
        // included, falls back to its defaults. `SaveAllData` below then gets this into the file.
        PData fresh;
        fresh.localPlayerId = _cpdata.localPlayerId;
        fresh.studentsName = _cpdata.studentsName;
        fresh.studentsAge = _cpdata.studentsAge;
        fresh.studentsIconColor = _cpdata.studentsIconColor;
        _cpdata = std::move(fresh);
    } else {
        resetUserProfile(false);
    }
    SaveAllData(/*refresh=*/true);
}

void UserManagerScript::loadValuesForOldUser(PlayerData data, DataOrigin origin) {
    auto [user, player] = ConvertFromOldPlayerData(std::move(data));
    _udata.loadValuesForUser(user);
    loadValuesForPlayer(_pdata, std::move(player), origin);
}

void UserManagerScript::loadValuesForOldPlayer(PlayerData data, DataOrigin origin) {
    // A player's file also holds a copy of the account's data, as `savePlayerOldPlayer_Internal`
    // writes it. That half is dropped here, so an older copy can't overwrite `_udata`.
    loadValuesForPlayer(_cpdata, ConvertFromOldPlayerData(std::move(data)).second, origin);
}

void UserManagerScript::loadLoaededFirebaseValuesForUser(const FirebaseOldUserData& node) {
    if (!node.userData_fablink) return;
    loadValuesForPlayer(_pdata, ConvertFromOldPlayerData(*node.userData_fablink).second,
                        DataOrigin::Remote_Firebase);
}

void UserManagerScript::loadValuesForPlayer(PData& held, PData loaded, DataOrigin origin) {
    held.loadValuesForPlayer_Internal(std::move(loaded));
    if (origin != DataOrigin::Remote_Firebase) return;
    // The record is recognised by its address, so `held` must be `_pdata` or `_cpdata` itself and
    // not a copy.
    const bool isMain = &held == &_pdata;
    // The data has just come from the cloud, so its save time is also the time of the cloud's
    // copy.
    held.lastRemoteSaveTime = held.lastSaveTime;
    firebaseUserDataLoaded = true;
    // `|=` keeps a true that an earlier player's load has set when the main record arrives
    // afterwards.
    firebasePlayerDataLoaded |= !isMain;
    logInfo("UM.loadValuesForPlayer_Internal_After - firebaseUserDataLoaded set True ({0}) - mainPlayer: {1}",
            isMain ? "PData" : "CPData", isMain);
    if (isMain)
        saveUser(false, SaveCallOrigin::PlayerData);
    else
        savePlayer(false, SaveCallOrigin::PlayerData);
    LoadLocalization(GetLocalization());
}

}  // namespace Kelvaro
