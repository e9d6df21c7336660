/*
 * Loads packaged assets by name and keeps a shared pointer to each one, so they stay in memory
 * until the catalogue is released. A missing name is logged and gives null.
 */
#include "app/helpers/AssetCatalogue.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

namespace Kelvaro {

namespace {

// Shared by songs and texts. The list only keeps assets alive and isn't searched, so asking twice
// for a name loads and remembers it twice.
template <class Asset>
std::shared_ptr<Asset> loadAndRemember(const std::string& name) {
    if (!engine::assets().find(name)) {
        engine::logInfo("Load_TextAsset: MISSING {0}", name);
        return nullptr;
    }
    engine::logInfo("Load_TextAsset: LOADING {0}", name);
    auto asset = Asset::load(name);
    AssetCatalogue::s_catalogueTextAssets.emplace_back(asset);
    return asset;
}

}  // namespace

AssetCatalogue::Song AssetCatalogue::Load_Midi(const std::string& name) {
    return loadAndRemember<engine::MidiSong>(name);
}

AssetCatalogue::Text AssetCatalogue::Load_TextAsset(const std::string& name) {
    return loadAndRemember<TextAsset>(name);
}

AssetCatalogue::Clip AssetCatalogue::Load_AudioClip(const std::string& name) {
    if (engine::assets().find(name)) return s_catalogueAudioClips.emplace_back(engine::AudioClip::load(name));
    engine::logInfo("Load_Audioclip: MISSING {0}", name);
    return nullptr;
}

AssetCatalogue::Text AssetCatalogue::GetTextAsset(const std::string& assetPath,
                                                  const std::string& fallbackAssetPath) {
    const Text text = Load_TextAsset(assetPath);
    // The fallback is tried only if the first text is missing and a fallback was named; otherwise
    // the first result is returned, even if null.
    return text || fallbackAssetPath.empty() ? text : Load_TextAsset(fallbackAssetPath);
}

// Lets go of the catalogue's own pointers only; an asset that someone else still holds lives on.
void AssetCatalogue::ReleaseCatalogueTextAssets() {
    s_catalogueTextAssets.clear();
    ReleaseCatalogueAudioClips();
}

}  // namespace Kelvaro
