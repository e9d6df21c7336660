#pragma once

#include <optional>
#include <string>
#include <vector>

#include "playerdata/device/DummyMultiUserData.h"
#include "playerdata/device/LocalDeviceDataWrapper.h"

namespace Kelvaro {

/// Whose a record is.
struct RecordId {
    std::string userId;    // as the device's index has it; empty: played without an account
    std::string playerId;  // empty: the account with its main player

    bool isMain() const { return playerId.empty(); }
    bool operator==(const RecordId&) const = default;
};

/// What this device knows of its accounts and players: who is the current one, and where their files are.
/// An empty id or path means none.
class DeviceAccounts {
public:
    using Date = std::optional<engine::DateTime>;
    enum class LoadDeviceDataResult { DISABLED, LOADED, CREATED };

    LPData lpdata;
    void SaveLPData() const { lpdata.SaveLocalData(); }

    // The kind of account.

    bool IsSchoolAccount() const { return lpdata.isSchoolAccount; }
    bool IsFamilyAccount() const { return lpdata.isFamilyAccount; }
    bool IsSchoolOrFamilyAccount() const { return lpdata.IsSchoolOrFamilyAccount(); }
    bool IsSchoolRemoteEnabled() const { return true; }
    bool IsLockedPlayer() const { return lpdata.isLockedStudent; }
    bool IsRemotePlayer() const { return lpdata.isRemoteStudent; }
    /// On a family's or a school's device nobody has said who is playing.
    bool IsGuestPlayer() const { return IsSchoolOrFamilyAccount() && !HasCurrentPlayerId(); }
    /// The account has several players.
    bool UseMultiuser() const { return _useMultiuser; }
    void SetUseMultiuser(bool value);

    // Who is the current one. `PlayerRecords::play` changes it.

    WhoPlays whoPlays() const;
    const IMultiUserData& multiUser() const;
    IMultiUserData& multiUser();
    std::string GetCurrentUserId() const { return multiUser().GetCurrentUserId(); }
    std::string GetCurrentRemoteOwnerId() const { return multiUser().GetCurrentRemoteOwnerId(); }
    std::string GetCurrentAccountType() const { return multiUser().GetCurrentAccountType(); }
    std::string GetCurrentPlayerGroupId() const { return multiUser().GetCurrentPlayerGroupId(); }
    std::string GetCurrentPlayerId() const { return multiUser().GetCurrentPlayerId(); }
    std::string GetCurrentPlayerName() const { return multiUser().GetCurrentPlayerName(); }
    bool HasCurrentPlayerId() const { return !GetCurrentPlayerId().empty(); }
    bool IsCurrentPlayerId(const std::string& id) const { return !id.empty() && id == GetCurrentPlayerId(); }

    /// So that the index can tell of the player when no group does.
    void DescribeCurrentPlayer(const std::string& name, const std::string& iconColor);

    // The files.

    std::string CurrentLocalUserFilePath() const;
    std::string CurrentLocalUserPlayerGroupsFilePath() const;
    std::string CurrentLocalUserPlayerFilePath() const {
        return multiUser().CurrentLocalUserPlayerFilePath();
    }
    /// None on a device where nobody has ever signed in.
    const LocalDeviceFileData* TryGetLocalDeviceFileData() const;
    void SaveLocalDeviceFileData();
    int CurrentUserRecentPlayerFilesCount() const;
    /// The current account's players who have a file here.
    std::vector<std::string> RecentPlayerIds() const;
    /// Of the current account, on this device, with this one from now on.
    std::vector<std::string> OpenedGroups(const std::string& groupId);
    /// So that all of them can play without the network.
    void KeepMembers(const std::vector<std::string>& playerIds);
    /// Deletes all files of an account that isn't the current one.
    void RemoveUserId(const std::string& userId);

    struct SaveTimes {
        Date local, remote;
    };
    /// None where the device's flags are another player's.
    std::optional<SaveTimes> TryGetCurrentPlayerSaveTime() const;
    /// `ignoreNull`: a missing time leaves the known one. `onlyIfNotSet`: a known one always stays.
    void UpdateCurrentPlayerSaveTime(Date local, Date remote, bool ignoreNull, bool onlyIfNotSet);
    /// Of any other player who has a file here.
    void NoteSaveTimes(const RecordId& id, Date local, Date remote);
    /// Of all the current account's players.
    void ForgetRemoteSaveTimes();
    /// Whether the last save of one of them is known to be in the cloud.
    bool isSent(const std::string& playerId) const;

protected:
    static constexpr const char* oldLocalUserSavePath = "KelvaroUserInfo.dat.json";
    static constexpr const char* oldLocalPlayerSavePath = "KelvaroPlayerInfo.dat.json";

    void LoadLPData();
    /// In the index and in the device's flags.
    void keepWhoPlays(const WhoPlays& who);
    /// With all that any account has of them here. It can't be the current one.
    void RemovePlayerId(const std::string& playerId);
    /// Empty for a record that the index doesn't list.
    std::string fileOf(const RecordId& id) const;

private:
    /// From now on accounts have files of their own.
    void useIndex();
    void loadDeviceData();
    LoadDeviceDataResult createNewDeviceDataOrUseLocal();

    bool _useMultiuser = false;
    bool _useLocalDeviceFileData = false;
    LocalDeviceDataWrapper _localDeviceData{lpdata};
    DummyMultiUserData _multiUser{lpdata};
};

}  // namespace Kelvaro
