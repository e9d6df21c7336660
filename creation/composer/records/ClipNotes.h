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

constexpr int pageLength = 100 * Perform::pageSeconds;  // as a note's `t` counts

constexpr bool isPercussion(KelvaroCharacterInstruments instrument) {
    return instrument == KelvaroCharacterInstruments::Drums ||
           instrument == KelvaroCharacterInstruments::Clap;
}
/// What is heard of a clip's note: a clapper only claps, and a drummer has six drums.
int heardNote(KelvaroCharacterInstruments instrument, int note);

}  // namespace Kelvaro
