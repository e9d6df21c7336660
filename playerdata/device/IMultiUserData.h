#pragma once

#include <string>

namespace Kelvaro {

/// Which account, group and player are the current ones on this device, and where their files are.
/// An id or a path that is empty means none. The setters tell whether they have kept the value.
class IMultiUserData {
public:
    virtual ~IMultiUserData() = default;

    virtual std::string GetCurrentUserId() const = 0;
    virtual bool SetCurrentUserId(const std::string& userId) = 0;
    virtual std::string GetCurrentRemoteUserId() const = 0;
    virtual bool SetCurrentRemoteUserId(const std::string& userId) = 0;
    virtual std::string GetCurrentRemoteOwnerId() const = 0;
    virtual bool SetCurrentRemoteOwnerId(const std::string& ownerId) = 0;
    virtual std::string GetCurrentAccountType() const = 0;
    virtual bool SetCurrentAccountType(const std::string& accountType) = 0;

    virtual std::string GetCurrentPlayerGroupId() const = 0;
    virtual bool SetCurrentPlayerGroupId(const std::string& groupId) = 0;
    virtual std::string GetCurrentPlayerId() const = 0;
    virtual bool SetCurrentPlayerId(const std::string& playerId) = 0;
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
