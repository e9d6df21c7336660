#pragma once

#include <bitset>
#include <map>

#include "engine/scene/Component.h"
#include "instruments/songs/IMidiSeqKaraokeScriptAddon.h"

namespace Kelvaro {

/// Sends a song player's events to the output port, on the channels that the player's settings ask
/// for. Instruments come from `instrumentTrack` alone, never from the song's program changes. Wherever a
/// track joins in, its channel is set as if the song had been heard from its start.
class PlainMidiAddon : public engine::Component, public IMidiSeqKaraokeScriptAddon {
public:
    void AddonAwake() override;
    void SendMidiOut(int trackNr, int eventNr, const engine::MidiEvent& midiEvent, double ago) override;
    /// Where an event of that track is heard; -1 where no channel is left for it.
    int channelOf(int trackNr, const engine::MidiEvent& midiEvent) const;

protected:
    /// What is to be heard, on its channel.
    virtual void send(int trackNr, engine::ShortMessage message, double ago);

private:
    struct Followed {
        int nextEvent = 0;
        std::bitset<engine::midiChannelCount> channelsSet;  // since the track has joined in
    };

    void setChannel(int channel, int trackNr, const engine::MidiEvent& next, double ago);
    bool shareChannel(int trackNr, const engine::MidiEvent& event, int otherTrackNr,
                      const engine::MidiEvent& other) const;

    std::map<int, Followed> followed_;  // by track
};

}  // namespace Kelvaro
