/*
 * Keeps the records on this device in step with their nodes in the cloud database. A save here, or
 * a changed save time there, leads to request, which lets one keepTrying loop for each player run
 * MergeRemoteDataIfChanged until nothing more is wanted. Changes from other devices first pass
 * through mergeSoon, which waits for a quiet moment. The loops share isWanted_ and watched_, and
 * they end when the user they began with is no longer signed in.
 */
#include "playerdata/cloud/CloudSync.h"

#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "playerdata/PlayerRecords.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/cloud/CloudRequests.h"
#include "playerdata/records/RecordMerge.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using engine::Json;
using engine::logInfo;
using engine::Task;
using engine::tasks;
using engine::Time;

namespace {

// In seconds.
constexpr double betweenLooks = 0.25;
// The pause after a failed exchange, so that a service in trouble isn't asked without a break.
constexpr double betweenTries = 5;
constexpr double settlingTime = 1, longestSettling = 60;

/// A student's login reads this node, so it tells nothing of the account.
PlayerData withoutAccount(PlayerData data) {
    // The assignment goes through the base class, so only the account's fields are emptied and the
    // player's own stay.
    static_cast<AccountFields&>(data) = {};
    data.userLocaleSetting.clear();
    return data;
}

}  // namespace

// Starting and stopping

void CloudSync::FIBStartUserSync() {
    logInfo("UM.FIBStartUserSync");
    user_ = session_.fib_currentUser;
    requestUnsent();
    FIBStartPlayerSync();
}

void CloudSync::requestUnsent() {
    const std::string userId = records_.GetCurrentUserId();
    // Covers recent players who aren't in use as well, since their changes may have been saved
    // while there was no connection.
    for (const std::string& playerId : records_.RecentPlayerIds())
        if (const auto record = records_.stored({userId, playerId}); record && RecordMerge::isUnsent(*record))
            request({userId, playerId});
}

void CloudSync::FIBStopUserSync() {
    FIBStopPlayerSync();
    user_ = nullptr;
    isWanted_.clear();
    withoutRoom_.clear();
}

void CloudSync::FIBStartPlayerSync() {
    // Earlier listeners go first, otherwise a second start would leave two on the same node.
    FIBStopPlayerSync();
    if (!session_.isStill(user_)) return;
    watch(inUse());
    // The account's main record is watched beside the player's, unless they are the same one.
    if (!inUse().isMain()) watch({records_.GetCurrentUserId()});
}

void CloudSync::watch(const RecordId& id) {
    // One exchange is asked for at once, without waiting for the listener to report a change.
    request(id);
    const engine::DatabaseReference saveTime = nodeOf(id).child("lastSaveTime");
    const int listening =
        saveTime.listen(owner_, [this, id](auto& time) { FIBSelectedPlayerSaveDateTimeChanged(id, time); });
    watched_.push_back({id, saveTime, listening, {}});
}

void CloudSync::FIBStopPlayerSync() {
    // The listeners hold this object, so they are stopped before the list that knows them is
    // emptied.
    for (auto& watched : watched_) watched.saveTime.stopListening(watched.listening);
    watched_.clear();
}

RecordId CloudSync::inUse() const { return {records_.GetCurrentUserId(), records_.GetCurrentPlayerId()}; }

engine::DatabaseReference CloudSync::nodeOf(const RecordId& id) const {
    return id.isMain() ? session_.GetCurrentUserReference().child(CloudNodes::userData)
                       : session_.GetOwnerReference(CloudNodes::players).child(id.playerId);
}

// What other devices do

