#pragma once

#include "engine/core/Object.h"
#include "engine/midi/MidiEvent.h"

namespace Kelvaro {

class MidiSeqKaraokeScript;

/// A component that makes a song player heard. The player only hands it each event as it falls due;
/// channel, instrument and whether it sounds at all are the add-on's to decide.
class IMidiSeqKaraokeScriptAddon {
public:
    engine::Ref<MidiSeqKaraokeScript> owner;

    virtual ~IMidiSeqKaraokeScriptAddon() = default;

    /// While the player is being created, once it and the add-ons beside it have their owner.
    virtual void AddonAwake() {}
    /// As the scene starts, and only with `kelvaroPlanets`.
    virtual void AddonStart() {}
    /// With `usePauseOnNote`: true stops the song in front of the event. It is asked about the same
    /// event again when the song goes on.
    virtual bool PauseBeforeEvent(int /*trackNr*/, int /*eventNr*/) { return false; }
    /// Not asked by the player; for those who know the add-on.
    virtual bool PauseAfterEvent(int /*trackNr*/, int /*eventNr*/) { return false; }
    /// Meta events too. `ago` is what the output port needs to set it at its own time.
    /// A note that a jump or an end cuts short gets a note off under the number of its note on.
    virtual void SendMidiOut(int trackNr, int eventNr, const engine::MidiEvent& midiEvent, double ago) = 0;
};

}  // namespace Kelvaro
