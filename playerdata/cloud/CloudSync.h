#pragma once

#include <map>
#include <set>

#include "playerdata/cloud/Session.h"
#include "playerdata/device/DeviceAccounts.h"
#include "shared/Belongings.h"

namespace Kelvaro {

/// Keeps the signed-in account's records and their copies in the cloud in step.
///
/// There is one way for both directions: read the cloud's copy, merge (`RecordMerge`), and write in the
/// same transaction if the device has anything new. What is still to be sent stands in the records' own
/// files, so it outlasts a restart, a change of player and a sign-out.
class CloudSync {
public:
    CloudSync(const engine::Object& owner, PlayerRecords& records, const Session& session)
        : owner_(owner), records_(records), session_(session) {}

    /// Whether what is on the screen can take a change from another device.
    std::function<bool()> isGoodMoment = [] { return true; };
    /// A player's record has reached the cloud, with so many stars.
    engine::Event<const std::string&, int> onPlayerSent;

    /// Once it is known whose players the account plays with. It ends with the next change of user.
    void FIBStartUserSync();
    void FIBStopUserSync();
    /// Fetches the account and the player in use, and from now on hears what other devices do with them.
    void FIBStartPlayerSync();
    /// Has it exchanged, however many tries that takes.
    void request(const RecordId& id);
    /// The same for all records of the account that the cloud lacks something of.
    void requestUnsent();
    /// Brings the records of these players up to date, one after the other. Nobody waits for it.
    engine::Task<void> fetchAll(std::vector<std::string> playerIds);
    /// One exchange. Fails with a `CloudError`.
    engine::Task<void> MergeRemoteDataIfChanged(RecordId id);

    /// Nothing is waiting to be exchanged.
    bool isIdle() const { return isWanted_.empty(); }
    /// The service keeps so much of the account that it takes no more.
    bool lacksRoom() const { return !withoutRoom_.empty(); }
    /// Ends when it is, when the connection is gone, or after that many seconds.
    engine::Task<void> waitUntilIdle(double seconds) const;

private:
    engine::DatabaseReference nodeOf(const RecordId& id) const;
    RecordId inUse() const;
    void FIBStopPlayerSync();
    void watch(const RecordId& id);
    void FIBSelectedPlayerSaveDateTimeChanged(const RecordId& id, const engine::DataSnapshot& saveTime);
    void mergeSoon();
    engine::Task<void> settleAndMerge();
    engine::Task<void> keepTrying(RecordId id, engine::CloudUserRef user);
    void followNewStart(const RecordId& id, const std::string& maker, const Belongings::Things& leftBehind);

    const engine::Object& owner_;
    PlayerRecords& records_;
    const Session& session_;

    engine::CloudUserRef user_;             // for whom it was started
    std::map<std::string, bool> isWanted_;  // by player, of those under way: whether one more exchange is due
    std::set<std::string> withoutRoom_;     // players whose record was refused for that
    struct Watched {
        RecordId id;
        engine::DatabaseReference saveTime;
        int listening;
        std::string lastSent;  // the save time that this device gave the record in the cloud
    };
    std::vector<Watched> watched_;
    bool pendingAutomaticRefresh = false;
    double automaticRefreshTimestamp = 0;  // seconds
};

}  // namespace Kelvaro
