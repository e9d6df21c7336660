/*
 * Answers IMultiUserData out of two fields of an LPData that belongs to somebody else and must
 * outlive this object. What play() writes there the two getters read back, so they also give what
 * LPData::LoadLocalData() has put into those fields. The other getters give an empty string.
 */
#pragma once

#include "playerdata/device/IMultiUserData.h"
#include "playerdata/device/LPData.h"

namespace Kelvaro {

/// For a device without an index: it knows no players, and keeps only the account's type and owner,
/// in the device's flags.
class DummyMultiUserData final : public IMultiUserData {
public:
    explicit DummyMultiUserData(LPData& lpdata) : lpdata_(lpdata) {}

    // The user, group and player in `who` are dropped. Nothing is saved here either: the two
    // values outlast the run only after LPData::SaveLocalData().
    void play(const WhoPlays& who) override {
        lpdata_.accountType = who.accountType;
        lpdata_.ownerId = who.ownerId;
    }
    std::string GetCurrentRemoteOwnerId() const override { return lpdata_.ownerId; }
    std::string GetCurrentAccountType() const override { return lpdata_.accountType; }

    std::string GetCurrentUserId() const override { return {}; }
    std::string GetCurrentRemoteUserId() const override { return {}; }
    std::string GetCurrentPlayerGroupId() const override { return {}; }
    std::string GetCurrentPlayerId() const override { return {}; }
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
