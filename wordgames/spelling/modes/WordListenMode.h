#pragma once

#include "wordgames/spelling/modes/SpellingGameMode.h"
#include "wordgames/spelling/modes/WordListenCharacter.h"

namespace Kelvaro {

/// A word with its picture, and two characters who each say a word, in turn and again and again: the
/// child taps the one who says this one. There is one try, from the first word on that was heard.
class WordListenMode : public SpellingGameMode {
public:
    std::vector<engine::Ref<WordListenCharacter>> wordListenCharacters;  // two
    engine::Ref<SpellingGameItem> wordListenActiveWordSpellingGameItem;
    engine::Ref<engine::SceneObject> onlooker;  // makes way: the child would take it for a third to tap
    std::size_t currentCharacter = 0;           // who speaks next

    bool canBeAnswered() const { return wordsHeard_ > 0; }
    /// Whether the latest tap was made since. On a slow computer taps wait for a frame of their own.
    bool isAnswered() const;
    bool checkWordListenAnswer(const WordListenCharacter& wordListenCharacter);
    void startReadingForCurrentCharacter();
    void wordFinishedReadingForCharacter();

    KelvaroReadingLevelType type() const override { return KelvaroReadingLevelType::WordListen; }
    int prepareLevel() override;
    void ResetGameFields() override {
        currentCharacter = 0;
        wordsHeard_ = 0;
    }
    int setUpRound(int roundNumber) override;
    void celebrate() override { wordListenActiveWordSpellingGameItem->hop(); }
    /// Once both have been heard twice.
    Gesture nextGesture() const override;
    void giveHint() override;

    MORE_FIELDS(SpellingGameMode, wordListenCharacters, wordListenActiveWordSpellingGameItem, onlooker)

private:
    void finishedReadingForAllCharacters();

    std::size_t wordsHeard_ = 0;  // in this round
    double firstHeardAt_ = 0;     // seconds of real time
};

}  // namespace Kelvaro
