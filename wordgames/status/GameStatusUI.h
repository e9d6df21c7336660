#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "courses/scoreboard/JScoreBoard.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "wordgames/status/StarRule.h"
#include "wordgames/status/Stars.h"
#include "wordgames/status/Timer.h"

namespace Kelvaro {

/// How a round comes to its end. An `Open` one, such as a guess that wasn't right yet, goes by the round that
/// decides: it is right if that is solved, and a fault if that is lost.
enum class RoundEnd { Solved, Lost, Open };

/// The scorer of a word game or picture challenge. The game tells it of each fault, hint and solved
/// round; it times the rounds and fills the gauges. `saveProgress` ends the level: the stars are
/// judged (StarRule.h), kept, and shown on the score board.
///
/// Scenes take it from templates/wordgames/GameStatus.json.
class GameStatusUI : public engine::Component {
public:
    int maxTime = 40;                     // seconds that one round should take, or `Timer::untimed`
    int maxFaults = 0, maxHints = 0;      // per cent; the targets that the score board names
    int correctRoundsNeededForStars = 5;  // so many fill the gauge of faults, and that of hints
    engine::Color hintsColor;             // in which games mark what a hint has given away

    engine::Ref<engine::Label> score;  // for games that show a count; or none
    engine::Ref<Timer> timer;
    engine::Ref<Stars> stars;
    engine::Ref<JScoreBoard> jScoreBoard;
    engine::Ref<engine::SceneObject> hintButton;  // or none

    engine::Ref<engine::AudioSource> audioSource;
    std::shared_ptr<engine::AudioClip> correctSound, wrongSound, hintSound;

    std::vector<engine::Ref<engine::Drawable>> imagesToChangeInAltMode;
    engine::Color altModeColour;

    // The open round.

    bool correctRound = true;  // no fault so far
    bool hintThisRound = false;
    bool timerStopped = false;
    float currentTime = 0;  // seconds

    // Rounds so far. Those with a fault or a hint count at once, the others when they are closed.

    int totalChallenges = 0;
    int correct = 0, faults = 0;
    int hintsNotUsedInRound = 0, hintsGiven = 0;
    float totalTime = 0;                              // seconds
    float correctPercentage = 0, hintPercentage = 0;  // without a fault, without a hint

    /// Makes each gauge full just when its star is safe: for more than three in five of so many rounds, or
    /// for the time of all of them.
    void expectRounds(int rounds) {
        expectedRounds_ = rounds;
        correctRoundsNeededForStars = rounds * 3 / 5 + 1;
    }
    /// Has the bar show what is left of a round's time.
    void startCountdown() { timer->startNewTimer(float(maxTime)); }

    /// Closes the round, tells the child how it went, and opens the next.
    void closeRound(RoundEnd end);
    void Correct() { closeRound(RoundEnd::Solved); }
    /// In a round that goes on, or that is lost with it.
    void FaultMade(bool startNewChallenge);
    void HintGiven();
    /// Closes the round without a sound.
    void StartingNewChallenge();
    /// Judges and stores the level, which counts from then on. For a game that lets its last answer be seen
    /// before the board comes.
    void keepResult();
    /// Of this play; none before it is kept.
    const std::optional<JLevelProgress>& result() const { return result_; }
    /// Ends the level; only the first call counts.
    void saveProgress();
    /// For a level with nothing to play: says why, and leads back to the map. Nothing is stored or paid.
    /// `fault` is that of content which the scene holds, not the level.
    void refuseLevel(const std::string& fault = {});

    void playSound(std::shared_ptr<engine::AudioClip> sound);
    void stopTimer() { timerStopped = true; }
    void startTimer() { timerStopped = false; }
    /// Until it is released by all who hold it the clock stands still, whoever starts it meanwhile.
    void holdTimer() { ++timerHolds_; }
    void releaseTimer() { --timerHolds_; }
    void HideHintButton();
    /// Other colours, to be seen over a black-and-white picture.
    void SwitchToAltMode();

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

    FIELDS(maxTime, maxFaults, maxHints, correctRoundsNeededForStars, hintsColor, score, timer, stars,
           jScoreBoard, hintButton, audioSource, correctSound, wrongSound, hintSound, imagesToChangeInAltMode,
           altModeColour)
    OPERATIONS(Correct, FaultMade, HintGiven, saveProgress, stopTimer, startTimer)

private:
    void markFault();
    void countTowards(Stars::Index star, int& rounds);
    LevelPlay play() const;
    void showScoreBoard(const JLevelProgress& result);
    void reportFinished(int starCount) const;

    int expectedRounds_ = 5;
    int openRounds_ = 0;  // closed, and neither right nor a fault yet
    int timerHolds_ = 0;
    std::optional<JLevelProgress> result_;
    bool isFinished_ = false;
};

/// Why a set of words has none for a game, for `refuseLevel`.
std::string noWordOfAtMost(std::size_t letters, const engine::ContentAsset& set);

}  // namespace Kelvaro
