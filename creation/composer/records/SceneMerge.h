#pragma once

#include "creation/composer/records/KelvaroUserPerformScene.h"

namespace Kelvaro {

// Scenes as devices tell each other of them: in range, with four clips, `Perform::nobody` on empty positions,
// and the tune's id.

/// `present` with what has changed from `before` to `after`: single values, drum boxes and notes, so that
/// what others have changed meanwhile stays. Doing it twice changes no more. Another tune takes the place of
/// the whole; changes to one that is no longer there change nothing.
KelvaroUserPerformScene withChanges(KelvaroUserPerformScene present, KelvaroUserPerformScene before,
                                    KelvaroUserPerformScene after);
/// `present` with what was taken away from `before` to `after`. Musicians who have left get it where they
/// stand again, or else come back themselves, to a free place if another has theirs.
KelvaroUserPerformScene withBack(const KelvaroUserPerformScene& present, KelvaroUserPerformScene before,
                                 KelvaroUserPerformScene after);

/// `present` without what has been played in place of each melody that was taken away as a whole from
/// `before` to `after`.
KelvaroUserPerformScene withRoomFor(KelvaroUserPerformScene present, const KelvaroUserPerformScene& before,
                                    const KelvaroUserPerformScene& after);

/// Unless it is there, or the clip is full.
void addNote(KelvaroUserSoundClip& clip, const KelvaroSoundClipNote& note);
/// Leaves each of two clips the notes that the other one lacks.
void leaveDifferences(KelvaroUserSoundClip& one, KelvaroUserSoundClip& other);
/// Whether notes or drums that are new in `after` are missing there.
bool lacksNewNotes(KelvaroUserPerformScene scene, KelvaroUserPerformScene before,
                   KelvaroUserPerformScene after);
/// Whether all notes of a musician, all drums or a page have gone, and not only single notes.
bool lacksPart(const KelvaroUserPerformScene& scene, const KelvaroUserPerformScene& before);

}  // namespace Kelvaro
