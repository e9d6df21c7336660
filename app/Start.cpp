/*
 * Connects the local cloud, sets up screen orientation and the app's managers, and only then opens
 * the loading scene, so that its objects find all of this in place.
 */
#include "app/Start.h"

#include "app/DeviceOrientationManager.h"
#include "app/GameManagerScript.h"
#include "app/KelvaroManager.h"
#include "app/SceneManager.h"
#include "backend/KelvaroProject.h"

namespace Kelvaro {

void prepare() {
    engine::Cloud& cloud = engine::cloud();
    cloud.connect(std::make_shared<engine::LocalCloud>(cloud.localFile, Backend::kelvaroProject()));
    Util::DeviceOrientationManager::Init();
    KelvaroManager::OnRuntimeMethodLoad();
}

void start() {
    prepare();
    SceneManagement::SceneManager::LoadScene(GameManagerScript::loadingScene);
}

}  // namespace Kelvaro
