#pragma once

#include <optional>
#include <vector>

#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

constexpr int pageLength = 100 * Perform::pageSeconds;  // as a note's `t` counts

/// A note of a clip from its beginning to its end.
struct ClipNote {
    KelvaroSoundClipNote on;
    std::optional<KelvaroSoundClipNote> off;  // none while it is held

    bool wasPlayedLive() const { return on.n.empty(); }
    /// It ends in the next round.
    bool goesRound() const { return off && off->t < on.t; }
    /// In hundredths; one that is held or goes round sounds to the end of its page.
    int end() const { return off && !goesRound() ? off->t : (on.t / pageLength + 1) * pageLength; }
    bool sounds(int from, int to) const;
    /// Begins it at another time of a loop of so many pages. It lasts as long as it did.
    void moveTo(int time, int pages);
};

/// In the order in which they begin.
std::vector<ClipNote> wholeNotesOf(const KelvaroUserSoundClip& clip);
/// Ends those that were still held when the scene was written, or they would ring in every round.
void endEveryNote(KelvaroUserPerformScene& scene);

}  // namespace Kelvaro
