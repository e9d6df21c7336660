#pragma once

#include "wordgames/content/WordGameData.h"
#include "wordgames/spelling/modes/SpellingGameMode.h"

namespace Kelvaro {

/// A picture and its word, spoken: the child drags the word's letters into their boxes.
class SpellingMode : public SpellingGameMode {
public:
    static constexpr std::size_t mostRounds = 6, mostLetters = 9;

    engine::Ref<SpellingGameItem> displayImage;
    engine::Ref<engine::SceneObject> activeWordParent, availableLettersParent;  // rows of boxes and of tiles
    std::shared_ptr<engine::Template> boxTemplate, charTemplate;
    std::vector<engine::Color> tileColors;   // in turn
    engine::Color inkColor;                  // of a letter in its box
    engine::Ref<engine::AudioSource> chime;  // for each letter in its box, a step higher each time
    engine::Ref<WordSoupData> rudeWords;     // never to be read in the row of tiles

    std::vector<GameplayObject> wordItems;  // one for each round
    std::string currentWord;

    /// In another order that holds none of the `rudeWords`, unless chance brings no such in a dozen tries.
    static std::u32string ShuffleLetters(const std::u32string& wordToScramble,
                                         const std::vector<std::string>& rudeWords);

    KelvaroReadingLevelType type() const override { return KelvaroReadingLevelType::SpellingGame; }
    int prepareLevel() override;
    std::string whyNoRounds() const override;
    void ResetGameFields() override;
    int setUpRound(int roundNumber) override;
    void celebrate() override;
    std::vector<Narrator::Clip> task() const override;
    Gesture nextGesture() const override;
    void giveHint() override;
    SpellingGameItem* targetNear(const SpellingGameItem&, engine::Vec3 point) const override {
        return nearest(boxes_, point);
    }
    /// "Anna" may be spelled with either "a" in front.
    bool belongs(SpellingGameItem& tile, const SpellingGameItem& target) override;
    void accept(SpellingGameItem& tile, SpellingGameItem& target) override;

    MORE_FIELDS(SpellingGameMode, displayImage, activeWordParent, availableLettersParent, boxTemplate,
                charTemplate, tileColors, inkColor, chime, rudeWords)

private:
    const GameplayObjects* wordSet() const;
    void addBoxes(const std::u32string& wordToSpell);
    void addTiles(const std::u32string& scrambledWord);
    SpellingGameItem& firstEmptyBox() const;

    Items boxes_;  // but for those of blanks
    Items tiles_;  // those that are left
};

}  // namespace Kelvaro
