#include "app/startup/Start.h"

#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
#include "backend/KelvaroProject.h"
#include "engine/assets/Assets.h"
#include "engine/cloud/ConnectCloud.h"

namespace Kelvaro {

void prepare() {
    const auto cloudSettings = engine::CloudSettings::read(engine::assets().folder() / Backend::settingsFile);
    engine::connectCloud(cloudSettings, Backend::kelvaroProject());
    Util::DeviceOrientationManager::Init();
    KelvaroManager::OnRuntimeMethodLoad();
}

void start() {
    prepare();
    SceneManagement::SceneManager::LoadScene(GameManagerScript::loadingScene);
}

}  // namespace Kelvaro
