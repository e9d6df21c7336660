/*
 * Settles what kind of account the signed-in user has, founds a family or a school where there is
 * none yet, and finds players that only an earlier account on this device still has.
 * keepDeciding() repeats decide() until it goes through or the user changes; decide() reads the
 * account, founds it if need be, stores the kind in the records and starts the sync. Failures on
 * this path travel up as a CloudError, and the next try begins at the start, so its steps must
 * bear repeating. Another user may sign in during a wait, which is why insistOn() follows so many
 * of them.
 */
#include "playerdata/cloud/AccountKind.h"

#include "engine/core/Log.h"
#include "playerdata/PlayerRecords.h"
#include "playerdata/cloud/AccountServices.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/cloud/CloudSync.h"
#include "playerdata/groups/PlayerGroupCloud.h"
#include "shared/CloudNodes.h"
#include "shared/PersonName.h"

namespace Kelvaro {

using engine::CloudError;
using engine::CloudUserRef;
using engine::logInfo;
using engine::Task;

namespace {

// Turns a failed result or a change of user into the exception that keepDeciding() catches, so
// that one loop does all the retrying.
[[noreturn]] void giveUpFor(const std::string& reason) {
    throw CloudError(CloudError::Code::Failure, reason);
}

}  // namespace

Task<void> AccountKind::keepDeciding(FIBAuthState state, Wish wish) {
    // Without a connection nothing is tried, so looking again soon costs little. After a failure
    // with a connection the service is left alone for longer.
    constexpr double whenAway = 0.25, afterFailure = 5;  // seconds until the next try
    while (session_.isStill(state.currentUser)) {
        try {
            if (session_.FIBIsConnected()) co_return co_await decide(state, wish);
        } catch (const CloudError& error) {
            logInfo("UM.FIBUpdateUseMultiuser - not decided yet: {0}", error.what());
        }
        // The user may have changed during the try; the loop then ends without another wait.
        if (session_.isStill(state.currentUser))
            co_await engine::tasks().delay(session_.FIBIsConnected() ? afterFailure : whenAway);
    }
}

Task<void> AccountKind::decide(FIBAuthState state, Wish wish) {
    const CloudUserRef user = state.currentUser;
    FirebaseOldUserData account = co_await GetFirebaseOldUserData(user);
    insistOn(user);
    const bool isOfSchool = account.isSchoolAccount || account.provider == "Skolon";
    // Returning normally also ends the loop in keepDeciding(), so nothing is stored or synced for
    // an account that is being signed out.
    if (state.isResignIn() && session_.logoutIfSchoolAccount && isOfSchool) {
        logInfo("UM.FIBAuthStateChanged - Before logout school account");
        co_return session_.logout(/*isAutomatic=*/true);
    }

    // A wish counts only where there is no kind, so it never turns a family into a school or the
    // reverse. An account linked to a provider can be made a school on request, but not a family.
    const bool hasKind = account.isSchoolAccount || account.isFamilyAccount;
    const bool isLinked = !account.provider.empty() || session_.IsCurrentUserSkolonUser();
    const bool becomesSchool = !hasKind && wish == Wish::School;
    const bool becomesFamily = !hasKind && wish == Wish::Family && !isLinked;
    // An account that has been played with may be another child's than the one who played here.
    if (becomesFamily && !account.userData_fablink) {
        const auto earlier = records_.earlierAccount(user->email, "family");
        // Lost means that this device knows an earlier family with the same address and the
        // service says outright that it wasn't deleted.
        const bool isLost = earlier && co_await services_.isAccountDeleted(earlier->remoteUserId) == false;
        // Checked before the records change, so that play without an account doesn't go to
        // somebody who has signed in meanwhile.
        insistOn(user);
        records_.takeAlongPlayWithoutAccount(user->email, isLost);
    }
    if (becomesSchool || becomesFamily) {
        co_await found(state, wish);
        insistOn(user);
        // What was read before the founding has no kind, so the account is read anew for store().
        account = co_await GetFirebaseOldUserData(user);
        insistOn(user);
    }
    store(account);
    // Its first player takes all along before another device hears of it.
    const bool isNewFamily = account.isFamilyAccount && records_.lpdata.familyToFound == user->id;
    // found() saves familyToFound before it calls the service. If a try breaks off after that, the
    // next finds the family there, skips the founding and still comes through here. The mark is
    // cleared only when the player has taken everything along.
    if (isNewFamily) {
        co_await SetupFamilyAccountAsync(user);
        records_.goOnAs(records_.GetCurrentPlayerId());
        records_.lpdata.familyToFound.clear();
        records_.SaveLPData();
    }
    sync_.FIBStartUserSync();
    if (account.isFamilyAccount && !isNewFamily) co_await SetupFamilyAccountAsync(user);
    // Neither this nor the search for a lost account is awaited, so the decision doesn't depend on
    // them and their failure brings no new try.
    if (records_.IsSchoolOrFamilyAccount()) groups_.fetchAll();
    if (records_.IsSchoolOrFamilyAccount() && !records_.IsRemotePlayer()) lookForLostAccount(user);
    groups_.followDeletions();
    records_.RefreshUser();
}

Task<FirebaseOldUserData> AccountKind::GetFirebaseOldUserData(CloudUserRef user) {
    // The reference below goes by whoever is signed in at that moment, not by `user`, hence the
    // check beforehand. Callers check again after the wait.
    insistOn(user);
    const engine::DataSnapshot node = co_await within(patience, session_.GetCurrentUserReference().get());
    co_return fromCloud<FirebaseOldUserData>(node.value);
}

/// A family's first child goes on with what the cloud has of the account, so that is sent first.
Task<void> AccountKind::found(FIBAuthState state, Wish wish) {
    co_await sync_.MergeRemoteDataIfChanged({records_.GetCurrentUserId()});
    insistOn(state.currentUser);
    if (wish == Wish::Family) records_.lpdata.familyToFound = state.currentUser->id;
    records_.SaveLPData();
    // Somebody who has just signed up, or who wants a school, gets an account of that kind. One
    // who was signed up before and has no kind is converted to a family.
    const FIBSaveResult result =
        co_await (state.signedUpUser() || wish == Wish::School
                      ? services_.FIBCreateAccount(wish == Wish::School ? "school" : "family", unnamedChild)
                      : services_.FIBConvertToFamilyAccount());
    if (!result.Success()) giveUpFor(*result.ErrorText());
}

void AccountKind::store(const FirebaseOldUserData& account) {
    logInfo("UM.FIBUpdateUseMultiuser - isSchoolAccount: {0} - isFamilyAccount: {1}", account.isSchoolAccount,
            account.isFamilyAccount);
    // The wish is fulfilled only when the cloud itself calls this user's account a school; until
    // then it is made again at each sign-in.
    if (account.isSchoolAccount && records_.lpdata.schoolToFound == session_.fib_currentUserId())
        records_.lpdata.schoolToFound.clear();
    // Changes a copy of what holds now, so that the current player and group stay as they are.
    WhoPlays who = records_.whoPlays();
    who.accountType = account.accountType;
    who.ownerId = account.ownerId;
    who.isSchool = account.isSchoolAccount;
    who.isFamily = account.isFamilyAccount;
    // Only ever set here: a device that already counts as a remote student's stays one, whatever
    // the account type.
    who.isRemoteStudent |= account.accountType == "student";
    records_.play(who);

    UData& held = records_.udata();
    held.provider = account.provider;
    held.providerUID = account.providerUID;
    held.userType = account.userType;
    const std::string& ownEmail = session_.fib_currentUser->email;
    const std::string email = ownEmail.empty() ? account.email : ownEmail;
    // Saves only a changed address, so that repeated decisions cause no needless write and sync.
    if (held.userEmail != email)
        records_.SaveUserData([&](UData& data) { data.SetUserEmail(email); }, {"userEmail"}, false);
}

Task<void> AccountKind::SetupFamilyAccountAsync(CloudUserRef user) {
    co_await groups_.FetchPlayerGroups(patienceUnseen);
    insistOn(user);
    const std::string familyId = groups_.TryGetFamilyPlayerGroupId();
    const FIBSaveResult members = co_await groups_.FetchPlayerGroupMembers(familyId, patienceUnseen);
    insistOn(user);
    // Whoever was picked before, a guest included, isn't replaced by the family's first player.
    if (records_.HasCurrentPlayerId() || records_.whoPlays().isGuest) co_return;
    const PlayerGroupMember* first = groups_.TryGetFamilyDefaultPlayer();
    // A failed fetch matters only if the device knows no player either; then it is tried again. If
    // the fetch worked and there is nobody, the family becomes the current group without a player.
    if (!first && !members.Success()) giveUpFor(*members.ErrorText());
    WhoPlays who = records_.whoPlays();
    who.groupId = familyId;
    if (first) who.playerId = first->playerId;
    // With one player there is no doubt who is meant; with two or more the first is a guess, and
    // the start screen asks.
    who.isAssumed = first && groups_.TryGetFamilyPlayerGroup()->members.size() > 1;
    records_.play(who);
    if (first) onPlayerAssumed();
}

Task<void> AccountKind::lookForLostAccount(CloudUserRef user) {
    const auto account = records_.earlierAccount(user->email, records_.GetCurrentAccountType());
    if (!account || co_await services_.isAccountDeleted(account->remoteUserId) != false) co_return;
    const std::string file = LocalDeviceFileData::LocalUserPlayerGroupsFilePath(account->localUserNr);
    const auto lost = co_await withoutDeleted({*account, PlayerGroupStore::groupsIn(file)});
    // Awaited here, because the comparison below needs the members that the cloud has now.
    co_await groups_.fetchAll();
    if (!lost || lost->groups.empty() || !session_.isStill(user)) co_return;
    // One missing player is enough: if the old groups hold two and the account has one of them,
    // the whole lost account is announced and the search ends. Only if none is missing does the
    // device take its old records over without asking.
    for (const auto& [groupId, group] : lost->groups)
        for (const std::string& playerId : group.memberIds())
            if (!groups_.GetMemberInAnyPlayerGroups(playerId)) co_return onLostAccountFound(*lost);
    records_.takeOver(lost->account);  // another device has brought them along
    sync_.requestUnsent();
}

Task<std::optional<AccountKind::LostAccount>> AccountKind::withoutDeleted(LostAccount lost) const {
    engine::DataSnapshot deleted;
    try {
        deleted = co_await inTime(session_.GetOwnerReference(CloudNodes::deleted).get());
    } catch (const CloudError& error) {
        logInfo("UM.withoutDeleted - failed: {0}", error.what());
        // No answer is kept apart from an empty list: going on with unchecked groups could bring
        // back players who were deleted on purpose.
        co_return std::nullopt;
    }
    // The groups are taken out and only those that stay are put back, so the map isn't changed
    // while it is walked through.
    for (auto& [groupId, group] : std::exchange(lost.groups, {})) {
        for (const std::string& playerId : group.memberIds()) {
            if (!deleted.value.contains(playerId)) continue;
            group.RemoveMember(playerId);
            lost.account.playerFiles.erase(playerId);
        }
        // Groups and players are looked up in the same list. A deleted group goes, but the files
        // of its players stay in the account unless they were deleted themselves.
        if (!deleted.value.contains(groupId)) lost.groups[groupId] = group;
    }
    co_return lost;
}

/// The player whom the service has made up for a new family stays, though nobody may need them: on another
/// device a child may have played as them.
Task<FIBSaveResult> AccountKind::bringAlong(LostAccount lost) {
    const CloudUserRef user = session_.fib_currentUser;
    // Checked once more, since an adult may agree long after the account was announced, and
    // players may have been deleted in between.
    const auto present = co_await withoutDeleted(std::move(lost));
    if (!present) co_return FIBSaveResult::Create(CloudErrors::noConnection, "");
    for (const auto& [id, group] : present->groups) {
        std::string groupId = groups_.TryGetFamilyPlayerGroupId();
        // A family puts the players of all old groups into its one group. Elsewhere each group is
        // made anew under its old id, so that another try after a failure means the same group.
        if (!records_.IsFamilyAccount()) {
            PlayerGroup anew = groups_.CreatePlayerGroup(group.name);
            anew.groupId = groupId = id;
            anew.iconColor = group.iconColor;
            const auto saving = co_await groups_.SavePlayerGroup(anew);
            if (!saving.Success()) co_return saving;
        }
        for (const auto& [playerId, player] : group.members) {
            // The first failure ends it. Nothing has been taken over on this device by then, so
            // the lost account is still there for another try.
            const auto joining = co_await groups_.CreateFirebaseUserPlayerGroupMember(groupId, player);
            if (!joining.Success()) co_return joining;
        }
    }
    // The records below would otherwise go to another user who has signed in during the saving.
    if (!session_.isStill(user)) co_return FIBSaveResult::Create("Another user is signed in", "");
    records_.takeOver(present->account);
    records_.ResetCurrentPlayerId();  // it may be any of them
    // Comes after the takeover, so that what the old account never sent is among the records to
    // send.
    sync_.requestUnsent();
    co_await groups_.fetchAll();
    co_return FIBSaveResult::Create("", "");
}

// To be called after a wait and before anything is written for `user`, as the session may have
// changed hands in between.
void AccountKind::insistOn(const CloudUserRef& user) const {
    if (!session_.isStill(user)) giveUpFor("another user is signed in");
}

}  // namespace Kelvaro
