// What `UserManagerScript` has to do with screens: refreshing them, their language, the first-run screens.

#include "accounts/OnboardingQuorvanManager.h"
#include "app/GameManagerScript.h"
#include "app/localization/LocalizationManager.h"
#include "app/road/SceneManager.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logInfo;
using SceneManagement::SceneManager;

// Put off to a later step, so a caller can finish its changes before the screens read them.
void UserManagerScript::RefreshUser() { later(&UserManagerScript::refresh_UserInternal); }

void UserManagerScript::refresh_UserInternal() {
    logInfo("UM.refresh_UserInternal");
    // The language comes first, so that progress and the listeners of `onUserRefreshed` already
    // meet the right texts.
    LoadLocalization(GetLocalization());
    call_refreshUserProgress();
    onUserRefreshed();
}

void UserManagerScript::call_refreshUserProgress() {
    // Scenes without a game manager have no progress to refresh, and the call does nothing there.
    if (GameManagerScript::instance) GameManagerScript::instance->refreshUserProgress();
}

// Language

std::string UserManagerScript::GetLocalization() const {
    // The player's own setting goes before the account's, and "Automatic" stands in if neither is
    // set. A player without a setting in an account set to "sv" gets "sv".
    const bool isPlayersOwn = HasCurrentPlayerId() && !_cpdata.localeSetting.empty();
    const std::string& setting = isPlayersOwn ? _cpdata.localeSetting : _udata.localeSetting;
    return setting.empty() ? "Automatic" : setting;
}

void UserManagerScript::LoadLocalization(const std::string& localeSetting) {
    logInfo("UM.LoadLocalization - localeSetting = {0}", localeSetting);
    const engine::Ref<LocalizationManager> manager = LocalizationManager::instance;
    if (!manager) return;
    manager->LoadLocaleSetting(localeSetting);
    // Texts already on the screen are updated after the new language is loaded; the other way
    // round they would keep the former one.
    manager->findAllAndUpdateText();
}

// The first-run screens

bool UserManagerScript::OpeningScreenShown() const {
    // Either record is enough: a device that has shown the screen counts for a new account, and an
    // account that has seen it counts on a new device.
    const bool result = _udata.openingScreenShown || lpdata.isOpeningScreenShown;
    logInfo("UM.OpeningScreenShown - User: {0} - Device: {1} - Result: {2}", _udata.openingScreenShown,
            lpdata.isOpeningScreenShown, result);
    return result;
}

bool UserManagerScript::isOnboarding() const {
    const std::string scene = SceneManager::GetActiveScene();
    // Part of the name is enough, so a scene called "OnboardingStart" counts as well; upper and
    // lower case matter.
    const bool result = scene.find("Onboarding") != scene.npos;
    logInfo("UM.isOnboarding - Get: name = {0} - result = {1}", scene, result);
    return result;
}

OnboardingQuorvanManager* UserManagerScript::TryGetOnboardingQuorvanManager() const {
    // Null if there is no manager object or it lacks this component. The spinner calls and
    // `call_ShowStartScene` test for that and then do nothing.
    return onboardingManager ? onboardingManager->get<OnboardingQuorvanManager>() : nullptr;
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
    // During onboarding its manager takes over the change of scene and is also given
    // `force_showStartScene`; elsewhere the start scene is opened directly.
    if (!isInOnboarding)
        OpenMainScene(useLoadingScene);
    else if (auto* onboarding = TryGetOnboardingQuorvanManager())
        onboarding->call_ShowStartScene(useLoadingScene, force_showStartScene);
}

void UserManagerScript::OpenMainScene(bool useLoadingScene) {
    const engine::Ref<GameManagerScript> game = GameManagerScript::instance;
    if (!game) return;
    // The way through the loading scene also passes on a landscape orientation; the direct way
    // leaves the orientation alone.
    if (useLoadingScene)
        game->loadSpecificLevelThroughLoadingScene(game->startSceneName,
                                                   engine::ScreenOrientation::LandscapeLeft);
    else
        SceneManager::LoadScene(game->startSceneName);
}

void UserManagerScript::goToMainMenu() {
    logInfo("UM.goToMainMenu - called");
    // Goes by the loading scene, unlike `logout`, which asks for the start scene directly.
    call_ShowStartScene(true);
}

}  // namespace Kelvaro
