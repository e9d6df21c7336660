#pragma once

#include <optional>
#include <set>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/TextOrNone.h"
#include "playerdata/device/WhoPlays.h"

namespace Kelvaro {

/// A player who has played on this device.
struct LocalPlayerFileData {
    engine::TextOrNone localPlayerId, remotePlayerId;
    engine::TextOrNone name, iconColor;
    int localPlayerNr = -1;                           // in the name of the file
    std::optional<engine::DateTime> lastLoaded;       // made the current one
    std::optional<engine::DateTime> lastSaved;        // on the device
    std::optional<engine::DateTime> lastRemoteSaved;  // the time of the last save to reach the cloud
    std::vector<std::string> things;  // of the version before; without it those indexes would seem damaged

    FIELDS(localPlayerId, remotePlayerId, name, iconColor, localPlayerNr, lastLoaded, lastSaved,
           lastRemoteSaved, things)
};

/// An account that has been used on this device.
struct LocalUserFileData {
    engine::TextOrNone accountType;
    engine::TextOrNone localUserId;
    engine::TextOrNone remoteUserId, remoteOwnerId;  // as the cloud knows it, and the owner of its players
    int localUserNr = -1;                            // in the names of its files
    std::optional<engine::DateTime> lastLoaded;      // one of its players was made the current one
    engine::TextOrNone currentPlayerGroupId, currentPlayerId;
    engine::OrderedMap<LocalPlayerFileData> playerFiles;  // by id
    std::vector<std::string> openedGroups;                // by id

    int PlayerFilesCount() const { return int(playerFiles.size()); }

    FIELDS(accountType, localUserId, remoteUserId, remoteOwnerId, localUserNr, lastLoaded,
           currentPlayerGroupId, currentPlayerId, playerFiles, openedGroups)
};

/// The index of a family's or a school's device: its accounts and players, which are the current ones,
/// and the numbers that their files go by. An id or a path that is empty means none.
///
/// There is room for one account with ten players, and for all players of the groups that were opened here.
/// For another, those used longest ago go with their files, but only if the cloud has all that is in them;
/// else they stay, and the new one gets a number beyond the room.
struct LocalDeviceFileData {
    static constexpr int maxAvailableUserSlots = 1, maxAvailablePlayerSlots = 10;

    engine::TextOrNone localDeviceId;
    engine::TextOrNone currentAccountType, currentRemoteUserId, currentRemoteOwnerId;
    engine::TextOrNone currentUserId, currentOwnerId;
    engine::OrderedMap<LocalUserFileData> userFiles;  // by `localUserId`
    std::set<std::string> membersKept;                // players of the opened groups; not stored

    // What these point at may move when an account or a player is added or removed.

    LocalUserFileData* TryFindCurrentLocalUserFileData() { return userFiles.get(currentUserId); }
    const LocalUserFileData* TryFindCurrentLocalUserFileData() const { return userFiles.get(currentUserId); }
    LocalPlayerFileData* TryFindCurrentLocalPlayerFileData();
    const LocalPlayerFileData* TryFindCurrentLocalPlayerFileData() const;
    const LocalUserFileData* FindLocalUserFileDataFIB(const std::string& remoteUserId) const;

    /// Makes these the current ones. An account or a player who is new here is added; where nobody is signed
    /// in there are no players. An account that has been left forgets who was playing.
    void play(const WhoPlays& who);
    /// As it was when this account was last used here.
    WhoPlays lastPlaying(const std::string& remoteUserId) const;
    /// From now on each of these players of the current account has a file. Those who have one only because
    /// they were among them before lose it.
    void KeepMembers(const std::vector<std::string>& playerIds);

    // These take the files away too, in the cloud or not.

    bool RemoveUserId(const std::string& userId);
    bool RemoveUserPlayerId(const std::string& userId, const std::string& playerId);
    /// Every player of every account.
    void UnloadUserPlayerFiles();

    /// Mends what a file may hold and shouldn't: of accounts with one number only the one used last
    /// stays, and each entry has the id under which it is listed.
    void CleanInvalidated();

    // Paths, below the app's folder. Empty for a number below 0.

    static std::string LocalUserFilePath(int userNr);
    static std::string LocalUserPlayerGroupsFilePath(int userNr);
    static std::string LocalUserPlayerFilePath(int userNr, int playerNr);
    /// -1 for one that is missing.
    std::pair<int, int> GetCurrentLocalUserAndPlayerNr() const;

    FIELDS(localDeviceId, currentAccountType, currentRemoteUserId, currentRemoteOwnerId, currentUserId,
           currentOwnerId, userFiles)

private:
    void SetDeviceRemoteUserId(const std::string& remoteUserId);
    LocalUserFileData& CreateLocalUserFileData(const std::string& remoteUserId);
    void SetCurrentPlayerId(LocalUserFileData& user, const std::string& playerId);
    LocalPlayerFileData& addPlayer(LocalUserFileData& user, const std::string& playerId);
};

}  // namespace Kelvaro
