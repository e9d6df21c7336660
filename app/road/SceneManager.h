#pragma once

#include <memory>
#include <string>

#include "engine/scene/Scenes.h"

namespace Kelvaro::SceneManagement {

/// Through here go all scene changes of the app.
struct SceneManager {
    static std::shared_ptr<engine::SceneLoad> LoadScene(const std::string& sceneName,
                                                        engine::LoadMode mode = engine::LoadMode::Single);
    static std::shared_ptr<engine::SceneLoad> LoadSceneAsync(
        const std::string& sceneName, engine::LoadMode mode = engine::LoadMode::Single);
    static void UnloadSceneAsync(const std::string& sceneName);
    /// Its name.
    static std::string GetActiveScene();
};

}  // namespace Kelvaro::SceneManagement
