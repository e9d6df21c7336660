/*
 * Keeps the list of accounts and players and gives each a number, from which the names of its
 * files are made. play() picks the account through SetDeviceRemoteUserId() and then the player
 * through SetCurrentPlayerId(), and these add an entry where none is known. Adding goes through
 * takeNumber(), which first offers old entries for removal, and isInCloud() has a say in whether
 * they go. The removing methods don't ask it themselves, so a caller that must not lose a save has
 * to ask first. Nothing here writes the index to its file; whoever changes it must save it.
 */
#include "playerdata/device/LocalDeviceFileData.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "playerdata/records/PlayerData.h"

namespace Kelvaro {

using engine::logInfo;
using engine::OrderedMap;
using engine::saves;

namespace {

/// Whether nothing is lost with this file: its last save is one that is known to have reached the cloud.
bool isInCloud(const std::string& path, const std::optional<engine::DateTime>& lastRemoteSaved = {}) {
    // An empty path, or one from which nothing loads, counts as in the cloud.
    const auto data = path.empty() ? std::nullopt : saves().load<PlayerData>(path);
    if (!data) return true;
    // Without the first check two missing times would compare equal, and a file without a save
    // time would count as in the cloud. A last save at 10:07 gives false if both cloud times are
    // 10:05, and true once either is 10:07.
    return data->lastSaveTime &&
           (data->lastSaveTime == lastRemoteSaved || data->lastSaveTime == data->lastRemoteSaveTime);
}

bool isInCloud(const LocalUserFileData& user, const LocalPlayerFileData& player) {
    return isInCloud(LocalDeviceFileData::LocalUserPlayerFilePath(user.localUserNr, player.localPlayerNr),
                     player.lastRemoteSaved);
}

bool isInCloud(const LocalUserFileData& user) {
    return isInCloud(LocalDeviceFileData::LocalUserFilePath(user.localUserNr)) &&
           std::all_of(user.playerFiles.begin(), user.playerFiles.end(),
                       [&](auto& entry) { return isInCloud(user, entry.second); });
}

void removeFile(const std::string& path) {
    if (path.empty()) return;
    saves().remove(path);
    engine::files().remove(std::filesystem::path(path).stem());  // what earlier versions wrote beside it
}

/// Those that were never used come last.
template <class Entry>
std::vector<std::string> oldestUsedFirst(const OrderedMap<Entry>& entries) {
    std::multimap<std::pair<bool, std::optional<engine::DateTime>>, std::string> sorted;
    // False sorts before true, so entries with a time come first, the earliest in front. The ids
    // are copied, which lets callers erase entries while they go through the result.
    for (auto& [id, entry] : entries) sorted.emplace(std::pair(!entry.lastLoaded, entry.lastLoaded), id);
    std::vector<std::string> ids;
    for (auto& [age, id] : sorted) ids.push_back(id);
    return ids;
}

/// Offers entries to `evict` until there is room for one more, and gives the lowest free number.
template <class Entry, class Evict>
int takeNumber(OrderedMap<Entry>& entries, int Entry::*number, int slots, Evict evict) {
    // The size is looked at again before each offer, so offers stop once there is room. `evict`
    // may refuse, or erase the entry it is given, which it must not use after that. With 10 slots
    // and numbers 1 to 10 taken, the result is 4 if number 4 goes, and 11 if all are refused.
    for (const std::string& id : oldestUsedFirst(entries))
        if (int(entries.size()) >= slots) evict(id, entries.at(id));
    std::set<int> taken;
    for (auto& [id, entry] : entries) taken.insert(entry.*number);
    int free = 1;
    while (taken.contains(free)) ++free;
    return free;
}

}  // namespace

// Finding

const LocalPlayerFileData* LocalDeviceFileData::TryFindCurrentLocalPlayerFileData() const {
    const LocalUserFileData* user = TryFindCurrentLocalUserFileData();
    return user ? user->playerFiles.get(user->currentPlayerId) : nullptr;
}

LocalPlayerFileData* LocalDeviceFileData::TryFindCurrentLocalPlayerFileData() {
    return const_cast<LocalPlayerFileData*>(std::as_const(*this).TryFindCurrentLocalPlayerFileData());
}

const LocalUserFileData* LocalDeviceFileData::FindLocalUserFileDataFIB(
    const std::string& remoteUserId) const {
    for (auto& [id, user] : userFiles)
        if (user.remoteUserId == remoteUserId) return &user;
    return nullptr;
}

std::pair<int, int> LocalDeviceFileData::GetCurrentLocalUserAndPlayerNr() const {
    const LocalUserFileData* user = TryFindCurrentLocalUserFileData();
    const LocalPlayerFileData* player = TryFindCurrentLocalPlayerFileData();
    return {user ? user->localUserNr : -1, player ? player->localPlayerNr : -1};
}

// The current ones

void LocalDeviceFileData::play(const WhoPlays& who) {
    // Has to happen before SetDeviceRemoteUserId(), which clears `currentUserId`, by which this
    // account is found.
    if (auto* left = TryFindCurrentLocalUserFileData(); left && who.userId.empty()) {
        left->currentPlayerGroupId.clear();
        left->currentPlayerId.clear();
    }
    // The second check adds the account again if its id is still noted as current but its entry is
    // gone.
    if (who.userId != currentRemoteUserId || !TryFindCurrentLocalUserFileData())
        SetDeviceRemoteUserId(who.userId);
    currentAccountType = who.accountType;
    currentRemoteOwnerId = who.ownerId;
    if (LocalUserFileData* user = TryFindCurrentLocalUserFileData()) {
        user->accountType = who.accountType;
        user->remoteOwnerId = who.ownerId;
        user->currentPlayerGroupId = who.groupId;
        SetCurrentPlayerId(*user, who.playerId);
    }
}

WhoPlays LocalDeviceFileData::lastPlaying(const std::string& remoteUserId) const {
    const LocalUserFileData* known = remoteUserId.empty() ? nullptr : FindLocalUserFileDataFIB(remoteUserId);
    if (!known) return {.userId = remoteUserId};
    // "student" counts as a school account too, so it sets both `isSchool` and `isRemoteStudent`,
    // while "school" sets only the first.
    const bool isStudent = known->accountType == "student";
    return {.userId = remoteUserId,
            .accountType = known->accountType,
            .ownerId = known->remoteOwnerId,
            .isSchool = known->accountType == "school" || isStudent,
            .isFamily = known->accountType == "family",
            .isRemoteStudent = isStudent,
            .groupId = known->currentPlayerGroupId,
            .playerId = known->currentPlayerId};
}

void LocalDeviceFileData::SetDeviceRemoteUserId(const std::string& remoteUserId) {
    logInfo("UM.SetDeviceRemoteUserId: {0}", remoteUserId);
    currentRemoteUserId = remoteUserId;
    currentUserId.clear();
    if (remoteUserId.empty()) return;
    const LocalUserFileData* known = FindLocalUserFileDataFIB(remoteUserId);
    currentUserId = (known ? *known : CreateLocalUserFileData(remoteUserId)).localUserId;
    logInfo("UM.SetDeviceRemoteUserId - remoteUserId: {0} currentUserId : {1}", remoteUserId, currentUserId);
}

LocalUserFileData& LocalDeviceFileData::CreateLocalUserFileData(const std::string& remoteUserId) {
    auto evict = [this](const std::string& id, const LocalUserFileData& user) {
        logInfo("UM.CreateLocalUserFileData - found oldest userId = {0} userNr = {1}", id, user.localUserNr);
        // RemoveUserId() deletes the files without asking, so this check must come first. With the
        // one slot held by number 1, the new account gets 1 if that one goes and 2 if it stays.
        if (!isInCloud(user))
            logInfo("UM.CreateLocalUserFileData - keeping files for userId = {0} - not in the cloud yet", id);
        else if (RemoveUserId(id))
            logInfo("UM.CreateLocalUserFileData - removing files for userId = {0} - OK", id);
    };
    const int userNr = takeNumber(userFiles, &LocalUserFileData::localUserNr, maxAvailableUserSlots, evict);
    // What an index that was lost has left under this number is another family's.
    for (const std::string& path : {LocalUserFilePath(userNr), LocalUserPlayerGroupsFilePath(userNr)})
        saves().setAside(path, "belongs to an account that the index doesn't know");
    const std::string userId = engine::createUuid();
    logInfo("UM.CreateLocalUserFileData - created new localUserId = {0} , userNr = {1}", userId, userNr);
    return userFiles[userId] = {.localUserId = userId, .remoteUserId = remoteUserId, .localUserNr = userNr};
}

void LocalDeviceFileData::SetCurrentPlayerId(LocalUserFileData& user, const std::string& playerId) {
    LocalPlayerFileData* known = user.playerFiles.get(playerId);
    // A player who is current but has no entry, as after UnloadUserPlayerFiles(), goes on and is
    // added again. For one who has an entry, `lastLoaded` keeps the time of the change and isn't
    // renewed.
    if (user.currentPlayerId == playerId && (known || playerId.empty())) return;
    logInfo("UM.SetCurrentPlayerId - playerId = {0}", playerId);
    user.currentPlayerId = playerId;
    user.lastLoaded = engine::Time::date;
    if (!playerId.empty()) (known ? *known : addPlayer(user, playerId)).lastLoaded = engine::Time::date;
}

LocalPlayerFileData& LocalDeviceFileData::addPlayer(LocalUserFileData& user, const std::string& playerId) {
    auto evict = [&](const std::string& id, const LocalPlayerFileData& player) {
        // Kept members stay even when the slots run out, so 12 of them have 12 different numbers.
        // RemoveUserPlayerId() finds the account by `localUserId`, which therefore has to equal
        // its key in `userFiles`.
        if (!membersKept.contains(id) && isInCloud(user, player)) RemoveUserPlayerId(user.localUserId, id);
    };
    const int playerNr =
        takeNumber(user.playerFiles, &LocalPlayerFileData::localPlayerNr, maxAvailablePlayerSlots, evict);
    // What an index that was lost has left under this number is another child's.
    if (const std::string path = LocalUserPlayerFilePath(user.localUserNr, playerNr); !path.empty())
        saves().setAside(path, "belongs to a player whom the index doesn't know");
    // `lastLoaded` is left empty, which marks a player who has not been the current one;
    // KeepMembers() relies on that.
    return user.playerFiles[playerId] = {.localPlayerId = playerId, .localPlayerNr = playerNr};
}

void LocalDeviceFileData::KeepMembers(const std::vector<std::string>& playerIds) {
    LocalUserFileData* user = TryFindCurrentLocalUserFileData();
    if (!user) return;
    // Set before anything else, since the loop below and the check in addPlayer() both use it.
    // Removing comes before adding, so that the numbers set free can be given out again.
    membersKept = {playerIds.begin(), playerIds.end()};
    for (const std::string& id : oldestUsedFirst(user->playerFiles))
        if (const auto& player = user->playerFiles.at(id);
            !membersKept.contains(id) && !player.lastLoaded && isInCloud(*user, player))
            RemoveUserPlayerId(user->localUserId, id);
    for (const std::string& id : playerIds)
        if (!user->playerFiles.get(id)) addPlayer(*user, id);
}

// Removing

bool LocalDeviceFileData::RemoveUserPlayerId(const std::string& userId, const std::string& playerId) {
    LocalUserFileData* user = userFiles.get(userId);
    const LocalPlayerFileData* player = user ? user->playerFiles.get(playerId) : nullptr;
    if (!player) return false;
    logInfo("UM.LocalDeviceFileData.UnloadPlayerFiles - playerId: {0}", playerId);
    // The path needs both numbers, so the file goes before the entry. `currentPlayerId` isn't
    // cleared and may then name a player without an entry.
    removeFile(LocalUserPlayerFilePath(user->localUserNr, player->localPlayerNr));
    user->playerFiles.erase(playerId);
    return true;
}

bool LocalDeviceFileData::RemoveUserId(const std::string& userId) {
    const LocalUserFileData* user = userFiles.get(userId);
    if (!user) return false;
    // Players first, as they are looked up through the account and their paths are made with its
    // number. The list of ids is used for being a copy, not for its order.
    for (const std::string& playerId : oldestUsedFirst(user->playerFiles))
        RemoveUserPlayerId(userId, playerId);
    removeFile(LocalUserFilePath(user->localUserNr));
    removeFile(LocalUserPlayerGroupsFilePath(user->localUserNr));
    userFiles.erase(userId);
    return true;
}

void LocalDeviceFileData::UnloadUserPlayerFiles() {
    for (auto& [userId, user] : userFiles)
        for (const std::string& playerId : oldestUsedFirst(user.playerFiles))
            RemoveUserPlayerId(userId, playerId);
}

void LocalDeviceFileData::CleanInvalidated() {
    // Entries that share a number also share file names, so the dropped ones are only taken out of
    // the index; RemoveUserId() would delete the files of the one that stays.
    std::map<int, const LocalUserFileData*> newest;  // by number
    for (auto& [userId, user] : userFiles) {
        user.localUserId = userId;
        for (auto& [playerId, player] : user.playerFiles) player.localPlayerId = playerId;
        // An entry without a time can't win, but is still dropped if another with its number has
        // one: of three accounts numbered 1, used in March, in May and not at all, the one from
        // May stays.
        if (!user.lastLoaded || user.localUserNr == -1) continue;
        const LocalUserFileData*& best = newest[user.localUserNr];
        if (!best || user.lastLoaded > best->lastLoaded) best = &user;
    }
    OrderedMap<LocalUserFileData> kept;
    for (auto& [userId, user] : userFiles) {
        const auto best = newest.find(user.localUserNr);
        if (userId.empty() || (best != newest.end() && best->second != &user))
            logInfo("UM.CleanInvalidated - remove userId: {0}", userId);
        else
            kept.emplace_back(userId, user).second.playerFiles.erase(std::string());
    }
    // Only now, since `newest` points into the old list. Pointers and references to accounts or
    // players from before are invalid after this.
    userFiles = std::move(kept);
}

// Paths

std::string LocalDeviceFileData::LocalUserFilePath(int userNr) {
    return userNr < 0 ? "" : fmt::format("KelvaroUserInfo_{:02}.dat.json", userNr);
}

std::string LocalDeviceFileData::LocalUserPlayerGroupsFilePath(int userNr) {
    return userNr < 0 ? "" : fmt::format("KelvaroUserInfo_{:02}_PG.dat.json", userNr);
}

std::string LocalDeviceFileData::LocalUserPlayerFilePath(int userNr, int playerNr) {
    // Account 1 and player 3 give "KelvaroUserInfo_01_03.dat.json". Files already on a device are
    // found only by this name, so the pattern has to stay as it is.
    return userNr < 0 || playerNr < 0 ? ""
                                      : fmt::format("KelvaroUserInfo_{:02}_{:02}.dat.json", userNr, playerNr);
}

}  // namespace Kelvaro
