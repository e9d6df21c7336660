#pragma once

#include <memory>

#include "engine/core/Object.h"
#include "engine/midi/MidiSong.h"

namespace Kelvaro {

class MidiSeqKaraokeScript;

/// The musicians of a map. The first one's player plays the map's song again and again, and the k-th of
/// them takes up the instrument of track k; only their tracks are heard.
class MapBand {
public:
    /// False, and nothing happens, without a song or a musician to play it.
    bool start(const std::shared_ptr<engine::MidiSong>& song);
    /// None of these does anything to a band that wasn't started.
    void setMuted(bool isMuted);
    void pause();
    /// After `pause`, and nothing otherwise.
    void resume();

private:
    engine::Ref<MidiSeqKaraokeScript> player_;
};

}  // namespace Kelvaro
