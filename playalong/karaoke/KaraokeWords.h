#pragma once

#include <string>
#include <vector>

#include "engine/midi/MidiEvent.h"
#include "instruments/songs/Lyrics.h"
#include "playalong/karaoke/PitchLanes.h"

namespace Kelvaro::Notation {

/// One word of the lyrics, or a syllable.
struct WordData {
    int wordNr = 0;
    std::string wordTxt;
    long startTicks = 0, endTicks = 0;
    int lineNr = 0;
    int linkNr = 0;  // its place in the line
    bool beginSentence = false, endSentence = false;
    PitchHeightType pitchHeight = PitchHeightType::Normal;
};

/// A song's words, in lines. A word ends its line with a line feed or `newSentence`, unless it is the first.
/// It is sung for as long as the melody's notes are held, up to the next word's.
struct KaraokeWords {
    std::vector<WordData> words;
    /// Rich text, in which each word is a link.
    std::vector<std::string> lyrics;

    KaraokeWords() = default;
    KaraokeWords(const std::vector<WordText>& sung, long delayTicks, const engine::MidiTrack& melody = {});

    /// None where there is no such word.
    const WordData* TryGetWordData(int wordNr) const {
        return wordNr >= 0 && wordNr < std::ssize(words) ? &words[std::size_t(wordNr)] : nullptr;
    }
};

}  // namespace Kelvaro::Notation
