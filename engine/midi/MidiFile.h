#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/midi/MidiEvent.h"

namespace engine {

/// Bytes of which no song can be made.
struct MidiError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A song as a Standard MIDI File holds it.
struct MidiFile {
    int ticksPerQuarter = 480;
    std::vector<MidiTrack> tracks;

    /// Formats 0 and 1. Of a track that is cut short or damaged it gives what comes before the
    /// damage, and it leaves out tempos and time signatures that can't be played. Every track has
    /// exactly one end-of-track event, its last. Throws a `MidiError` where it isn't such a file,
    /// or one that would last for hours.
    static MidiFile read(std::string_view bytes);

    /// In format 1. The events of a track may stand in any order, with only their absolute times set:
    /// they are written by time, meta events first, otherwise as they stand. Each track ends with
    /// its last event, or with its end-of-track event where that is later.
    std::string write() const;

    /// Until the last track ends, with all changes of tempo.
    double seconds() const;
};

}  // namespace engine
