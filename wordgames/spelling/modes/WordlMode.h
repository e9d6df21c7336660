#pragma once

#include <map>

#include "engine/input/TextInput.h"
#include "wordgames/spelling/modes/SpellingGameMode.h"
#include "wordgames/spelling/modes/WordlRule.h"

namespace Kelvaro {

/// The word puzzle: six guesses at a word of five letters, each coloured letter by letter. A row is a round.
/// Letters come from the keys on the screen, tapped or dragged, or from a real keyboard.
class WordlMode : public SpellingGameMode {
public:
    static constexpr int rowCount = 6, letterCount = 5;

    engine::Ref<SpellingGameItem> displayImage;  // a clue, where the level has a picture of its answer
    engine::Ref<engine::SceneObject> activeWordsWordl, availableLettersWordl;  // grids of boxes and of keys
    std::shared_ptr<engine::Template> boxTemplate, keyTemplate;
    std::string keyLetters, keyLettersIsl;  // in lower case
    engine::Color darkGrayColor, grayColor, greenColor, yellowColor;
    Narrator::Clip theWordIs;

    std::u32string wordToSpell;

    LetterMark markOf(char32_t letter) const;

    KelvaroReadingLevelType type() const override { return KelvaroReadingLevelType::Wordl; }
    int prepareLevel() override;
    void ResetGameFields() override {}
    int setUpRound(int roundNumber) override;
    void celebrate() override;
    std::vector<Narrator::Clip> task() const override;
    Gesture nextGesture() const override;
    void giveHint() override;
    SpellingGameItem* targetNear(const SpellingGameItem&, engine::Vec3 point) const override {
        return nearest(row_, point);
    }
    bool belongs(SpellingGameItem&, const SpellingGameItem&) override { return true; }
    void accept(SpellingGameItem& tile, SpellingGameItem& target) override;
    void select(SpellingGameItem& item) override;

    void onDisable() override;
    void onFrame() override;

    MORE_FIELDS(SpellingGameMode, displayImage, activeWordsWordl, availableLettersWordl, boxTemplate,
                keyTemplate, keyLetters, keyLettersIsl, darkGrayColor, grayColor, greenColor, yellowColor,
                theWordIs)

private:
    void addBoxes();
    void addKeys(const std::u32string& letters);
    void showClue(const std::string& answer);
    void showAnswer();
    void type(const std::string& text);
    void takeBackTyped();
    void addSpellingGameItem(SpellingGameItem& key);
    void removeSpellingGameItem(SpellingGameItem& box);
    void checkRow();
    /// Colours the open row and its keys, and gives the number of letters in place.
    int checkWordlVictory();
    void loseLevel(int lettersInPlace);
    void markKey(char32_t letter, LetterMark mark);
    engine::Color colorOf(LetterMark mark) const;

    engine::TextWish textWish_;
    Items boxes_, row_;  // all of them; those of the open row
    std::map<char32_t, engine::Ref<SpellingGameItem>> keys_;
    std::map<char32_t, LetterMark> keyMarks_;
};

}  // namespace Kelvaro
