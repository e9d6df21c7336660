/*
 * Builds the word list and the rich text of its lines in one pass, so that a word's `lineNr` and
 * `linkNr` lead to its link in `lyrics`.
 */
#include "playalong/karaoke/KaraokeWords.h"

#include <fmt/format.h>

namespace Kelvaro::Notation {

namespace {

// An end time that the word brings wins. Otherwise the last melody note that starts within the
// word decides: for a word at 480 with the next at 960, notes of 480 to 700 and 720 to 940 give
// 940. With no such note it is 720.
long endOf(const WordText& word, const WordText* next, const engine::MidiTrack& melody) {
    constexpr long usualLength = 240;
    if (word.absoluteEndTime != 0) return word.absoluteEndTime;
    long end = word.absoluteStartTime + usualLength;
    for (const engine::MidiEvent& note : melody) {
        // Relies on the melody being in order of time.
        if (next && note.absoluteTime >= next->absoluteStartTime) break;
        const engine::MidiEvent* off = engine::noteOffOf(melody, note);
        if (off && note.absoluteTime >= word.absoluteStartTime) end = off->absoluteTime;
    }
    return end;
}

}  // namespace

KaraokeWords::KaraokeWords(const std::vector<WordText>& sung, long delayTicks,
                           const engine::MidiTrack& melody) {
    int linkNr = 0;
    for (const WordText& each : sung) {
        if (linkNr == 0) lyrics.emplace_back();
        const WordText* next = &each == &sung.back() ? nullptr : &each + 1;
        WordData word{.wordNr = int(words.size()),
                      .wordTxt = each.text,
                      .startTicks = each.absoluteStartTime + delayTicks,
                      .endTicks = endOf(each, next, melody) + delayTicks,
                      .lineNr = int(lyrics.size()) - 1,
                      .linkNr = linkNr++,
                      .beginSentence = words.empty() || words.back().endSentence,
                      .endSentence = each.newSentence || each.text.find('\n') != std::string::npos};
        // Done before the link is made, so that no line break gets into the rich text.
        std::erase_if(word.wordTxt, [](char letter) { return letter == '\r' || letter == '\n'; });
        lyrics.back() += fmt::format(R"(<link="lyrw{}">{}</link>)", word.wordNr, word.wordTxt);
        if (word.endSentence && word.wordNr > 0) linkNr = 0;
        words.push_back(std::move(word));
    }
}

}  // namespace Kelvaro::Notation
