/*
 * Finds a packaged song through the assets and keeps only its path; its bytes are asked for at
 * each call.
 */
#include "engine/midi/MidiSong.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

namespace engine {

std::shared_ptr<MidiSong> MidiSong::load(const std::string& path) {
    return assets().shared<MidiSong>(path, [&]() -> std::shared_ptr<MidiSong> {
        if (assets().find(path)) return std::shared_ptr<MidiSong>(new MidiSong(path));
        logError("There is no song {0}", path);
        return nullptr;
    });
}

std::string MidiSong::name() const {
    const std::string file = std::filesystem::path(path_).filename();
    // Cut at the first dot: "twinkle-twinkle.mid.bytes" gives "twinkle-twinkle". A name without a
    // dot stays whole.
    return file.substr(0, file.find('.'));
}

// A file that can't be read gives no bytes.
std::string MidiSong::bytes() const { return assets().text(path_).value_or(""); }

}  // namespace engine
