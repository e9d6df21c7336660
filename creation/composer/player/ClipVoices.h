#pragma once

#include <set>
#include <span>
#include <utility>

#include "courses/musicians/CharacterScript.h"
#include "creation/composer/player/LoopStretch.h"

namespace Kelvaro {

/// Sounds the musicians' clips, and knows which of their notes are still ringing.
class ClipVoices {
public:
    /// Those that begin or end within the stretch. It searches by time, so a clip may change at any moment.
    static std::span<const KelvaroSoundClipNote> dueNotes(const KelvaroUserSoundClip& clip,
                                                          const LoopStretch& stretch);

    void play(CharacterScript& character, const LoopStretch& stretch);
    /// One note of its clip, if that rings.
    void release(const CharacterScript& character, int note, double ago = 0);
    void releaseAll(const CharacterScript& character);
    void releaseAll(double ago = 0);
    /// At the end of a round of so many pages: only what ends in the next one rings on.
    void beginRound(std::span<const engine::Ref<CharacterScript>> band, int pages, double ago);
    /// Once a frame: the musicians move as their notes come out.
    void strumWhatIsHeard() { strums_.callWhatIsHeard(); }

private:
    void playNextNote(CharacterScript& character, const KelvaroSoundClipNote& note, double ago);

    std::set<std::pair<int, int>> ringing_;  // channel and note
    engine::HeardCalls strums_;
};

}  // namespace Kelvaro
