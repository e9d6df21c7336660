#pragma once

#include "engine/scene/Component.h"
#include "instruments/songs/IMidiSeqKaraokeScriptAddon.h"

namespace Kelvaro {

/// Sends a song player's events to the output port, on the channels that the player's settings ask
/// for. Instruments come from `instrumentTrack` alone, never from the song's program changes.
class PlainMidiAddon : public engine::Component, public IMidiSeqKaraokeScriptAddon {
public:
    void SendMidiOut(int trackNr, int eventNr, const engine::MidiEvent& midiEvent, double ago) override;
    /// Where an event of that track is heard; -1 where no channel is left for it.
    int channelOf(int trackNr, const engine::MidiEvent& midiEvent) const;

protected:
    /// What is to be heard, on its channel.
    virtual void send(int trackNr, engine::ShortMessage message, double ago);
};

}  // namespace Kelvaro
