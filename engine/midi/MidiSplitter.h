#pragma once

#include "engine/core/Event.h"
#include "engine/midi/ShortMessage.h"

namespace engine {

/// In the order of `MidiController::pedals`.
enum class MidiPedal { Sustain, Sostenuto, Soft };

/// Sorts the messages of a port into keys and pedals.
class MidiSplitter {
public:
    void take(const ShortMessage& message);

    /// Note, velocity and channel.
    Event<int, int, int> onNoteOn, onNoteOff;
    /// With its value and channel.
    Event<MidiPedal, int, int> onPedalOn, onPedalOff;
};

}  // namespace engine
