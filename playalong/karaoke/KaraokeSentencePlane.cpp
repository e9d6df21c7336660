/*
 * Moves two labels through the lyrics by one shared number, `sentencePerc`.
 * `StartChangeToSentence` only tweens that number; `onLateFrame` then derives from it which lines
 * the labels hold and how high they stand. `SetupLyrics` has to come first, for without lines a
 * frame changes nothing. Word colours are written straight into the characters of the laid-out
 * text.
 */
#include "playalong/karaoke/KaraokeSentencePlane.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/core/Log.h"
#include "engine/ui/Box.h"

namespace Kelvaro::Notation {

REGISTER(KaraokeSentence);
REGISTER(KaraokeSentencePlane);

namespace {

// In the label's own coordinates. Characters that can't be seen don't count, so blanks at the ends
// don't widen it.
std::optional<engine::Bounds> inkOf(std::span<const engine::TextCharacter> characters) {
    std::optional<engine::Bounds> ink;
    for (const engine::TextCharacter& character : characters) {
        if (!character.isVisible) continue;
        if (!ink) ink = engine::Bounds::of(character.box);
        ink->enclose(engine::Bounds::of(character.box));
    }
    return ink;
}

}  // namespace

std::optional<engine::Bounds> KaraokeSentence::lineBounds() const {
    const auto ink = inkOf(sentenceText().characters());
    if (!ink) return std::nullopt;
    return engine::Bounds::between(transform().toWorld(ink->min()), transform().toWorld(ink->max()));
}

void KaraokeSentence::ColorWordPart(int wordLinkNr, float perc, engine::Color from, engine::Color to) {
    const auto links = sentenceText().layout().links();
    if (wordLinkNr < 0 || wordLinkNr >= std::ssize(links))
        return engine::logInfo("{0} outside link , linkNr: {1}", object().name, wordLinkNr);
    const auto& link = links[std::size_t(wordLinkNr)];
    const auto word = std::span(sentenceText().characters())
                          .subspan(std::size_t(link.firstCharacter), std::size_t(link.characterCount));
    const auto ink = inkOf(word);
    if (!ink) return;
    // For a word from 10 to 30 and `perc` 0.5 the edge is at 20. A letter from 16 to 24 is then
    // half passed: its left corners get `to`, its right ones the even mix.
    const float edge = std::lerp(ink->min().x, ink->max().x, perc);
    for (engine::TextCharacter& character : word) {
        // A letter without width would be divided by zero below.
        if (!character.isVisible || character.box.size.x <= 0) continue;
        const float passed = (edge - character.box.min.x) / character.box.size.x;
        const engine::Color left = passed < 0 ? from : to,
                            right = mix(from, to, std::clamp(passed, 0.f, 1.f));
        character.colors = {left, left, right, right};
    }
}

void KaraokeSentencePlane::SetupLyrics(std::vector<std::string> lines) {
    lyrics_ = std::move(lines);
    change_.stop();
    sentencePerc = -1;
    senctenceB->sentenceNr = senctenceC->sentenceNr = -2;
}

void KaraokeSentencePlane::StartChangeToSentence(int sentenceNr, float duration) {
    change_.stop();
    // Starts from the present place, so a change that breaks into another goes on without a jump.
    change_ = engine::tween(*this).value(sentencePerc, float(sentenceNr), duration,
                                         [this](float place) { sentencePerc = place; });
}

void KaraokeSentencePlane::onLateFrame() {
    if (lyrics_.empty()) return;
    const float lineNr = std::floor(sentencePerc), slid = sentencePerc - lineNr;
    show(*senctenceB, int(lineNr), slid + 0.5f);
    show(*senctenceC, int(lineNr) + 1, slid - 0.5f);
    const float grey = 0.5f + 0.5f * slid;
    const engine::Color top{grey, grey, grey}, bottom{0.5f, 0.5f, 0.5f, 0.5f};
    senctenceC->sentenceText().color = engine::Color::white();
    senctenceC->sentenceText().gradient = {bottom, top, top, bottom};
}

/// `rise` is in lines, from the middle of the plane.
void KaraokeSentencePlane::show(KaraokeSentence& sentence, int lineNr, float rise) const {
    if (lineNr < 0 || lineNr >= std::ssize(lyrics_)) lineNr = -1;
    engine::Label& label = sentence.sentenceText();
    // A label is written only when its line changes; during a slide it just moves.
    if (std::exchange(sentence.sentenceNr, lineNr) != lineNr) {
        label.text = lineNr < 0 ? "" : lyrics_[std::size_t(lineNr)];
        label.color = sentence.defaultColor;
    }
    label.box().position.y = rise * label.area().size.y;
}

}  // namespace Kelvaro::Notation
