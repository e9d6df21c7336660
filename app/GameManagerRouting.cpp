// The road between scenes: the part of `GameManagerScript` that takes the person from one to the next.

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/Refusal.h"
#include "app/road/SceneManager.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
#include "courses/content/LevelKinds.h"
#include "engine/core/Log.h"

namespace Kelvaro {

using SceneManagement::SceneManager;
using Util::DeviceOrientationManager;

const char* const GameManagerScript::loadingScene =
    KelvaroManager::InAppTovikKaraoke ? "KVX_LoadingScene" : "LoadingScene";

// Replaces the chosen level, and drops a destination left over from an earlier call, since
// `goToSelectedLevel` would prefer that one to the level.
void GameManagerScript::visit(LevelVisit next) {
    visit_ = std::move(next);
    // Whoever is on the way elsewhere still gets there.
    if (!engine::scenes().isLeaving()) goToSpecificLevel.clear();
}

// Works in two passes. The first, with false, notes the current scene and leaves for the loading
// scene. The second, with true, turns the screen and loads the real destination.
void GameManagerScript::goToSelectedLevel(bool previousSceneIsLoadingScene) {
    if (!previousSceneIsLoadingScene) {
        const std::string from = SceneManager::GetActiveScene();
        // The loading scene is never noted as the place to return to, or a failed load could lead
        // back onto it.
        if (from != loadingScene) sceneBefore_ = from;
        SceneManager::LoadScene(loadingScene);
        return;
    }
    checkScreenRotation();
    // Moves the orientation of the previous opening into `orientationBefore_`, for `goBack` to
    // restore. After a portrait scene, opening a landscape one leaves portrait there and landscape
    // in `openedOrientation_`.
    orientationBefore_ = std::exchange(openedOrientation_, screenOrientation);
    if (!goToSpecificLevel.empty()) {
        loadingKey = nullptr;
        // Emptied while being read, so that the next pass opens the selected level again. This
        // branch returns before the level start is logged, as no level begins.
        loadHeldBack(std::exchange(goToSpecificLevel, {}));
        return;
    }
    logSkillLevel("Starting Skill Level", 0);
    const std::string fault = kelvaroLevel ? kelvaroLevel->fault : "", scene = sceneOfSelectedLevel();
    // A level with a fault is not tried even if it has a scene. `goBack` then gets a description
    // instead of a scene name, which only the log uses as such.
    if (!fault.empty() || scene.empty())
        goBack("a level without a scene", fault);
    else
        run(goBackIfItFails(SceneManager::LoadSceneAsync(scene)));
}

void GameManagerScript::loadSpecificLevelThroughLoadingScene(const std::string& newSpecificLevel,
                                                             ScreenOrientation setScreenOrientation, bool) {
    // Both members must be set before the call, because the second pass reads them once the
    // loading scene is there.
    screenOrientation = setScreenOrientation;
    goToSpecificLevel = newSpecificLevel;
    goToSelectedLevel();
}

void GameManagerScript::loadAdditiveScene(const std::string& sceneName, bool) {
    if (!_debugSkillGameSkipAdditiveScene)
        SceneManager::LoadSceneAsync(sceneName, engine::LoadMode::Additive);
}

// The scene that belongs to the kind of level wins over the one the level names. The level's own
// counts only where its kind has none, and a jam looks at neither.
std::string GameManagerScript::sceneOfSelectedLevel() const {
    if (selectedSkillGametype == LevelTypeEnum::typeJam) return jamSceneName;
    const std::string own = kelvaroLevel ? kelvaroLevel->scene : "",
                      usual(kindOf(selectedSkillGametype).scene);
    if (usual.empty()) return own;
    if (!own.empty() && own != usual)
        engine::logWarning("{0} names the scene {1}, but levels of its kind are played in {2}",
                           kelvaroLevel->path(), own, usual);
    return usual;
}

void GameManagerScript::checkScreenRotation() {
    engine::Device& device = engine::device();
    // With automatic rotation the device may still turn, but only within landscape or within
    // portrait. An orientation that is neither leaves the device as it is.
    if (!useAutoRote) {
        if (device.orientation() != screenOrientation) device.setOrientation(screenOrientation);
    } else if (engine::isLandscape(screenOrientation)) {
        device.allowRotations(false, false, true, true);
        DeviceOrientationManager::ForceOrientationLandscape(ScreenOrientation::AutoRotation);
    } else if (engine::isPortrait(screenOrientation)) {
        device.allowRotations(true, true, false, false);
        DeviceOrientationManager::ForceOrientationPortrait(ScreenOrientation::AutoRotation);
    }
}

void GameManagerScript::loadHeldBack(const std::string& sceneName) {
    constexpr float delay = 1;  // seconds, in which the loading picture is seen
    op = SceneManager::LoadSceneAsync(sceneName);
    // The scene may load but not appear until the delay has passed. The watch for failure runs
    // beside the delay, so a broken scene is noticed without waiting for it.
    op->allowActivation = false;
    run(ProceedToSelectedLevelAfterDelay(delay));
    run(goBackIfItFails(op));
}

engine::Routine GameManagerScript::ProceedToSelectedLevelAfterDelay(float delay) {
    // Keeps its own hold on the load, because `goBack` may put another into `op` during the delay.
    // Reading `op` afterwards would release the wrong scene early.
    const std::shared_ptr<engine::SceneLoad> load = op;
    co_await engine::seconds(delay);
    load->allowActivation = true;
}

engine::Routine GameManagerScript::goBackIfItFails(std::shared_ptr<engine::SceneLoad> load) {
    co_await engine::until([&] { return load->isDone || load->hasFailed; });
    if (load->hasFailed) goBack(load->scene, load->fault);
}

/// Nobody is left on the loading screen: back to where the person came from, else to the start screen.
void GameManagerScript::goBack(const std::string& failedScene, const std::string& why) {
    // Emptied so that a failing return can't choose the same scene again. If "Map" was to be
    // returned to and fails as well, the next round turns to the start scene. If that fails too,
    // target and failed scene are the same and the attempts end.
    const std::string before = std::exchange(sceneBefore_, {});
    const bool canReturn = before != failedScene && engine::scenes().exists(before);
    const std::string target = canReturn ? before : startSceneName;
    if (target == failedScene) {
        engine::logError("GM.goToSelectedLevel - Can't open {0}, and there is nowhere to go back to", target);
        return refuse(why, AfterRefusal::Nowhere);
    }
    engine::logError("GM.goToSelectedLevel - Can't open {0}, going back to {1}", failedScene, target);
    // Must come before `checkScreenRotation`, which turns the screen to whatever
    // `screenOrientation` holds.
    screenOrientation = openedOrientation_ = orientationBefore_;
    checkScreenRotation();
    loadHeldBack(target);
    // By now `op` is the load of the return, set by `loadHeldBack`, so the reason is told over the
    // scene the person ends up in.
    if (!why.empty()) run(tellOnceBack(op, why));
}

engine::Routine GameManagerScript::tellOnceBack(std::shared_ptr<engine::SceneLoad> load, std::string why) {
    co_await engine::until([&] { return load->isDone || load->hasFailed; });
    // If the return has failed too, nothing is told here, as `goBack` is already dealing with that
    // load.
    if (load->isDone) refuse(why, AfterRefusal::StaysHere);
}

}  // namespace Kelvaro
