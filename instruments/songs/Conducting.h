#pragma once

#include "engine/midi/MidiEvent.h"

namespace Kelvaro {

/// Tempo, time signature and key, as they hold at one place in a song.
struct Conducting {
    float tempo = 120;  // quarter notes a minute
    int timeSignatureNumerator = 4, timeSignatureDenominator = 4;
    int keySharpsFlats = 0, keyMajorMinor = 0;

    /// Takes over what the event changes; false for an event of any other kind.
    bool follow(const engine::MidiEvent& event);
};

}  // namespace Kelvaro
