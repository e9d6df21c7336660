#include "accounts/onboarding/OnboardingQuorvanManager.h"

#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(OnboardingQuorvanManager);

void OnboardingQuorvanManager::call_ShowStartScene(bool useLoadingScene, bool force_showStartScene) {
    if (!force_showStartScene) {
        engine::logInfo("OnboardingQuorvanManager.call_ShowStartScene - on Onboarding - return?");
        return goToLastScreen();
    }
    engine::logInfo(
        "OnboardingQuorvanManager.call_ShowStartScene - on Onboarding - but forcing showStartScene - no "
        "return");
    if (UserManagerScript::instance) UserManagerScript::instance->OpenMainScene(useLoadingScene);
}

void OnboardingQuorvanManager::goToLastScreen() {
    if (showingScreenNr + 1 >= std::ssize(screens)) return;
    screens[std::size_t(showingScreenNr)]->hide();
    screens[std::size_t(++showingScreenNr)]->show();
}

void OnboardingQuorvanManager::ShowSpinner() {
    if (spinner) spinner->show();
}

void OnboardingQuorvanManager::DismissSpinner() {
    if (spinner) spinner->hide();
}

}  // namespace Kelvaro
