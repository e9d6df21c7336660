#include "playalong/karaoke/KaraokeWords.h"

#include <fmt/format.h>

namespace Kelvaro::Notation {

KaraokeWords::KaraokeWords(const std::vector<WordText>& sung, long delayTicks) {
    constexpr long usualLength = 240;
    int linkNr = 0;
    for (const WordText& each : sung) {
        if (linkNr == 0) lyrics.emplace_back();
        const long end =
            each.absoluteEndTime != 0 ? each.absoluteEndTime : each.absoluteStartTime + usualLength;
        WordData word{.wordNr = int(words.size()),
                      .wordTxt = each.text,
                      .startTicks = each.absoluteStartTime + delayTicks,
                      .endTicks = end + delayTicks,
                      .lineNr = int(lyrics.size()) - 1,
                      .linkNr = linkNr++,
                      .beginSentence = words.empty() || words.back().endSentence,
                      .endSentence = each.newSentence || each.text.find('\n') != std::string::npos};
        std::erase_if(word.wordTxt, [](char letter) { return letter == '\r' || letter == '\n'; });
        lyrics.back() += fmt::format(R"(<link="lyrw{}">{}</link>)", word.wordNr, word.wordTxt);
        if (word.endSentence && word.wordNr > 0) linkNr = 0;
        words.push_back(std::move(word));
    }
}

}  // namespace Kelvaro::Notation
