#pragma once

#include <optional>

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/TextOrNone.h"

namespace Kelvaro {

/// What is remembered of this device, in its settings.
struct LPData {
    using Text = engine::TextOrNone;
    using Date = std::optional<engine::DateTime>;

    bool isOpeningScreenShown = false;
    bool isSchoolAccount = false, isFamilyAccount = false;
    bool useLocalDeviceFileData = false;  // the device has an index of its accounts and players
    bool isRemoteStudent = false;         // signed in with a student's own login
    bool isLockedStudent = false;         // may not change to another player
    bool isGuest = false;                 // nobody of the family plays, as was chosen; not stored
    bool isPlayerAssumed = false;         // until somebody says who of the family is playing
    Text groupId, remoteUserId, remoteUserTokenId;
    Date remoteUserTokenAuthDate, remoteUserTokenExpireDate, remoteUserTokenUpdateDate;
    Text accountType, userId, ownerId, playerId;
    Date localSaveTime, remoteSaveTime;  // of that player
    int maxPlayers = 0;
    Text schoolToFound, familyToFound;  // a user whose account is to become one
    Text accountToDelete;               // a user whose deletion the service hasn't answered

    bool IsSchoolOrFamilyAccount() const { return isSchoolAccount || isFamilyAccount; }
    /// 0: there is no limit.
    int MaxPlayers() const;

    void LoadLocalData();
    /// And a copy for people to read, "lpdata.json".
    void SaveLocalData() const;

    // The copy leaves out the token.
    FIELDS(isOpeningScreenShown, isSchoolAccount, isFamilyAccount, useLocalDeviceFileData, isRemoteStudent,
           isLockedStudent, isPlayerAssumed, groupId, remoteUserId, remoteUserTokenAuthDate,
           remoteUserTokenExpireDate, remoteUserTokenUpdateDate, accountType, userId, ownerId, playerId,
           localSaveTime, remoteSaveTime, maxPlayers, schoolToFound, familyToFound, accountToDelete)
};

}  // namespace Kelvaro
