#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/text/Label.h"

namespace Kelvaro::Notation {

/// One line of the lyrics, beside the rich label that shows it.
class KaraokeSentence final : public engine::Component {
public:
    int sentenceNr = -2;  // -1: an empty line; -2: nothing has been shown yet
    engine::Color defaultColor{0.5f, 0.5f, 0.5f};

    engine::Label& sentenceText() const { return *get<engine::Label>(); }
    /// Around its letters, in the world; none for an empty line.
    std::optional<engine::Bounds> lineBounds() const;
    /// Gives a word the colour `to` from its left edge up to that share of its width.
    void ColorWordPart(int wordLinkNr, float perc, engine::Color from, engine::Color to);

    FIELDS(defaultColor)
};

/// Shows the line that is being sung in the upper half of its box, and the next one below it.
class KaraokeSentencePlane final : public engine::Component {
public:
    engine::Ref<KaraokeSentence> senctenceB, senctenceC;  // the present line and the next
    /// The present line's number; its fraction is how far both have slid up.
    float sentencePerc = -1;

    void SetupLyrics(std::vector<std::string> lines);
    void StartChangeToSentence(int sentenceNr, float duration);

    void onLateFrame() override;

    FIELDS(senctenceB, senctenceC)

private:
    void show(KaraokeSentence& sentence, int lineNr, float rise) const;

    std::vector<std::string> lyrics_;
    engine::Tween change_;
};

}  // namespace Kelvaro::Notation
