/*
 * Hands scene changes and the question for the active scene straight to the engine, and keeps no
 * state itself. Both ways of loading return the engine's `SceneLoad`, while unloading returns
 * nothing to wait for.
 */
#include "app/road/SceneManager.h"

namespace Kelvaro::SceneManagement {

using engine::LoadMode;
using engine::SceneLoad;

std::shared_ptr<SceneLoad> SceneManager::LoadScene(const std::string& sceneName, LoadMode mode) {
    return engine::scenes().load(sceneName, mode);
}

std::shared_ptr<SceneLoad> SceneManager::LoadSceneAsync(const std::string& sceneName, LoadMode mode) {
    return engine::scenes().loadAsync(sceneName, mode);
}

void SceneManager::UnloadSceneAsync(const std::string& sceneName) { engine::scenes().unload(sceneName); }

std::string SceneManager::GetActiveScene() { return engine::scenes().activeName(); }

}  // namespace Kelvaro::SceneManagement
