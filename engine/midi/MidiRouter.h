#pragma once

#include <array>

#include "engine/core/Object.h"
#include "engine/midi/ShortMessage.h"

namespace engine {

class MidiOut;

/// Shares the sixteen channels among the tracks of all who play at once. A sender is known from its
/// first question on, and its channels are free again when it is destroyed.
class MidiRouter {
public:
    explicit MidiRouter(MidiOut& out) : out_(out) {}

    /// The channel that the track has, or a free one that it has from now on; -1 where none is left.
    /// Never the percussion channel, and channel 0, on which fingers play, only as the last.
    int channelOf(const Object& sender, int track);
    void freeTrack(const Object& sender, int track);
    void freeAllTracks(const Object& sender);
    /// Sends a program change where the channel has another program.
    void setProgram(int channel, int program);
    /// Sends the program of each channel in use again.
    void refreshAll();
    /// Frees all channels.
    void reset() { routes_ = {}; }

private:
    struct Route {
        ObjectHandle sender;
        int track = 0;
        bool operator==(const Route&) const = default;
    };

    MidiOut& out_;
    std::array<Route, midiChannelCount> routes_;
};

}  // namespace engine
