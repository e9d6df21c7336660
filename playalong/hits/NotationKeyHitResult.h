#pragma once

#include <string_view>

#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "notation/nodes/Note.h"

namespace Kelvaro::Notation {

class NotationController;

/// What one key is worth against the next note of the hit window. It changes no note's status.
struct NotationKeyHitResult {
    /// In place of a key: whichever note is next is right.
    static constexpr int anyKey = -1;

    bool success = false;
    bool noteKeyValidated = false;  // the key was compared with the note's
    Ref<Note> note;                 // none where the window holds none
    std::string_view description;

    static NotationKeyHitResult NotationHit(const NotationController* nc, const MidiSeqKaraokeScript& player,
                                            int trackNr, int noteKey, bool allowAllOct);
    /// The same against that note.
    static NotationKeyHitResult NoteHit(Note* note, const MidiSeqKaraokeScript& player, int trackNr,
                                        int noteKey, bool allowAllOct);
};

}  // namespace Kelvaro::Notation