void CloudSync::FIBSelectedPlayerSaveDateTimeChanged(const RecordId& id,
                                                     const engine::DataSnapshot& saveTime) {
    if (!saveTime.error.empty())
        return engine::logWarning("UM.FIBSelectedPlayerSaveDateTimeChanged : {0}", saveTime.error);
    const auto watched = std::ranges::find(watched_, id, &Watched::id);
    // A save time equal to the one last sent is the echo of this device's own write, and needs no
    // exchange.
    if (watched == watched_.end() || saveTime.value == watched->lastSent) return;
    // A node that vanished after something was sent to it has been lost. One that was never there
    // is no news.
    const bool isLost = !saveTime.exists() && !watched->lastSent.empty();
    if (saveTime.exists() || isLost) mergeSoon();
}

void CloudSync::mergeSoon() {
    // Each change moves the time on, but only the first starts a waiting task, which reads the
    // moved time.
    automaticRefreshTimestamp = Time::realNow;
    if (!std::exchange(pendingAutomaticRefresh, true)) settleAndMerge();
}

Task<void> CloudSync::settleAndMerge() {
    const double abortTime = Time::realNow + longestSettling;
    // Changes at 0 and 0.5 seconds are merged at about 1.5. Steady changes put it off for 60
    // seconds at most, but a bad moment, such as a running game, holds it back for longer.
    while (Time::realNow < std::min(automaticRefreshTimestamp + settlingTime, abortTime) || !isGoodMoment())
        co_await tasks().delay(betweenLooks);
    pendingAutomaticRefresh = false;
    for (const Watched& watched : watched_) request(watched.id);
}

// Exchanging

void CloudSync::request(const RecordId& id) {
    if (!session_.isStill(user_) || id.userId != records_.GetCurrentUserId()) return;
    // An entry in isWanted_ means that a loop is running, and its value whether another exchange
    // is wanted. Several requests during one exchange thus add up to one more round.
    const bool isUnderWay = isWanted_.contains(id.playerId);
    isWanted_[id.playerId] = true;
    if (!isUnderWay) keepTrying(id, user_);
}

Task<void> CloudSync::keepTrying(RecordId id, engine::CloudUserRef user) {
    co_await tasks().delay(0);  // the save that asked for it is still at work
    while (session_.isStill(user)) {
        if (!session_.FIBIsConnected()) {
            co_await tasks().delay(betweenLooks);
            continue;
        }
        // The wish is taken back before the exchange, so that a save during it can set it again.
        // If it was already false, nothing new has come, and removing the entry lets the next
        // request start a new loop.
        if (!std::exchange(isWanted_[id.playerId], false)) {
            isWanted_.erase(id.playerId);
            co_return;
        }
        try {
            co_await MergeRemoteDataIfChanged(id);
            withoutRoom_.erase(id.playerId);
            continue;
        } catch (const engine::CloudError& error) {
            logInfo("UM.MergeRemoteDataIfChanged - failed: {0}", error.what());
            if (error.code == engine::CloudError::Code::NoRoom) withoutRoom_.insert(id.playerId);
            // What isn't allowed now waits for the next save.
            if (error.code == engine::CloudError::Code::PermissionDenied) continue;
        }
        // The failed exchange is wanted again. The entry still exists, so this starts no second
        // loop.
        request(id);
        // Without a connection this pause is skipped, and the short looks above notice sooner when
        // it is back.
        if (session_.FIBIsConnected()) co_await tasks().delay(betweenTries);
    }
}

Task<void> CloudSync::fetchAll(std::vector<std::string> playerIds) {
    const engine::CloudUserRef user = session_.fib_currentUser;
    for (const std::string& playerId : playerIds) {
        if (!session_.isStill(user)) co_return;
        // Caught for each player, so that one failure doesn't keep the others from being fetched.
        try {
            co_await MergeRemoteDataIfChanged({records_.GetCurrentUserId(), playerId});
        } catch (const engine::CloudError& error) {
            logInfo("CloudSync.fetchAll - failed: {0}", error.what());
        }
    }
}

