#pragma once

#include "playerdata/device/IMultiUserData.h"
#include "playerdata/device/LPData.h"

namespace Kelvaro {

/// For a device without an index: it knows no players, and keeps only the account's type and owner,
/// in the device's flags. Those are saved with their next save.
class DummyMultiUserData final : public IMultiUserData {
public:
    explicit DummyMultiUserData(LPData& lpdata) : lpdata_(lpdata) {}

    std::string GetCurrentRemoteOwnerId() const override { return lpdata_.ownerId; }
    bool SetCurrentRemoteOwnerId(const std::string& ownerId) override {
        lpdata_.ownerId = ownerId;
        return true;
    }
    std::string GetCurrentAccountType() const override { return lpdata_.accountType; }
    bool SetCurrentAccountType(const std::string& accountType) override {
        lpdata_.accountType = accountType;
        return true;
    }

    std::string GetCurrentUserId() const override { return {}; }
    bool SetCurrentUserId(const std::string&) override { return false; }
    std::string GetCurrentRemoteUserId() const override { return {}; }
    bool SetCurrentRemoteUserId(const std::string&) override { return false; }
    std::string GetCurrentPlayerGroupId() const override { return {}; }
    bool SetCurrentPlayerGroupId(const std::string&) override { return false; }
    std::string GetCurrentPlayerId() const override { return {}; }
    bool SetCurrentPlayerId(const std::string&) override { return false; }
    std::string GetCurrentPlayerName() const override { return {}; }
    std::string GetCurrentUserAndPlayerNrString() const override { return {}; }
    std::string CurrentLocalUserFilePath() const override { return {}; }
    std::string CurrentLocalUserPlayerGroupsFilePath() const override { return {}; }
    std::string CurrentLocalUserPlayerFilePath() const override { return {}; }
    void UnloadUserPlayerFiles() override {}

private:
    LPData& lpdata_;
};

}  // namespace Kelvaro
