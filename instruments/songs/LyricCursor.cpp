/*
 * Works out which lyric announcement comes next and at which tick. nextCue() picks the earliest,
 * passCue() moves that kind on, and placeCues() sets all positions anew for a given place. A
 * caller has to pass each cue that it announces, or nextCue() gives the same one again.
 */
#include "instruments/songs/LyricCursor.h"

#include <algorithm>

#include "instruments/songs/Song.h"

namespace Kelvaro {

namespace {

template <class Text>
double startOf(const std::vector<Text>& texts, int index) {
    // A list that has run out gives never, so that it doesn't hold up the other kinds.
    return index >= 0 && index < std::ssize(texts) ? double(texts[index].absoluteStartTime) : never;
}

/// The last that begins before that place, or else the first.
template <class Text>
int lastBefore(const std::vector<Text>& texts, double ticks) {
    // With texts at 0, 480 and 960, place 500 gives index 1, but 480 gives 0, as a text that
    // begins right there is still to come.
    const auto next = std::ranges::lower_bound(texts, ticks, {}, &Text::absoluteStartTime);
    return std::max(0, int(next - texts.begin()) - 1);
}

}  // namespace

LyricCursor::NextCue LyricCursor::nextCue(const Lyrics& lyrics, const SongSettings& settings,
                                          double ticksPerSecond) const {
    const double word = startOf(lyrics.words, wordPos);
    // Offsets are in seconds: 0.5 at 960 ticks a second moves the cue 480 ticks later.
    const double offsetWord = startOf(lyrics.words, wordOffsetPos) + settings.wordTimeOffset * ticksPerSecond;
    const double offsetFinish = offsetWord + settings.wordTimeFinishedOffset * ticksPerSecond;
    const NextCue cues[]{
        {Cue::WordFinished, wordPos > finishedBefore_ ? word : never},
        {Cue::Word, word},
        {Cue::WordOffsetFinished, wordOffsetPos > offsetFinishedBefore_ ? offsetFinish : never},
        {Cue::WordOffset, offsetWord},
        {Cue::Sentence,
         startOf(lyrics.sentences, sentencePos) + settings.sentenceTimeOffset * ticksPerSecond},
        {Cue::Verse, startOf(lyrics.verses, versePos) + settings.versetTimeOffset * ticksPerSecond},
    };
    // Of equal ticks the first in the array wins, so its order settles what is announced first.
    return std::ranges::min(cues, {}, &NextCue::ticks);
}

void LyricCursor::passCue(Cue cue) {
    switch (cue) {
        case Cue::WordFinished:
            // A word ends where the next begins. With word 0 passed, wordPos is 1 and this is 0,
            // so the end is due at word 1's start; setting it to 1 then lets the word itself
            // through.
            finishedBefore_ = wordPos;
            break;
        case Cue::Word:
            ++wordPos;
            break;
        case Cue::WordOffsetFinished:
            offsetFinishedBefore_ = wordOffsetPos;
            break;
        case Cue::WordOffset:
            ++wordOffsetPos;
            break;
        case Cue::Sentence:
            ++sentencePos;
            break;
        case Cue::Verse:
            ++versePos;
            break;
    }
}

void LyricCursor::placeCues(const Lyrics& lyrics, double ticks) {
    wordPos = wordOffsetPos = lastBefore(lyrics.words, ticks);
    sentencePos = lastBefore(lyrics.sentences, ticks);
    versePos = lastBefore(lyrics.verses, ticks);
    finishedBefore_ = offsetFinishedBefore_ = 0;
}

}  // namespace Kelvaro
