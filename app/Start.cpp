#include "app/Start.h"

#include "app/DeviceOrientationManager.h"
#include "app/GameManagerScript.h"
#include "app/KelvaroManager.h"
#include "app/SceneManager.h"

namespace Kelvaro {

void prepare() {
    Util::DeviceOrientationManager::Init();
    KelvaroManager::OnRuntimeMethodLoad();
}

void start() {
    prepare();
    SceneManagement::SceneManager::LoadScene(GameManagerScript::loadingScene);
}

}  // namespace Kelvaro
