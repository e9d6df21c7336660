#pragma once

#include "engine/core/Event.h"
#include "engine/tasks/Task.h"
#include "playerdata/FIBResults.h"
#include "playerdata/cloud/FIBAuthState.h"
#include "playerdata/device/LocalDeviceFileData.h"
#include "playerdata/groups/PlayerGroup.h"
#include "playerdata/records/PlayerData.h"

namespace Kelvaro {

class AccountServices;
class CloudSync;
class PlayerGroupCloud;
class PlayerRecords;
class Session;

/// Finds out whether the signed-in account is a family's, a school's or one person's, and makes a new
/// one a family or a school. Until the cloud has answered, the device stays as it is.
class AccountKind {
public:
    /// What an account that has no kind yet may become.
    enum class Wish { Family, School, Nothing };

    AccountKind(PlayerRecords& records, Session& session, CloudSync& sync, AccountServices& services,
                PlayerGroupCloud& groups)
        : records_(records), session_(session), sync_(sync), services_(services), groups_(groups) {}

    /// Tries until it has worked or the user is another one; then the records are kept in step.
    void FIBUpdateUseMultiuser(const FIBAuthState& state, Wish wish) {
        decision_ = keepDeciding(state, wish);
    }
    /// A family's first player is the current one, though nobody has said so. `WhoPlays::isAssumed` where
    /// there are others.
    engine::Event<> onPlayerAssumed;
    /// One that the service has lost, as after going back to a backup, while this device still has it.
    struct LostAccount {
        LocalUserFileData account;
        PlayerGroups groups;
    };
    /// The account has the address of one. Its players come along if an adult wants them to; until then that
    /// is asked at each start.
    engine::Event<const LostAccount&> onLostAccountFound;
    /// It takes a connection.
    engine::Task<FIBSaveResult> bringAlong(LostAccount lost);
    /// Ends when the last one has.
    const engine::Task<void>& decision() const { return decision_; }

private:
    engine::Task<void> keepDeciding(FIBAuthState state, Wish wish);
    engine::Task<void> decide(FIBAuthState state, Wish wish);
    engine::Task<FirebaseOldUserData> GetFirebaseOldUserData(engine::CloudUserRef user);
    engine::Task<void> found(FIBAuthState state, Wish wish);
    engine::Task<void> SetupFamilyAccountAsync(engine::CloudUserRef user);
    engine::Task<void> lookForLostAccount(engine::CloudUserRef user);
    /// Without the groups and players that a device has deleted from the new account. None where the service
    /// doesn't answer.
    engine::Task<std::optional<LostAccount>> withoutDeleted(LostAccount lost) const;
    void store(const FirebaseOldUserData& account);
    /// Throws where another one is signed in by now.
    void insistOn(const engine::CloudUserRef& user) const;

    PlayerRecords& records_;
    Session& session_;
    CloudSync& sync_;
    AccountServices& services_;
    PlayerGroupCloud& groups_;
    engine::Task<void> decision_ = engine::Task<void>::of();
};

}  // namespace Kelvaro
