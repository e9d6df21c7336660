#include "app/Start.h"

#include "app/DeviceOrientationManager.h"
#include "app/KelvaroManager.h"
#include "app/SceneManager.h"

namespace Kelvaro {

void start() {
    Util::DeviceOrientationManager::Init();
    KelvaroManager::OnRuntimeMethodLoad();
    SceneManagement::SceneManager::LoadScene(KelvaroManager::InAppTovikKaraoke ? "KVX_LoadingScene"
                                                                               : "LoadingScene");
}

}  // namespace Kelvaro
