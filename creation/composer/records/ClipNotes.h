#pragma once

#include <optional>
#include <vector>

#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

/// A note of a clip from its beginning to its end.
struct ClipNote {
    KelvaroSoundClipNote on;
    std::optional<KelvaroSoundClipNote> off;  // none: it was held while the loop began again

    bool wasPlayedLive() const { return on.n.empty(); }
    /// In hundredths; one that is held sounds to the end of its page.
    int end() const;
};

/// In the order in which they begin.
std::vector<ClipNote> wholeNotesOf(const KelvaroUserSoundClip& clip);
/// Older recordings have some without an end, which would ring in every round.
void endEveryNote(KelvaroUserSoundClip& clip);

constexpr int pageLength = 100 * Perform::pageSeconds;  // as a note's `t` counts

}  // namespace Kelvaro
