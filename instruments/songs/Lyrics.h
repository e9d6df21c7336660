#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Kelvaro {

/// A word, a sentence or a verse, and when it is sung.
struct MidiText {
    std::string text;
    std::int64_t absoluteStartTime = 0;  // in ticks
    std::int64_t absoluteEndTime = 0;    // 0: not known, as songs don't tell it
    int deltaTime = 0;
    std::vector<std::string> commands;  // such as "[NL]"
};

/// Often only a syllable.
struct WordText : MidiText {
    bool newSentence = false, newVerse = false;
};

struct SentenceText : MidiText {
    bool newVerse = false;
};

/// Breaks beyond those that the song asks for.
struct LyricOptions {
    bool forceSentences = false;        // a sentence begins after each . ! and ?
    bool forceSentenceNewLine = false;  // and a line
    bool forceCommaNewLine = false;     // a comma becomes a period and ends the line
};

/// What is sung. In a song's texts "/" or "[NS]" begins a sentence, "\" or "[NV]" a verse, and "[NL]"
/// breaks the line.
class Lyrics {
public:
    std::vector<WordText> words;
    std::vector<SentenceText> sentences;
    std::vector<MidiText> verses;

    /// The next text of the song, as it is written there.
    void add(MidiText written, const LyricOptions& options);

private:
    bool hasSentenceEnded_ = false;
};

}  // namespace Kelvaro
