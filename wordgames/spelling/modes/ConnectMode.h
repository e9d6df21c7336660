#pragma once

#include <map>

#include "wordgames/spelling/modes/ConnectLine.h"
#include "wordgames/spelling/modes/SpellingGameMode.h"
#include "wordgames/spelling/modes/WordTriples.h"

namespace Kelvaro {

/// Three words on the left and their partners on the right: the child taps the two of a pair, or draws
/// a line between them.
class ConnectMode : public SpellingGameMode {
public:
    engine::Ref<SpellingGameItem> connectTypeText;  // what the round is about
    engine::Ref<engine::SceneObject> leftParent, rightParent;
    engine::Ref<engine::SceneObject> connectLines;  // holds them, behind the words
    /// A word's lines begin at the "knob" of its body.
    std::shared_ptr<engine::Template> leftTemplate, rightTemplate, lineTemplate;
    engine::Color lineColor, drawingColor;  // of a pair that is joined, and of a line under the finger

    Items connectColumn1, connectColumn2;
    engine::Ref<SpellingGameItem> connectSelectedItem;  // tapped first

    KelvaroReadingLevelType type() const override { return KelvaroReadingLevelType::Connect; }
    int prepareLevel() override;
    /// One for each pair, and one for all three.
    int scoresPerRound() const override { return WordTriples::wordsPerRound + 1; }
    void ResetGameFields() override;
    int setUpRound(int roundNumber) override;
    void celebrate() override;
    std::vector<Narrator::Clip> task() const override;
    Gesture nextGesture() const override;
    void giveHint() override;
    SpellingGameItem* targetNear(const SpellingGameItem& item, engine::Vec3 point) const override;
    void select(SpellingGameItem& item) override;
    void joined(SpellingGameItem& word, SpellingGameItem* other) override;
    void dragged(SpellingGameItem& item, engine::Vec3 point) override;
    void letGo(SpellingGameItem& item) override;

    MORE_FIELDS(SpellingGameMode, connectTypeText, leftParent, rightParent, connectLines, leftTemplate,
                rightTemplate, lineTemplate, lineColor, drawingColor)

private:
    using Pair = std::pair<SpellingGameItem&, SpellingGameItem&>;

    bool isPair(SpellingGameItem& first, SpellingGameItem& second);
    bool checkIfConnectIsRight(SpellingGameItem& first, SpellingGameItem& second);
    void clearSelection();
    bool isOnTheLeft(const SpellingGameItem& word) const { return word.object().isBelow(*leftParent); }
    Pair firstOpenPair() const;
    ConnectLine& addLine(const SpellingGameItem& from, const SpellingGameItem* to, engine::Color color);

    WordTriples words_;
    engine::Ref<ConnectLine> hintLine_;
    std::map<int, engine::Ref<ConnectLine>> drawing_;  // by the id of the word that a finger pulls it from
};

}  // namespace Kelvaro
