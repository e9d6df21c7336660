/*
 * Keeps the score of a level round by round and turns it into stars at the end. onFrame gathers
 * the open round's time, while faults and hints set flags that make each count once per round.
 * Solved, lost and open rounds all pass through StartingNewChallenge, which books the round,
 * updates percentages and gauges, and resets the flags for the next. At the end keepResult judges
 * and stores the level once, and saveProgress shows that result on the board.
 */
#include "wordgames/status/GameStatusUI.h"

#include <cmath>

#include "app/GameManagerScript.h"
#include "app/localization/Worded.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/Refusal.h"
#include "courses/content/SelectedLevel.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/graphics/Graphics.h"
#include "wordgames/content/LevelChoice.h"

namespace Kelvaro {

using namespace engine;

REGISTER(GameStatusUI);

namespace {

/// Multiplies first: 3 of 5 has to be exactly 60, which earns no star.
float percentage(int part, int whole) { return std::max(0.f, 100.f * float(part) / float(whole)); }

std::string targetText(int percent) {
    return worded("score_target", "A star for more than {0}%", std::to_string(percent));
}

bool isStoryQuizSelected() {
    const KelvaroReadingLevel* level = LevelChoice::current().level;
    return level && level->kelvaroReadingLevelType == KelvaroReadingLevelType::QuizStory;
}

}  // namespace

// The doubling has to come before the timer is filled, so that the bar gets the longer time as
// well: 40 seconds become 80. The judging and the board's target use the same maxTime.
void GameStatusUI::onCreate() {
    // A story has to be read before its question can be answered.
    if (maxTime != Timer::untimed && isStoryQuizSelected()) maxTime *= 2;
    timer->totaltimer = timer->currentTimer = float(maxTime);
}

void GameStatusUI::onStart() { graphics().prepare(jScoreBoard->object()); }

void GameStatusUI::onFrame() {
    const bool isRunning = !timerStopped && timerHolds_ == 0;
    if (maxTime != Timer::untimed && isRunning) currentTime += Time::delta;
}

// Rounds

void GameStatusUI::closeRound(RoundEnd end) {
    if (end == RoundEnd::Lost) return FaultMade(/*startNewChallenge=*/true);
    if (end == RoundEnd::Open) {
        // Clearing correctRound keeps the round out of the count of right ones for now. If it
        // already had a fault, that has been counted, and nothing is added to openRounds_.
        openRounds_ += std::exchange(correctRound, false);
    } else {
        playSound(correctSound);
        // The open rounds now count as right: after two of them, a solved round without a fault
        // raises correct by three, the last one in StartingNewChallenge.
        correct += std::exchange(openRounds_, 0);
    }
    StartingNewChallenge();
}

// Only the first fault of a round counts. The cleared flag also keeps StartingNewChallenge from
// counting the round as right.
void GameStatusUI::markFault() {
    if (std::exchange(correctRound, false)) ++faults;
}

void GameStatusUI::FaultMade(bool startNewChallenge) {
    markFault();
    playSound(wrongSound);
    if (!startNewChallenge) return;
    faults += std::exchange(openRounds_, 0);
    StartingNewChallenge();
}

void GameStatusUI::HintGiven() {
    // Further hints in the same round make the sound but don't count again.
    if (!std::exchange(hintThisRound, true)) ++hintsGiven;
    playSound(hintSound);
}

void GameStatusUI::StartingNewChallenge() {
    // Raised first, so that the percentages below never divide by zero.
    ++totalChallenges;
    if (correctRound) countTowards(Stars::correctStar, correct);
    if (!hintThisRound) countTowards(Stars::hintStar, hintsNotUsedInRound);
    // Moves the round's time into the total before play() is judged, and starts the next round at
    // zero.
    totalTime += std::exchange(currentTime, 0.f);
    correctPercentage = percentage(correct, totalChallenges);
    hintPercentage = percentage(totalChallenges - hintsGiven, totalChallenges);
    // It waits while the rounds so far have taken too long together.
    if (judgeLevel(play()).star1)
        stars->UpdateStarFill(Stars::timeStar, float(totalChallenges) / float(expectedRounds_));
    correctRound = true;
    hintThisRound = false;
}

LevelPlay GameStatusUI::play() const {
    return {.rounds = totalChallenges,
            .seconds = totalTime,
            .secondsPerRound = maxTime,
            .correctPercentage = correctPercentage,
            .hintPercentage = hintPercentage};
}

// Raises the caller's counter as well as the gauge. After expectRounds(5) the gauge needs 5 * 3 /
// 5 + 1 = 4 rounds, so the third one fills it to 0.75.
void GameStatusUI::countTowards(Stars::Index star, int& rounds) {
    stars->UpdateStarFill(star, float(++rounds) / float(correctRoundsNeededForStars));
}

// The end of the level

void GameStatusUI::keepResult() {
    // A result that is already kept stays, and a refused level gets none.
    if (result_ || isFinished_) return;
    result_ = judgeLevel(play());
    const auto& game = GameManagerScript::instance;
    // A trial has its result for the score board, but it is neither stored nor reported.
    if (game && game->currentVisit().isTrial) return;
    if (const auto level = SelectedLevel::find()) {
        level->finish(mergeToBestProgress(*result_, level->storedResult()), result_->GetStarCount());
        jScoreBoard->levelName->text = level->title;
    }
    reportFinished(result_->GetStarCount());
}

void GameStatusUI::saveProgress() {
    keepResult();
    // Reading result_ is sound here: while isFinished_ is false, keepResult has just filled it or
    // had done so before. After refuseLevel the flag is set and no board appears.
    if (!std::exchange(isFinished_, true)) showScoreBoard(*result_);
}

std::string noWordOfAtMost(std::size_t letters, const ContentAsset& set) {
    return set.path() + ": " +
           worded("level_refused_long", "it has no word of at most {0} letters", std::to_string(letters));
}

void GameStatusUI::refuseLevel(const std::string& fault) {
    isFinished_ = timerStopped = true;
    const KelvaroReadingLevel* level = LevelChoice::current().level;
    // The level's own fault goes first, then the one passed in, then a general sentence.
    std::string why = level ? level->contentFault() : "";
    if (why.empty()) why = fault;
    if (why.empty())
        why = (level ? level->path() + ": " : "") +
              worded("level_refused_why", "there is nothing in it that the game can play");
    refuse(why, AfterRefusal::BackToMap);
}

void GameStatusUI::showScoreBoard(const JLevelProgress& result) {
    JScoreBoard& board = *jScoreBoard;
    board.timeValue = int(std::nearbyint(result.time));  // halves go to the even neighbour
    board.faultsValue = result.faults;
    board.reReadsValue = result.rereads;
    board.time->text = std::to_string(board.timeValue);
    board.faults->text = fmt::format("{:.7g}%", correctPercentage);
    board.reReads->text = fmt::format("{:.7g}%", hintPercentage);

    // The target covers all rounds booked: 40 seconds for each of 5 rounds make 200. If it isn't
    // above zero, the board names no target time.
    const int target = maxTime * totalChallenges;
    board.targetTime->text =
        target > 0 ? worded("score_target_time", "A star for less than {0} sec", std::to_string(target)) : "";
    board.targetFaults->text = targetText(maxFaults);
    board.targetReReads->text = targetText(maxHints);
    board.show(result);
}

void GameStatusUI::reportFinished(int starCount) const {
    const auto& game = GameManagerScript::instance;
    const Json values = {{"KelvaroCourse", game && game->kelvaroCourse ? game->kelvaroCourse->iD() : "Test"},
                         {"LevelNr", game ? game->selectedLevelNr : 0},
                         {"Time", totalTime},
                         {"Correct", correctPercentage},
                         {"Hints", hintPercentage},
                         {"Stars", starCount}};
    KelvaroAnalytics::KFirebase::logEvent("FinishedChallenge", values);
    KelvaroAnalytics::KAmplitude::logEvent("FinishedChallenge", values);
}

// Sounds and looks

void GameStatusUI::playSound(std::shared_ptr<AudioClip> sound) {
    audioSource->volume = 0.75f;
    audioSource->clip = std::move(sound);
    // A slightly different pitch each time keeps a sound that is often repeated from being quite
    // the same.
    audioSource->pitch = Random::real(0.98f, 1);
    audioSource->play();
}

void GameStatusUI::HideHintButton() {
    if (hintButton) hintButton->hide();
}

void GameStatusUI::SwitchToAltMode() {
    for (auto& image : imagesToChangeInAltMode) image->color = altModeColour;
}

}  // namespace Kelvaro
