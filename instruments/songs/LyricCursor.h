#pragma once

#include "instruments/songs/SongSettings.h"

namespace Kelvaro {

/// How far a song player has come in the lyrics.
class LyricCursor {
public:
    /// The next of each to be announced; for a listener, the one that it is told of.
    int wordPos = 0, wordOffsetPos = 0, sentencePos = 0, versePos = 0;

protected:
    /// In the order in which those of one moment are announced.
    enum class Cue { WordFinished, Word, WordOffsetFinished, WordOffset, Sentence, Verse };
    struct NextCue {
        Cue cue;
        double ticks;
    };

    NextCue nextCue(const Lyrics& lyrics, const SongSettings& settings, double ticksPerSecond) const;
    void passCue(Cue cue);
    /// What is being sung at that place is announced again, so that a display catches up.
    void placeCues(const Lyrics& lyrics, double ticks);

private:
    int finishedBefore_ = 0, offsetFinishedBefore_ = 0;  // the word whose forerunner's end was told last
};

}  // namespace Kelvaro
