/*
 * Sorts messages into events for notes and pedals that go down or up, and drops all others.
 */
#include "engine/midi/MidiSplitter.h"

#include <algorithm>

namespace engine {

void MidiSplitter::take(const ShortMessage& message) {
    using MidiController::pedals;
    constexpr int halfDown = 64;
    if (message.isNoteOn()) return onNoteOn(message.data1, message.data2, message.channel);
    if (message.isNoteOff()) return onNoteOff(message.data1, message.data2, message.channel);
    // The place in `pedals` becomes the `MidiPedal`, so both must keep the same order.
    const int* pedal = std::ranges::find(pedals, message.data1);
    if (message.command != MidiCommand::ControlChange || pedal == std::end(pedals)) return;
    // A pedal value of 64 is on, 63 is off.
    auto& event = message.data2 >= halfDown ? onPedalOn : onPedalOff;
    event(MidiPedal(pedal - pedals), message.data2, message.channel);
}

}  // namespace engine
