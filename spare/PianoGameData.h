#pragma once

#include "engine/midi/MidiSong.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// The songs of a piano game's scene.
class PianoGameData : public engine::Component {
public:
    std::shared_ptr<engine::MidiSong> mainMidiFile, backgroundMidiFile;

    FIELDS(mainMidiFile, backgroundMidiFile)
};

}  // namespace Kelvaro
