#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/midi/MidiSong.h"
#include "shared/TextAsset.h"

namespace Kelvaro {

/// Packaged songs, pages and sounds that a game asks for by address. Each is remembered until the loading
/// scene releases them all. None, and a line in the log, for an address at which there is nothing.
struct AssetCatalogue {
    using Song = std::shared_ptr<engine::MidiSong>;
    using Text = std::shared_ptr<TextAsset>;
    using Clip = std::shared_ptr<engine::AudioClip>;

    static inline std::vector<std::variant<Song, Text>> s_catalogueTextAssets;
    static inline std::vector<Clip> s_catalogueAudioClips;

    static Song Load_Midi(const std::string& name);
    static Text Load_TextAsset(const std::string& name);
    static Clip Load_AudioClip(const std::string& name);
    static Text GetTextAsset(const std::string& assetPath, const std::string& fallbackAssetPath);

    /// And the sounds.
    static void ReleaseCatalogueTextAssets();
    static void ReleaseCatalogueAudioClips() { s_catalogueAudioClips.clear(); }
};

}  // namespace Kelvaro
