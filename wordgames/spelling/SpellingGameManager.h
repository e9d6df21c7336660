#pragma once

#include <memory>
#include <vector>

#include "wordgames/content/KelvaroReadingLevel.h"
#include "wordgames/host/GameHost.h"
#include "wordgames/spelling/modes/SpellingGameMode.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

/// Runs the rounds of a family of word games, and tells the scorer how they go. The level that the scene
/// was opened for chooses the game; what a round of it looks like is a `SpellingGameMode`'s business.
///
/// Between the end of a round and the next one nothing counts: no answer, no hint and no time.
class SpellingGameManager : public engine::Component {
public:
    /// What is played where no reading level is chosen.
    KelvaroReadingLevelType kelvaroReadingLevelType = KelvaroReadingLevelType::SpellingGame;
    /// The first also plays the kinds of level that have no mode of their own.
    std::vector<engine::Ref<SpellingGameMode>> modes;

    // What is played. A level's own content comes first.

    std::vector<engine::Ref<GameplayObjects>> dictionaryObjects;  // words to spell, by the level's number
    engine::Ref<GameplayObjects> wordItemsCatagory;               // to sort or to connect
    engine::Ref<GameplayObjects> wordListenItemsA, wordListenItemsB;
    engine::Ref<QuizDataSoundsSO> dataSoundsSO;  // or none
    engine::Ref<KelvaroReadingLevel> level;      // or none
    int levelNr = 0;

    engine::Ref<GameHost> host;
    engine::Ref<GameStatusUI> gameStatusUI;
    engine::Ref<engine::SceneObject> quitButton;
    engine::Ref<engine::SceneObject> dragLayer;  // holds tiles above all else while they are dragged

    int roundNumber = 0;
    int totalRoundCount = 0;  // the number of the last round
    int boxesLeft = 0;        // what is still to be done in this one
    bool challengeFinished = false, gameFinished = false;

    SpellingGameMode& mode() const { return *mode_; }
    bool isRoundOpen() const { return mode_ && !challengeFinished && !gameFinished; }

    // What the child does.

    /// Something dragged is let go at a point of the world. It counts for the nearest target, if any is near.
    void drop(SpellingGameItem& item, engine::Vec3 point);
    /// Whether the tile belongs there; then it stays.
    bool CheckDrag(SpellingGameItem& draggedObject, SpellingGameItem& comparisonObject);
    void selectCharItem(SpellingGameItem& spellingGameItem);
    void giveHint();

    // What the modes make of it.

    /// Closes the round as solved when nothing is left to do in it.
    bool CheckWinConditions();
    /// A right step within the round, which the scorer counts as a round of its own.
    void countStep();
    void countFault();
    void closeRound(RoundEnd end);

    void NextChallenge();
    void SaveProgress();

    void onStart() override;

    FIELDS(kelvaroReadingLevelType, modes, dictionaryObjects, wordItemsCatagory, wordListenItemsA,
           wordListenItemsB, dataSoundsSO, host, gameStatusUI, quitButton, dragLayer)
    OPERATIONS(giveHint, NextChallenge)

private:
    void takeSelectedLevel();
    void chooseMode();
    void NewSpellingChallenge();
    void endLevel();

    engine::Ref<SpellingGameMode> mode_;
};

}  // namespace Kelvaro
