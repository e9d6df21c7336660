#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Object.h"
#include "shared/IMidiCharacterScript.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

/// Written notes, at which a song may be asked to wait. Each says whether the note of that event has
/// such a mark, and takes it away.
class INotePauses {
public:
    virtual ~INotePauses() = default;

    virtual bool takePauseBefore(int trackNr, int eventNr) = 0;
    virtual bool takePauseAfter(int trackNr, int eventNr) = 0;
};

/// What a song's add-on knows of whoever plays a track. `CharacterScript` is the one that is seen.
class Musician : public SharedInterfaces::IMidiCharacterScript {
public:
    int charNr = 0;  // of the mascot, and the channel on which a finger plays it
    KelvaroCharacterInstruments currentActiveInstrumentName = KelvaroCharacterInstruments::Clap;
    int adjustInstrumentNotes = 0;     // semitones added to each note
    float adjustInstrumentVolume = 1;  // added to each velocity
    bool characterIsSelected = false;  // the child plays in its place, outside piano games
    bool pianoSkillGame = false;
    int pianoSkillGameNotesPlayedByInstructor = 0, pianoSkillGameNotesPlayedByUser = 0;
    engine::Ref<INotePauses> notationController;

    /// Without `force` the one that it holds changes nothing.
    virtual void changeToInstrument(KelvaroCharacterInstruments instrument, bool force) = 0;

    float& adjInstrumentVolume() override { return adjustInstrumentVolume; }
    int& adjInstrumentNotes() override { return adjustInstrumentNotes; }

    FIELDS(charNr, currentActiveInstrumentName, adjustInstrumentNotes, adjustInstrumentVolume,
           characterIsSelected, pianoSkillGame)
};

}  // namespace Kelvaro
