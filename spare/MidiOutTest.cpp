#include "engine/midi/Midi.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// For a button that tries whether MIDI is heard.
class MidiOutTest : public engine::Component {
public:
    /// A middle C that is never let go.
    void PlayNote() { engine::midi().out.noteOn(60, 80, 0, engine::MidiOut::atOnce); }

    OPERATIONS(PlayNote)
};

REGISTER(MidiOutTest);

}  // namespace Kelvaro
