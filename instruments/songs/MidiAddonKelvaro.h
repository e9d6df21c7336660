#pragma once

#include "instruments/songs/Musician.h"
#include "instruments/songs/PlainMidiAddon.h"

namespace Kelvaro {

/// The add-on of the musicians. Each note is shifted and balanced as the musician of its track wants
/// it, who strums as it is heard; and the song waits where a written note asks for that.
class MidiAddonKelvaro : public PlainMidiAddon {
public:
    engine::Ref<Musician> characterScript;         // above it, if any; plays the tracks that nobody else has
    engine::Ref<Musician> currentCharacterScript;  // whose the last event was

    void AddonAwake() override;
    bool PauseBeforeEvent(int trackNr, int eventNr) override;
    bool PauseAfterEvent(int trackNr, int eventNr) override;

protected:
    void send(int trackNr, engine::ShortMessage message, double ago) override;

private:
    INotePauses* notation() const;
    bool pauseIf(bool isMarked);
    Musician* musicianOf(int trackNr) const;
    void strike(Musician& musician, engine::ShortMessage note, double ago);
};

}  // namespace Kelvaro
