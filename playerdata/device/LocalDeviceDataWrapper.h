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

    void play(const WhoPlays& who) override;

    std::string GetCurrentUserId() const override { return localDeviceFileData.currentUserId; }
    std::string GetCurrentRemoteUserId() const override { return localDeviceFileData.currentRemoteUserId; }
    std::string GetCurrentRemoteOwnerId() const override { return localDeviceFileData.currentRemoteOwnerId; }
    std::string GetCurrentAccountType() const override { return localDeviceFileData.currentAccountType; }
    std::string GetCurrentPlayerGroupId() const override;
    std::string GetCurrentPlayerId() const override;
    std::string GetCurrentPlayerName() const override;
    std::string GetCurrentUserAndPlayerNrString() const override;

    std::string CurrentLocalUserFilePath() const override;
    std::string CurrentLocalUserPlayerGroupsFilePath() const override;
    std::string CurrentLocalUserPlayerFilePath() const override;
    void UnloadUserPlayerFiles() override;

private:
    LPData& lpdata_;
};

}  // namespace Kelvaro
