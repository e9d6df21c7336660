#include "playerdata/UserManagerScript.h"

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "shared/Product.h"

namespace Kelvaro {

using engine::logInfo;

REGISTER(UserManagerScript);

bool UserManagerScript::TryGetInstance(engine::Ref<UserManagerScript>& userManager) {
    userManager = instance;
    return bool(userManager);
}

void UserManagerScript::onCreate() {
    const auto& app = engine::device().app;
    logInfo("UM.Awake - App: {0} ({1}) - IDFV: ", app.bundleId, app.version);
    logInfo(engine::files().folder().string());
    LoadLPData();
    engine::world().keep(object());
    instance = this;
    connectParts();
}

void UserManagerScript::connectParts() {
    session.onChanged.connect([this](const FIBAuthState& state) { FIBProcessAuthStateChanged(state); });
    session.onPlayersGone.connect([this] { call_ShowStartScene(false); });
    onRecordsExchanged.connect([this] {
        groups.CreateOrLoadPlayerGroups();
        nameCurrentPlayer();
        sync.FIBStartPlayerSync();
        RefreshUser();
    });
    onUserRefreshed.connect([this] { nameCurrentPlayer(); });
    onSaved.connect([this](const RecordId& id) {
        if (!id.isMain()) groups.noteStars(id.playerId, _cpdata.totalStars);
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
    if (!session.firebaseLoaded) return setupUserManager();
    // Word of who is signed in normally comes at once, but no child is kept waiting for it.
    constexpr double longest = 1;  // seconds
    engine::tasks().delay(longest).then([self = engine::Ref(this)](auto) {
        if (self) self->setupUserManager();
    });
}

void UserManagerScript::setupUserManager() {
    if (IsInitialized()) return;
    const auto& app = engine::device().app;
    logInfo("Um.setupUserManager - appID: {0} appVersion: {1} appType: {2}", app.bundleId, app.version,
            Product::appType);
    old_loadUser();
    logInfo("Um.setupUserManager - Done");
}

engine::Routine UserManagerScript::WaitforInit(float seconds) {
    co_await engine::until([this] { return IsInitialized(); }, seconds);
    if (!IsInitialized()) engine::logError("Kelvaro User Manager not initalized after {0} seconds.", seconds);
}

// The account and its players

void UserManagerScript::FIBProcessAuthStateChanged(const FIBAuthState& state) {
    using enum AccountKind::Wish;
    sync.FIBStopUserSync();
    setupUserManager();
    if (!state.signedInUser()) return;
    const bool isTeacher = isOnboarding() && onboardingCreatingSchoolAccount;
    accountKind.FIBUpdateUseMultiuser(state, !isTeacher ? Family : state.signedUpUser() ? School : Nothing);
}

engine::Task<void> UserManagerScript::SetCurrentPlayerId(std::string playerId, bool copyPlayer) {
    constexpr double longest = 2;  // seconds
    if (IsCurrentPlayerId(playerId)) co_return;
    SetCurrentPlayerId(playerId);
    if (!IsCurrentPlayerId(playerId)) co_return;
    if (copyPlayer) copyMainPlayerToCurrent();
    co_await sync.waitUntilIdle(longest);
    if (IsCurrentPlayerId(playerId)) call_ShowStartScene(false);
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
    return engine::scenes().activeName().find("Onboarding") != std::string::npos;
}

IOnboarding* UserManagerScript::TryGetOnboardingQuorvanManager() const {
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
    if (!isInOnboarding)
        OpenMainScene(useLoadingScene);
    else if (auto* onboarding = TryGetOnboardingQuorvanManager())
        onboarding->call_ShowStartScene(useLoadingScene, force_showStartScene);
}

}  // namespace Kelvaro
