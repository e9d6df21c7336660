/*
 * Reads the services' keys from the settings and picks the one for the running product.
 */
#include "app/outside/KelvaroServiceSettingsSO.h"

#include "app/startup/KelvaroManager.h"
#include "engine/assets/Assets.h"

namespace Kelvaro {

REGISTER(KelvaroServiceSettingsSO);

const KelvaroServiceSettingsSO& KelvaroServiceSettingsSO::get() {
    return dynamic_cast<KelvaroServiceSettingsSO&>(
        engine::assets().content("Settings/KelvaroServiceSettings.json"));
}

const std::string& KelvaroServiceSettingsSO::amplitudeKey() const {
    // Reading is asked first and wins if both flags are set; with neither, it's the music key.
    if (KelvaroManager::InAppFablink) return amplitudeKeyReading;
    return KelvaroManager::InAppTovikKaraoke ? amplitudeKeyKaraoke : amplitudeKeyMusic;
}

}  // namespace Kelvaro
