/*
 * Gives each pair of a sender and a track a MIDI channel of its own, with the channel as the index
 * into `routes_`. A channel is free when its sender is no longer alive, which also covers routes
 * that were emptied. Programs are kept by the `MidiOut`, not here.
 */
#include "engine/midi/MidiRouter.h"

#include <algorithm>

#include "engine/midi/MidiOut.h"

namespace engine {

int MidiRouter::channelOf(const Object& sender, int track) {
    const Route wanted{sender.handle(), track};
    if (const auto found = std::ranges::find(routes_, wanted); found != routes_.end())
        return int(found - routes_.begin());
    for (int i = 1; i <= midiChannelCount; ++i) {
        // 1 to 15 come first, then 16 % 16 gives channel 0.
        const int channel = i % midiChannelCount;
        if (channel == percussionChannel || routes_[channel].sender.isAlive()) continue;
        routes_[channel] = wanted;
        return channel;
    }
    return -1;
}

void MidiRouter::freeTrack(const Object& sender, int track) {
    std::ranges::replace(routes_, Route{sender.handle(), track}, Route());
}

void MidiRouter::freeAllTracks(const Object& sender) {
    std::ranges::replace(routes_, sender.handle(), Route(), &Route::sender);
}

void MidiRouter::setProgram(int channel, int program) {
    // The -1 of `channelOf()` ends here too: without a channel nothing is sent.
    const bool isMelodic = channel >= 0 && channel < midiChannelCount && channel != percussionChannel;
    if (isMelodic && out_.programOf(channel) != program) out_.programChange(program, channel);
}

void MidiRouter::refreshAll() {
    // Sent even though the program is unchanged, which `setProgram()` would leave out.
    for (int channel = 0; channel < midiChannelCount; ++channel)
        if (routes_[channel].sender.isAlive()) out_.programChange(out_.programOf(channel), channel);
}

}  // namespace engine
