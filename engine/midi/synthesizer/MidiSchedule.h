#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <optional>

#include "engine/midi/ShortMessage.h"

namespace engine {

/// Gives messages their times so that none overtakes one that it depends on: a note off that came
/// before its note on would leave the note sounding for good.
class MidiSchedule {
public:
    /// The synthesizer has each channel twice: for songs, and that many further on for fingers.
    static constexpr int fingerLane = midiChannelCount;
    static constexpr int channelCount = 2 * midiChannelCount;

    /// The sample at which it takes effect, `wanted` or later; none where it would change nothing.
    std::optional<std::int64_t> place(const ShortMessage& message, std::int64_t wanted);

    /// It lets go of something or takes something back, and so does nothing to a new synthesizer.
    static bool onlyEnds(const ShortMessage& message);

private:
    /// The times of the last messages.
    struct Channel {
        std::int64_t any = 0, whole = 0;
        std::array<std::int64_t, 128> keys{};
        std::bitset<128> isDown;
    };

    std::array<Channel, channelCount> channels_;
};

}  // namespace engine
