/*
 * Connects the player records, the session, the cloud sync, the groups and the account kind by
 * handling each other's events here. Creation loads the device's data, publishes the instance and
 * connects the parts; the records are loaded later, by the first news of who is signed in or by a
 * timer, whichever comes first. A change of sign-in stops the cloud work of the previous user and,
 * if somebody is signed in, hands over to AccountKind. From then on the handlers keep the current
 * player's name, colour and stars in step with the group, and decide when to ask who is playing.
 */
#include "playerdata/UserManagerScript.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/tasks/Tasks.h"
#include "playerdata/records/RecordMerge.h"
#include "shared/Product.h"

namespace Kelvaro {

using engine::logInfo;
using engine::tasks;
using engine::Time;

REGISTER(UserManagerScript);

// Overwrites the argument even where there is no instance yet, so callers have to go by the
// result. The instance is there from onCreate() on.
bool UserManagerScript::TryGetInstance(engine::Ref<UserManagerScript>& userManager) {
    userManager = instance;
    return bool(userManager);
}

void UserManagerScript::onCreate() {
    const auto& app = engine::device().app;
    logInfo("UM.Awake - App: {0} ({1}) - IDFV: ", app.bundleId, app.version);
    logInfo(engine::files().folder().string());
    // The handlers connected below read lpdata and save it, so it is loaded before any of them can
    // run.
    LoadLPData();
    engine::world().keep(object());
    instance = this;
    connectParts();
}

void UserManagerScript::connectParts() {
    // The handlers capture a bare `this`. That holds because the parts they are connected to are
    // members or bases of this object.
    session.onChanged.connect([this](const FIBAuthState& state) { FIBProcessAuthStateChanged(state); });
    session.onPlayersGone.connect([this] {
        asksWhoIsPlaying = false;
        call_ShowStartScene(false);
    });
    // The groups come first, since keepGroup() and nameCurrentPlayer() both look the player up in
    // them.
    onRecordsExchanged.connect([this] {
        groups.CreateOrLoadPlayerGroups();
        keepGroup();
        nameCurrentPlayer();
        sync.FIBStartPlayerSync();
        RefreshUser();
    });
    onUserRefreshed.connect([this] { nameCurrentPlayer(); });
    // A player who is found in a group again has to leave gone_, or takeLeaveOf() would ignore a
    // later deletion of the same id.
    groups.onMembersChanged.connect([this] {
        // A service that has gone back to a backup may have brought some of them back.
        std::erase_if(gone_, [this](auto& id) { return groups.GetMemberInAnyPlayerGroups(id); });
        keepGroup();
        noteUnsentStars();
        const PlayerGroupMember* player = groups.GetMemberInAnyPlayerGroups(GetCurrentPlayerId());
        // Refreshes only where name or colour differ from the record, so news about other members
        // or about stars alone causes none.
        if (player &&
            (player->name != _cpdata.studentsName || player->iconColor != _cpdata.studentsIconColor))
            RefreshUser();
    });
    // A family's only player is current without being assumed, so then nobody is asked.
    accountKind.onPlayerAssumed.connect([this] { asksWhoIsPlaying = whoPlays().isAssumed; });
    groups.onDeleted.connect([this](const std::string& id) { takeLeaveOf(id); });
    groups.onBroughtBack.connect([this] {
        doubtCloud();
        sync.requestUnsent();
    });
    // The account's main record belongs to no group member, so it has no stars to note. Both kinds
    // of record ask for a sync.
    onSaved.connect([this](const RecordId& id) {
        if (!id.isMain()) noteStars(_cpdata, id.playerId);
        sync.request(id);
    });
    sync.isGoodMoment = [this] { return InMainScreenOrMap(); };
    sync.onPlayerSent.connect([this](const std::string& id, int stars) { groups.sendStars(id, stars); });
}

void UserManagerScript::onDestroy() {
    logInfo("UM.OnDestroy");
    writeWhatIsDue();
}

// Starting

void UserManagerScript::setupUserManagerNonFirebase() {
    // Without Firebase there is no sign-in to wait for, so the records are loaded at once.
    if (!session.firebaseLoaded) return setupUserManager();
    // Word of who is signed in normally comes at once, but no child is kept waiting for it.
    constexpr double longest = 1;  // seconds
    // The object may be gone when the time is up, hence the test. If news of the sign-in came
    // earlier, the records are loaded already and the call returns at once.
    engine::tasks().delay(longest).then([self = engine::Ref(this)](auto) {
        if (self) self->setupUserManager();
    });
}

void UserManagerScript::setupUserManager() {
    // Both the timer and each change of sign-in come here. Only the first call may load: a later
    // one would reset the player in the middle of a game.
    if (IsInitialized()) return;
    const auto& app = engine::device().app;
    logInfo("Um.setupUserManager - appID: {0} appVersion: {1} appType: {2}", app.bundleId, app.version,
            Product::appType);
    // The next child to take up a school's tablet is seldom the one who had it last.
    if (IsSchoolAccount() && !IsLockedPlayer() && !IsRemotePlayer()) ResetCurrentPlayerId();
    old_loadUser();
    logInfo("Um.setupUserManager - Done");
}

engine::Routine UserManagerScript::WaitforInit(float seconds) {
    // The wait also ends when the time is up, so the state is looked at again to tell the two
    // apart.
    co_await engine::until([this] { return IsInitialized(); }, seconds);
    if (!IsInitialized()) engine::logError("Kelvaro User Manager not initalized after {0} seconds.", seconds);
}

// The account and its players

void UserManagerScript::FIBProcessAuthStateChanged(const FIBAuthState& state) {
    using enum AccountKind::Wish;
    // Both still serve the previous user, so they stop before anything else. AccountKind starts
    // the user sync again once it has decided.
    sync.FIBStopUserSync();
    groups.stopFollowing();
    setupUserManager();
    services.lookAfterDeletion();
    services.lookAfterLapse();
    // Taken and cleared even if nobody is signed in, so that a permission given for one sign-up
    // doesn't count for a later account.
    const bool allowsNews = std::exchange(marketingPermissionToggleValue, false);
    if (!state.signedInUser()) return;
    if (allowsNews && state.signedUpUser())
        SaveUserData([](UData& account) { account.SetKelvaroNotificationAllow(true, true); },
                     {"sendKelvaroEmailAllowed", "sendKelvaroNewsAllowed"}, false);
    const bool isTeacher = isOnboarding() && onboardingCreatingSchoolAccount;
    if (isTeacher && state.signedUpUser()) {
        lpdata.schoolToFound = state.currentUser->id;  // also if that breaks off, and the app starts anew
        SaveLPData();
    }
    // Also true after a restart: the id stays saved until AccountKind::store() sees that this
    // user's account is a school's.
    const bool isWished = lpdata.schoolToFound == state.currentUser->id;
    services.tellNews();
    // The wish matters only for an account without a kind. Somebody who signs up as a teacher gets
    // School; one who merely signs in on the school's path gets Nothing, so that their account
    // isn't made a family; everybody else gets Family.
    accountKind.FIBUpdateUseMultiuser(state, isWished ? School : isTeacher ? Nothing : Family);
}

engine::Task<void> UserManagerScript::SetCurrentPlayerId(std::string playerId, bool copyPlayer) {
    constexpr double longest = 2;  // seconds
    asksWhoIsPlaying = false;
    WhoPlays who = whoPlays();
    // Comes before the next check on purpose: whoever picks the very player that was assumed
    // returns there, and would otherwise still count as unknown.
    if (std::exchange(who.isAssumed, false)) play(who);
    if (IsCurrentPlayerId(playerId)) co_return;
    // A player who is in no known group leaves the current group as it was.
    if (const PlayerGroup* group = groups.TryGetMemberFirstPlayerGroup(playerId))
        who.groupId = group->groupId;
    who.playerId = playerId;
    who.isGuest = playerId.empty();
    play(who);
    if (!IsCurrentPlayerId(playerId)) co_return;
    if (copyPlayer) copyMainPlayerToCurrent();
    co_await sync.waitUntilIdle(longest);
    // During the wait somebody else may have been picked; the start screen is then left to that
    // later call.
    if (IsCurrentPlayerId(playerId)) call_ShowStartScene(false);
}

void UserManagerScript::showGroup(const std::string& groupId) {
    shownGroup_ = groupId;
    keepGroup();
}

/// All players of a group that was opened here can go on without the network, and what a teacher changes
/// arrives at once.
void UserManagerScript::keepGroup() {
    const PlayerGroup* shown = groups.TryGetPlayerGroup(shownGroup_);
    const PlayerGroup* group = shown ? shown : groups.GetCurrentPlayerGroup();
    if (!group || !IsUserSignedIn()) return;
    groups.follow(group->groupId);
    // A remote player follows the group but keeps no records of its other members here.
    if (IsRemotePlayer()) return;
    const std::vector<std::string> playerIds = group->memberIds(), kept = RecentPlayerIds();
    const bool hasAll = std::ranges::all_of(playerIds, [&](auto& id) { return engine::contains(kept, id); });
    constexpr double fresh = 600;  // seconds
    const auto fetched = groupsFetched_.find(group->groupId);
    // Fetches if a member's record is missing here or the last fetch is ten minutes old. With all
    // there and a fetch at 1000, a call at 1599 returns and one at 1600 fetches.
    if (hasAll && fetched != groupsFetched_.end() && Time::realNow < fetched->second + fresh) return;
    groupsFetched_[group->groupId] = Time::realNow;
    // The members of all opened groups that are still known are kept, not just this group's; only
    // this group's are fetched.
    std::vector<std::string> all;
    for (const std::string& groupId : OpenedGroups(group->groupId))
        if (const PlayerGroup* opened = groups.TryGetPlayerGroup(groupId))
            for (const std::string& id : opened->memberIds()) all.push_back(id);
    KeepMembers(all);
    sync.fetchAll(playerIds);
}

/// Until its stars have come, a record that is new here has too few.
void UserManagerScript::noteStars(const PlayerFields& record, const std::string& playerId) {
    const PlayerGroupMember* member = groups.GetMemberInAnyPlayerGroups(playerId);
    if (!member) return;
    const int stars = PData{record}.CalculateTotalStars();
    // Without synced choices the higher number stands: 12 here and 40 in the group leave 40. With
    // them the record is believed even if it has fewer, so 12 replaces 40.
    groups.noteStars(playerId, record.syncedChoices.empty() ? std::max(stars, member->TotalStars()) : stars);
}

/// What this device has and the cloud hasn't counts for more than what was fetched.
void UserManagerScript::noteUnsentStars() {
    // Asking isSent() first spares loading a record that has nothing to add. One that is loaded
    // but holds nothing unsent leaves the group's number alone.
    for (const std::string& playerId : RecentPlayerIds())
        if (const auto record = isSent(playerId) ? std::nullopt : stored({GetCurrentUserId(), playerId});
            record && RecordMerge::isUnsent(*record))
            noteStars(*record, playerId);
}

// Goes by the same sign as noteStars(), empty synced choices, but looks only in the current group.
// 40 stars there and 12 here give true.
bool UserManagerScript::lacksStars() const {
    const PlayerGroup* group = groups.playerGroups.get(GetCurrentPlayerGroupId());
    const PlayerGroupMember* player = group ? group->GetMember(GetCurrentPlayerId()) : nullptr;
    return player && _cpdata.syncedChoices.empty() && player->TotalStars() > _cpdata.CalculateTotalStars();
}

/// Of one who was deleted elsewhere. No game is broken off. Also where only their paintings are left here.
engine::Task<void> UserManagerScript::takeLeaveOf(std::string playerId) {
    // A deletion may be reported again, even during the wait below; only the first report is acted
    // on.
    if (!gone_.insert(playerId).second) co_return;
    while (IsCurrentPlayerId(playerId) && !InMainScreenOrMap()) co_await tasks().delay(0.25);
    // Read before the player is forgotten, and after the wait, in which somebody else may have
    // taken over. In that case nobody is asked.
    const bool isPlaying = IsCurrentPlayerId(playerId);
    const std::string name = GetCurrentPlayerName();
    forgetPlayer(playerId);
    if (isPlaying) askWhoIsPlaying(name);
}

void UserManagerScript::askWhoIsPlaying(const std::string& gone) {
    asksWhoIsPlaying = true;
    playerGone = gone;
    OpenMainScene();
}

// An assumed player is unknown although there is an id. Otherwise only a guest on this device can
// be: in a school in any case, elsewhere if the groups have players and nobody has chosen to play
// as a guest.
bool UserManagerScript::isPlayerUnknown() const {
    if (whoPlays().isAssumed) return true;
    if (!IsGuestPlayer() || IsRemotePlayer()) return false;
    return IsSchoolAccount() || (groups.hasPlayers() && !whoPlays().isGuest);
}

/// Name and colour are the group's to say.
void UserManagerScript::nameCurrentPlayer() {
    const PlayerGroupMember* member = groups.GetMemberInAnyPlayerGroups(GetCurrentPlayerId());
    if (!member) return;
    _cpdata.SetStudentsName(member->name);
    _cpdata.SetStudentsIconColor(member->iconColor);
    DescribeCurrentPlayer(member->name, member->iconColor);
}

std::string UserManagerScript::GetLocalization() const {
    // The player's own setting hides the account's. An empty one falls back to it, and two empty
    // ones give "Automatic".
    const bool isPlayersOwn = HasCurrentPlayerId() && !_cpdata.localeSetting.empty();
    const std::string& setting = isPlayersOwn ? _cpdata.localeSetting : _udata.localeSetting;
    return setting.empty() ? "Automatic" : setting;
}

// The first-run screens

bool UserManagerScript::RequireOpeningScreenShown() const { return true; }

bool UserManagerScript::OpeningScreenShown() const {
    const bool result = _udata.openingScreenShown || lpdata.isOpeningScreenShown;
    logInfo("UM.OpeningScreenShown - User: {0} - Device: {1} - Result: {2}", _udata.openingScreenShown,
            lpdata.isOpeningScreenShown, result);
    return result;
}

bool UserManagerScript::isOnboarding() const {
    // Goes by the scene's name, so a first-run scene must have "Onboarding" in it, spelled like
    // this. The teacher's sign-up and call_ShowStartScene() depend on it.
    return engine::scenes().activeName().find("Onboarding") != std::string::npos;
}

IOnboarding* UserManagerScript::TryGetOnboardingQuorvanManager() const {
    // Null before a manager is set and where its object has no IOnboarding, so callers test the
    // result.
    return onboardingManager ? onboardingManager->get<IOnboarding>() : nullptr;
}

void UserManagerScript::showSpinner() {
    if (auto* onboarding = TryGetOnboardingQuorvanManager()) onboarding->ShowSpinner();
}

void UserManagerScript::dismissSpinner() {
    if (auto* onboarding = TryGetOnboardingQuorvanManager()) onboarding->DismissSpinner();
}

void UserManagerScript::call_ShowStartScene(bool useLoadingScene) {
    const bool isInOnboarding = isOnboarding();
    logInfo("UM.call_ShowStartScene - useLoadingScene = {0} - isOnboarding = {1}", useLoadingScene,
            isInOnboarding);
    // During the first-run screens their manager gets the request together with
    // force_showStartScene; if there is no manager, nothing opens.
    if (!isInOnboarding)
        OpenMainScene(useLoadingScene);
    else if (auto* onboarding = TryGetOnboardingQuorvanManager())
        onboarding->call_ShowStartScene(useLoadingScene, force_showStartScene);
}

}  // namespace Kelvaro