Task<void> CloudSync::MergeRemoteDataIfChanged(RecordId id) {
    const engine::CloudUserRef user = session_.fib_currentUser;
    const std::optional<PlayerData> stored = records_.stored(id);
    if (!stored) co_return;
    // This copy is what gets sent. The stored record may change during the wait, so the two are
    // kept apart.
    const PlayerData own = id.isMain() ? *stored : withoutAccount(*stored);
    const bool isSending = RecordMerge::isUnsent(own);
    // It holds a copy of its own, because within lets a request that is late go on after this
    // coroutine has ended.
    const auto merged = [own](const Json& node) -> std::optional<Json> {
        return RecordMerge::exchange(own, node);
    };
    const engine::DatabaseReference node = nodeOf(id);
    const engine::DataSnapshot answer =
        co_await within(patienceUnseen, isSending ? node.transact(merged) : node.get());

    const std::string maker = id.isMain() ? user->id : id.playerId;
    const Belongings::Things things = Belongings::list(maker);
    // syncedChoices isn't empty once the record has been exchanged, so a missing node then means
    // that the cloud has lost it.
    const bool isLost = !answer.exists() && !own.syncedChoices.empty();
    if (!answer.exists() && !isLost && things.empty()) co_return;
    const PlayerData theirs = RecordMerge::read(answer.value, own);
    Belongings::Things leftBehind;
    bool hasChanged = false, isAhead = isLost, hasStartedAnew = false;  // on another device
    // The change is made to the record as it is now, not to the copy from before the wait, or
    // saves made meanwhile would be lost. noteSent marks only what that copy held.
    records_.changeStored(id, [&](PlayerData& record) {
        if (!id.isMain()) record = withoutAccount(std::move(record));
        if (isSending) RecordMerge::noteSent(record, own);
        if (answer.exists()) {
            const std::size_t starts = record.resets.size();
            hasChanged = RecordMerge::merge(record, theirs);
            // More resets after the merge than before, say 2 instead of 1, mean a new start on
            // another device. On a first exchange they are only history, so that doesn't count.
            hasStartedAnew = !own.syncedChoices.empty() && record.resets.size() > starts;
            isAhead = RecordMerge::isAhead(record, theirs);
        }
        leftBehind = RecordMerge::noteThings(record, things);
    });
    if (hasStartedAnew) records_.forgetTakenBy(maker);
    if (!leftBehind.empty()) followNewStart(id, maker, leftBehind);
    if (!session_.isStill(user)) co_return;
    if (isAhead && !isSending) {  // the service has gone back to a backup
        records_.doubtCloud();
        requestUnsent();
    }
    // Something saved during the exchange is still unsent and gets another round.
    if (const auto now = records_.stored(id); now && RecordMerge::isUnsent(*now)) request(id);
    // Remembered so that the listener can recognise this write as its own.
    for (Watched& watched : watched_)
        if (isSending && watched.id == id) watched.lastSent = engine::textIn(answer.value, "lastSaveTime");
    if (isSending && !id.isMain()) onPlayerSent(id.playerId, theirs.userTotalStars);
    if (hasChanged && (id.isMain() || id == inUse())) records_.RefreshUser();
}

/// Paintings and recordings go once no game is disturbed: the exchange after it will find them again.
void CloudSync::followNewStart(const RecordId& id, const std::string& maker,
                               const Belongings::Things& leftBehind) {
    if (id == inUse() && !isGoodMoment()) return mergeSoon();
    Belongings::remove(maker, leftBehind);
    // Things are noted again from what is there after the removal.
    records_.changeStored(id, [&](PlayerData& record) {
        record.thingsHere.clear();  // all that comes now is new, also the same picture painted once more
        RecordMerge::noteThings(record, Belongings::list(maker));
    });
}

// It ends when idle, offline or out of time, and doesn't say which, so a caller who needs to know
// must ask isIdle afterwards.
Task<void> CloudSync::waitUntilIdle(double seconds) const {
    const double end = Time::realNow + seconds;
    while (!isIdle() && session_.FIBIsConnected() && Time::realNow < end) co_await tasks().delay(0.05);
}

}  // namespace Kelvaro
