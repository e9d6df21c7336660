#pragma once

#include <set>
#include <string>

#include "engine/core/Service.h"
#include "engine/midi/MidiOut.h"
#include "engine/midi/MidiRouter.h"

namespace engine {

/// Where whoever plays a song tells its beats, and whoever clicks or nods along hears of them.
struct TimeKeeper {
    /// The beat of the bar from 1, the beats of a bar, and the note value of a beat.
    Event<int, int, int> onBeat;
    /// Of the beat that is being told: as `ago` of a click, it sets that exactly among the song's notes.
    double beatAgo = 0;
    /// Velocities for a metronome: of a bar's first beat, and of the others.
    int downBeatVolume = 127, upBeatVolume = 100;
};

/// What all who make music share.
class Midi : public Service<Midi> {
public:
    MidiOut out;
    MidiRouter router{out};
    TimeKeeper timeKeeper;
    /// The MIDI keyboards whose key is being told of. What is played for it doesn't go back to them.
    std::set<std::string> playedOn;
};

inline Midi& midi() { return Midi::current(); }

}  // namespace engine
