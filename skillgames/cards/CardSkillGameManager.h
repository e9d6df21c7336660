#pragma once

#include <vector>

#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "shared/ADJDockManager.h"
#include "shared/Narrator.h"
#include "skillgames/cards/Card.h"
#include "skillgames/cards/CardGameMusic.h"
#include "skillgames/score/scoreScript.h"

namespace Kelvaro {

/// The card games: board after board, until three stars are won or the music ends. The chosen level says
/// which game it is. It also keeps the score of the guessing game.
class CardSkillGameManager : public engine::Component {
public:
    using Pictures = std::vector<std::shared_ptr<engine::Picture>>;
    using Instrument = KelvaroCharacterInstruments;

    enum class CardSkillGames {
        MemorySkillGame = 0,
        FastInstrumentFindGame = 1,
        MemorySkillGameRhythm = 2,
        MemorySkillGameMelody = 3,
        MemorySkillGameSound = 4
    };

    // Without a level that says otherwise.
    CardSkillGames cardSkillGame = CardSkillGames::MemorySkillGame;
    int cardsCount = 6;

    std::vector<Instrument> instruments;  // that are dealt; each is pictured in "pictures/band/"
    Pictures cardRhythmPool, cardMelodyPool;
    std::shared_ptr<engine::Picture> memorySoundGameSprite;
    std::vector<std::shared_ptr<engine::AudioClip>> memorySoundGameSounds;  // one a pair

    engine::Ref<SharedInterfaces::ADJDockManager> cardDock;
    std::shared_ptr<engine::Template> cardPrefab;
    engine::Ref<CardGameMusic> music;
    engine::Ref<engine::SceneObject> musicGO;  // the clock and the count of right answers
    engine::Ref<engine::Label> scoreText;
    engine::Ref<engine::AudioSource> correctSound, incorrectSound;
    engine::Ref<Narrator> voice;
    Narrator::Clip pairsTask, soundPairsTask, fastFindTask;
    engine::Ref<Kelvaro::scoreScript> scoreScript;
    engine::Ref<engine::SceneObject> endSkillGameGO, educardGuessSkillGameCanvas;

    bool restartGame = false;  // set it to have a new board dealt
    bool skillGameEnded = false;

    void addToScore();
    /// The last answer opens the next level, also for a child who leaves before the end screen.
    void addToTurnCounter(bool answerWasCorrect);
    void increaseDifficulty() { cardsCount += cardsCount <= 11 ? 4 : 0; }
    /// Shows the end screen and saves; once.
    void endSkillGame();
    void sayTask();

    void onStart() override { run(LateStart()); }
    void onFrame() override {
        if (std::exchange(restartGame, false)) setupCardSkillGame();
    }

    FIELDS(cardSkillGame, cardsCount, instruments, cardRhythmPool, cardMelodyPool, memorySoundGameSprite,
           memorySoundGameSounds, cardDock, cardPrefab, music, musicGO, scoreText, correctSound,
           incorrectSound, voice, pairsTask, soundPairsTask, fastFindTask, scoreScript, endSkillGameGO,
           educardGuessSkillGameCanvas, restartGame)
    OPERATIONS(endSkillGame, increaseDifficulty, sayTask)

private:
    /// What one card shows, or both of a pair.
    struct Motif {
        std::shared_ptr<engine::Picture> picture;
        Instrument instrument = Instrument::None;
        std::shared_ptr<engine::AudioClip> sound;
    };

    bool isFastFind() const { return cardSkillGame == CardSkillGames::FastInstrumentFindGame; }
    std::vector<Card*> cards() const { return cardDock->object().getAll<Card>(); }

    engine::Routine LateStart();
    void chooseGame();
    void loadMusic();
    void startEduCardGuessSkillGame();

    void setupFastInstrumentFindGame();
    void setupCardSkillGame();
    void removeAllCards();
    std::vector<Motif> motifs() const;
    void randomlySelectCardsToUse();
    void setupDock();
    void selectNewInstrumentsToPlay();

    void playerChoseACard(Card& card);
    void judgePair(Card& first, Card& second);
    void judgeInstrument(Card& card);
    void disableAllButtonsForTime(float time);
    engine::Routine unlockAfter(float time);
    void saveSkillGameProgress();

    Instrument kelvaroMidiInstrument = Instrument::None;  // the one to find
    engine::Ref<Card> selectedCard;                       // waits for its twin
    engine::RoutineHandle lock_;
};

}  // namespace Kelvaro
