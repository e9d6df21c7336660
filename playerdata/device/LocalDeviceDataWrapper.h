#pragma once

#include "playerdata/device/IMultiUserData.h"
#include "playerdata/device/LPData.h"
#include "playerdata/device/LocalDeviceFileData.h"

namespace Kelvaro {

/// For a device with an index: saves that after every change, and keeps the device's flags in step.
class LocalDeviceDataWrapper final : public IMultiUserData {
public:
    static constexpr const char* LocalDeviceFilePath = "KelvaroDeviceFileData.dat.json";

    explicit LocalDeviceDataWrapper(LPData& lpdata) : lpdata_(lpdata) {}

    LocalDeviceFileData localDeviceFileData;

    /// False where the device has none that can be read.
    bool LoadLocalDeviceDataJson();
    void SaveLocalDeviceFileDataJson();

    std::string GetCurrentUserId() const override { return localDeviceFileData.currentUserId; }
    bool SetCurrentUserId(const std::string& userId) override;
    std::string GetCurrentRemoteUserId() const override { return localDeviceFileData.currentRemoteUserId; }
    /// Without one the device is no family's or school's any more.
    bool SetCurrentRemoteUserId(const std::string& userId) override;
    std::string GetCurrentRemoteOwnerId() const override { return localDeviceFileData.currentRemoteOwnerId; }
    bool SetCurrentRemoteOwnerId(const std::string& ownerId) override;
    std::string GetCurrentAccountType() const override { return localDeviceFileData.currentAccountType; }
    bool SetCurrentAccountType(const std::string& accountType) override;

    std::string GetCurrentPlayerGroupId() const override;
    bool SetCurrentPlayerGroupId(const std::string& groupId) override;
    std::string GetCurrentPlayerId() const override;
    bool SetCurrentPlayerId(const std::string& playerId) override;
    std::string GetCurrentPlayerName() const override;
    std::string GetCurrentUserAndPlayerNrString() const override;

    std::string CurrentLocalUserFilePath() const override;
    std::string CurrentLocalUserPlayerGroupsFilePath() const override;
    std::string CurrentLocalUserPlayerFilePath() const override;
    void UnloadUserPlayerFiles() override;

private:
    bool saveWithFlags();

    LPData& lpdata_;
};

}  // namespace Kelvaro
