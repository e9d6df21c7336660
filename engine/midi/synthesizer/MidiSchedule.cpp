/*
 * Delays a message only as far as its channel's earlier messages demand: a note waits for the last
 * message of its key and the last for the whole channel, anything else for all before it.
 */
#include "engine/midi/synthesizer/MidiSchedule.h"

#include <algorithm>

namespace engine {

std::optional<std::int64_t> MidiSchedule::place(const ShortMessage& message, std::int64_t wanted) {
    Channel& channel = channels_[std::size_t(message.channel)];
    if (!message.isNoteOn() && !message.isNoteOff())
        return channel.whole = channel.any = std::max(wanted, channel.any);

    const auto key = std::size_t(message.data1);
    // Players tidy up with a note off for each key of each channel.
    if (message.isNoteOff() && !channel.isDown[key]) return std::nullopt;
    channel.isDown[key] = message.isNoteOn();
    // After a pedal at 1000 and key 60 at 1200, key 62 wanted at 900 gets 1000: keys don't wait
    // for each other.
    const std::int64_t time = channel.keys[key] = std::max({wanted, channel.whole, channel.keys[key]});
    channel.any = std::max(channel.any, time);
    return time;
}

bool MidiSchedule::onlyEnds(const ShortMessage& message) {
    if (message.command != MidiCommand::ControlChange) return message.isNoteOff();
    return message.data1 >= MidiController::allSoundOff ||
           (message.data2 == 0 && std::ranges::count(MidiController::pedals, message.data1) > 0);
}

}  // namespace engine
