#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "app/GameManagerScript.h"
#include "courses/musicians/GameHelper.h"
#include "engine/ui/forms/Slider.h"
#include "skillgames/round/ISkillGameManager.h"
#include "skillgames/round/KelvaroRhythmMetronome.h"
#include "skillgames/round/SkillGameStage.h"
#include "skillgames/score/scoreScript.h"

namespace Kelvaro {

/// What the games and their answer buttons know of the round. An option is a place in the pool of songs or
/// in the instrument list.
struct SkillGameRound {
    using Numbers = std::vector<int>;
    using Song = std::shared_ptr<engine::MidiSong>;
    static constexpr std::size_t poolSize = 50;

    Numbers randomlyChosenOptions;  // by the answer number of their buttons
    Numbers lastRandomlyChosenOptions;
    Numbers correctOption;
    int correctlyGuessedAnswers = 0;
    bool firstPassDone = false;  // answers are accepted
    bool replayingCorrect = false;
    bool gameEnded = false;

    // The level's pool; a slot without a song is empty.
    std::vector<Song> skillGameMidi{poolSize};
    Util::GameHelper::Sprites skillGameMidiImages{poolSize};
    std::vector<std::string> skillaGameMidiResourcePath{poolSize};  // ending in ".mid"

    std::array<int, 8> mutedCharactersChannels{};  // by musician: the track silenced when it was found
    Util::GameHelper::Sprites instrumentsArraySprites;
};

/// Runs a music game: picks the manager for the level's type, judges answers, leads from round to round,
/// and ends the game. README.md of skillgames/ shows how a scene is built around it.
class SkillGameManagerScript : public engine::Component, public SkillGameRound, public SkillGameStage {
public:
    using LevelType = SharedUtil::LevelTypeEnum;
    enum class SkillGameState { Loading, Setup, Starting, Playing, EndGame_Victory, EndGame_Loosing };

    static inline engine::Ref<SkillGameManagerScript> instance;

    SkillGameState currentState = SkillGameState::Loading;
    LevelType levelType{};
    engine::Ref<GameManagerScript> gameManagerScript;
    engine::Ref<ISkillGameManager> skillGameManager;
    engine::Ref<IPianoSkillGame> skillGameManagerPiano;  // the same one, where it is that

    // A manager may change these four while it is set up.
    int skillGameTries = 6;
    int oneStarGoal = 2, twoStarGoal = 4, threeStarGoal = 5;

    engine::Ref<scoreScript> scoreGOScript;
    Thing turnCounter, endSkillGameGO;
    std::shared_ptr<engine::AudioClip> goodSound, badSound;
    engine::Ref<KelvaroRhythmMetronome> kelvaroRhythmMetronome;
    engine::Ref<engine::Slider> pianoTempoSlider;  // in per cent
    float startSpeed = 0;                          // of the piano game, before that was first applied
    bool startSpeedSet = false;

    // For developers.
    bool useDebugSkipPlaybackCorrect = false;
    bool useDebugNonRandomPool = false;

    /// The instrument list of this level; none in a scene without.
    engine::SceneObject* instrumentSlider() const;
    CharacterScripts& characterScripts() const;

    // The game.

    void setupSkillGame();
    void startSkillGame();
    void nextRound();
    /// Only the first call counts. A lost game saves nothing.
    void endGame(bool victory);
    void updateSkillGameProgress();
    /// For developers.
    void EndGameWithFullStars();

    // Answers: SkillGameAnswers.cpp

    /// A wrong answer ends the round, and so does the last right one.
    bool checkAnswerOption_Internal(SkillGame::IOptionButton& optionButton);
    /// Retired; it throws.
    bool checkAnswer_Internal(int buttonNr);
    void wrongAnswer();
    /// Counts what is found, and silences the musician who plays that instrument.
    void ProcessInstrumentGameAnswer(int answer);
    void replayCorrectNotationAndThenInvokeNextRound();
    void replayCorrectInstrumentFindAndThenInvokeNextRound();

    // Songs: SkillGameSongs.cpp

    /// `nr` is the song's place in the pool. Karaoke takes its recordings from `kelvaroLevel`.
    void setMidiFileOnCharacter(CharacterScript& characterScript, Song midifile, bool play, int nr,
                                const std::function<void()>& afterLoading = {},
                                const KelvaroLevelSO* kelvaroLevel = nullptr);
    engine::Routine waitAndThenPlayMidi(engine::Ref<MidiSeqKaraokeScript> songPlayer, float wait);
    /// 1.2 seconds later; the level's metronome starts with it.
    void changeMidiInstruments(const Numbers& instrumentsToUse, engine::SceneObject* instrumentListToUse);
    bool checkIfWeShouldUseMetronome() const;
    void addTimeKeeperBeat(int timeSignatureNumerator);
    void TimeKeeper_OnBeat(int beat);
    /// Takes the value of `pianoTempoSlider`; called with a slider it does nothing.
    void ChangeTempoWithSlider(engine::Slider* slider = nullptr);

    void onCreate() override;
    void onStart() override;

    MORE_FIELDS(SkillGameStage, skillGameTries, oneStarGoal, twoStarGoal, threeStarGoal, turnCounter,
                endSkillGameGO, goodSound, badSound, kelvaroRhythmMetronome, pianoTempoSlider,
                useDebugSkipPlaybackCorrect, useDebugNonRandomPool)
    OPERATIONS(setupSkillGame, EndGameWithFullStars)

private:
    template <class... Types>
    bool isType(Types... types) const {
        return ((levelType == types) || ...);
    }
    bool findGameManager();
    void loadBackground();
    void SetupSkillGameManagerFromLevelType();
    engine::Component* LoadSkillGameType(std::string_view className);
    void setupSoundDetection();
    void celebrate();

    void endRound(bool correct);
    void replayRightAnswer(bool withBall, float pause);
    bool replayWithNotation(CharacterScript& character, bool withBall, float pause);
};

}  // namespace Kelvaro
