/*
 * Gathers the texts of a song into words, sentences and verses. Each add() first writes the breaks
 * as bracketed commands, then parts those from what is sung and stores a word, and last opens a
 * new sentence or verse or lengthens the latest. Texts have to come in the order in which they are
 * sung, since each may continue the one before.
 */
#include "instruments/songs/Lyrics.h"

#include "engine/core/Contains.h"

namespace Kelvaro {

namespace {

/// With `replacement` in place of each `part`.
std::string replaced(std::string text, std::string_view part, std::string_view replacement) {
    // The search goes on behind the replacement; otherwise the period in ".[NL]" would be found
    // again without end.
    for (auto at = text.find(part); at != text.npos; at = text.find(part, at + replacement.size()))
        text.replace(at, part.size(), replacement);
    return text;
}

/// With every break written as a command.
std::string spelledOut(const std::string& written, const LyricOptions& options) {
    std::string text = replaced(replaced(written, "\\", "[NV]"), "/", "[NS]");
    if (options.forceSentenceNewLine && text.find("[NL]") == text.npos)
        for (const std::string mark : {".", "!", "?"}) text = replaced(text, mark, mark + "[NL]");
    // A text that just got its line break from the rule above keeps its commas: with both options
    // "Hi, you." becomes "Hi, you.[NL]".
    if (options.forceCommaNewLine && text.find("NL") == text.npos) text = replaced(text, ",", ".[NL]");
    return text;
}

struct Parted {
    std::string sung;
    std::vector<std::string> commands;
};

/// A command stands in brackets, within one line.
Parted partCommands(const std::string& text) {
    Parted parted;
    for (std::size_t at = 0; at < text.size();) {
        // "[NL]la" gives the command "[NL]", then "l" and "a" one by one. A bracket that isn't
        // closed runs to the line's or the text's end and is sung as it stands.
        const auto last = text[at] == '[' ? std::min(text.find_first_of("]\n", at), text.size() - 1) : at;
        const std::string piece = text.substr(at, last - at + 1);
        if (piece.starts_with('[') && piece.ends_with(']'))
            parted.commands.push_back(piece);
        else
            parted.sung += piece;
        at = last + 1;
    }
    return parted;
}

/// No line begins with a blank that only parted two words.
void append(std::string& text, std::string piece) {
    // A piece of nothing but blanks goes entirely, as npos erases to its end.
    if (text.ends_with('\n'))
        piece.erase(0, piece.find_first_not_of(' '));
    else if (text.ends_with("\n "))
        text.pop_back();
    text += piece;
}

}  // namespace

void Lyrics::add(MidiText written, const LyricOptions& options) {
    const std::string text = spelledOut(written.text, options);
    const Parted parted = partCommands(text);
    const bool newSentence = engine::contains(parted.commands, "[NS]");
    const bool newVerse = engine::contains(parted.commands, "[NV]");
    written.text = parted.sung;
    written.commands = parted.commands;
    words.push_back({written, newSentence, newVerse});

    // Here [NL] becomes a real line break before the commands are taken out, while the word above
    // has it only as a command.
    written.text = partCommands(replaced(text, "[NL]", "\n")).sung;
    // Texts ahead of the first break are kept as words only, as there is no sentence or verse yet
    // to lengthen.
    if (newSentence || newVerse || (options.forceSentences && hasSentenceEnded_))
        sentences.push_back({written, newVerse});
    else if (!sentences.empty())
        append(sentences.back().text, written.text);
    if (newVerse)
        verses.push_back(written);
    else if (!verses.empty())
        append(verses.back().text, written.text);
    // Kept for the next text, and read after the options were applied, so a comma turned into a
    // period counts too.
    hasSentenceEnded_ = text.find_first_of(".!?") != text.npos;
}

}  // namespace Kelvaro
