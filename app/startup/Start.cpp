#include "app/startup/Start.h"

#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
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
