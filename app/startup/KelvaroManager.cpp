/*
 * Prepares the app before its first scene: resets the service flags, sets the frame rate and makes
 * the lasting game and user managers from templates in the run settings. OnRuntimeMethodLoad runs
 * these steps in order and hands over null where the settings aren't found, which
 * InstantiateKelvaro turns into an exception. Apart from that, a KelvaroManager placed in a scene
 * keeps itself as the single instance.
 */
#include "app/startup/KelvaroManager.h"

#include "app/GameManagerScript.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logInfo;

REGISTER(KelvaroManager);

void KelvaroManager::OnRuntimeMethodLoad() {
    constexpr const char* settings = "Settings/KelvaroRunSettings.json";
    logInfo("KelvaroManager - OnRuntimeMethodLoad");
    InitializeOnEnterPlayModeGameMethod();
    InstantiateKelvaro(
        engine::assets().find(settings) ? engine::assets().content<KelvaroRunSettingsSO>(settings) : nullptr);
}

void KelvaroManager::InitializeOnEnterPlayModeGameMethod() {
    logInfo("KelvaroManager - InitializeOnEnterPlayModeGameMethod");
    EnableFirebaseAnalyticsModule = true;
    EnableFirebaseMessagingModule = false;
    logInfo("KelvaroManager - Device - Entering PlayMode");
}

// Checks both templates before making anything, so a failure leaves no half-made pair behind.
void KelvaroManager::InstantiateKelvaro(const KelvaroRunSettingsSO* runSettings) {
    if (!runSettings || !runSettings->gameManager || !runSettings->userManager)
        throw std::runtime_error("KelvaroManager.InstantiateKelvaro - Missing RunSettings");
    logInfo("KelvaroManager.InstantiateKelvaro - Begin");
    SetDefaultFrameRate();
    engine::World& world = engine::world();
    // A game manager that already exists means that the pair is left alone, so a second call makes
    // no duplicates.
    if (!world.findByTag("GameManager")) {
        engine::SceneObject& gameManager = runSettings->gameManager->make();
        DontDestroyOnLoad(gameManager);
        // A user manager already in the world is reused, and both objects are kept across scenes
        // because they refer to each other's data.
        engine::SceneObject* userManager = world.findByTag("UserManager");
        if (!userManager) userManager = &runSettings->userManager->make();
        DontDestroyOnLoad(*userManager);
        // StartKelvaroGame follows this link without a check.
        gameManager.get<GameManagerScript>()->userManagerScript = userManager->get<UserManagerScript>();
    }
    logInfo("KelvaroManager.InstantiateKelvaro - End");
}

bool KelvaroManager::CanSupport120Fps(bool debug) {
    bool supported = false;
    auto look = [&](const char* kind, const engine::DisplayMode& mode) {
        if (debug)
            logInfo("KelvaroManager - CanSupport120Fps - {0}: {1}x{2} : {3}", kind, mode.width, mode.height,
                    mode.refreshRate);
        supported |= mode.refreshRate >= 120;
    };
    for (const engine::DisplayMode& mode : engine::device().displayModes) look("Resolution", mode);
    // The current mode is looked at besides the list, so it counts even if the list is empty or
    // lacks it.
    look("CurrentResolution", engine::device().displayMode);
    if (debug) logInfo("KelvaroManager - CanSupport120Fps - Supported: {0}", supported);
    return supported;
}

void KelvaroManager::SetDefaultFrameRate() {
    engine::Device& device = engine::device();
    const int target = CanSupport120Fps(true) && Allow120Fps(false) ? 120 : 60;
    logInfo("KelvaroManager - SetDefaultFrameRate - default = {0}", target);
    logInfo("KelvaroManager - SetDefaultFrameRate - OLD target = {0}", device.targetFrameRate);
    device.targetFrameRate = target;
    logInfo("KelvaroManager - SetDefaultFrameRate - NEW target = {0}", target);
    // The fixed step follows the slower of target and screen. With a target of 120 and a current
    // mode of 60 Hz, wanted is 60 and the step 1/60 s; at 120 Hz it is 1/120 s.
    const int wanted = std::min(target, device.displayMode.refreshRate);
    logInfo("KelvaroManager - SetDefaultFrameRate - wanted = {0}", wanted);
    engine::Time::fixedDelta = 1 / float(wanted);
    logInfo("KelvaroManager - SetDefaultFrameRate - current = {0}", device.displayMode.refreshRate);
}

void KelvaroManager::DontDestroyOnLoad(engine::SceneObject& target) { engine::world().keep(target); }

void KelvaroManager::onCreate() {
    // A later copy must return before the lines below, or it would replace the first instance and
    // have its own object kept.
    if (instance) {
        earlyDestroy = true;
        engine::world().destroy(*this);
        return;
    }
    instance = this;
    DontDestroyOnLoad(object());
}

}  // namespace Kelvaro
