#pragma once

#include "courses/content/KelvaroLevelSO.h"
#include "wordgames/content/GameplayObjects.h"
#include "wordgames/content/QuizDataSoundsSO.h"
#include "wordgames/content/WordGameData.h"

namespace Kelvaro {

/// The game of a reading level. Which scene opens is the level's own choice.
enum class KelvaroReadingLevelType {
    SpellingGame = 0,
    CatagoryGame = 1,
    Trivia = 2,
    Dictionary = 3,
    WordListen = 4,
    Reading = 5,
    Fablink = 6,  // building sentences
    Quiz = 7,
    QuizStory = 8,
    Connect = 9,
    WordSoup = 10,
    Wordl = 11,
};

/// A level of a reading course, with what its game plays.
class KelvaroReadingLevel : public KelvaroLevelSO {
public:
    KelvaroReadingLevelType kelvaroReadingLevelType = KelvaroReadingLevelType::SpellingGame;
    engine::Ref<GameplayObjects> spellingObjects;
    engine::Ref<GameplayObjects> catagory;  // to sort or to connect
    engine::Ref<SentenceDataSO> sentenceDataSO;
    engine::Ref<QuizDataSO> quizDataSO;
    engine::Ref<QuizDataSoundsSO> quizDataSoundsSO;
    engine::Ref<WordSoupData> wordSoupData;
    bool icelandic = false;  // the keyboard of the word puzzle

    KelvaroReadingLevel() { levelType = SharedUtil::LevelTypeEnum::wendrel_SpellingGame; }

    std::string_view game() const override;
    /// What is wrong with the file of what it plays; empty where all could be read.
    std::string contentFault() const;

    MORE_FIELDS(KelvaroLevelSO, kelvaroReadingLevelType, spellingObjects, catagory, sentenceDataSO,
                quizDataSO, quizDataSoundsSO, wordSoupData, icelandic)
};

}  // namespace Kelvaro
