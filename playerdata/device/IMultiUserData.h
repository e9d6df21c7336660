#pragma once

#include "playerdata/device/WhoPlays.h"

namespace Kelvaro {

/// Which account, group and player are the current ones on this device, and where their files are.
/// An id or a path that is empty means none.
class IMultiUserData {
public:
    virtual ~IMultiUserData() = default;

    /// Keeps what it can of it.
    virtual void play(const WhoPlays& who) = 0;

    virtual std::string GetCurrentUserId() const = 0;
    virtual std::string GetCurrentRemoteUserId() const = 0;
    virtual std::string GetCurrentRemoteOwnerId() const = 0;
    virtual std::string GetCurrentAccountType() const = 0;
    virtual std::string GetCurrentPlayerGroupId() const = 0;
    virtual std::string GetCurrentPlayerId() const = 0;
    virtual std::string GetCurrentPlayerName() const = 0;
    /// "1 , 3"
    virtual std::string GetCurrentUserAndPlayerNrString() const = 0;

    virtual std::string CurrentLocalUserFilePath() const = 0;
    virtual std::string CurrentLocalUserPlayerGroupsFilePath() const = 0;
    virtual std::string CurrentLocalUserPlayerFilePath() const = 0;
    /// Deletes the files of all players.
    virtual void UnloadUserPlayerFiles() = 0;
};

}  // namespace Kelvaro
