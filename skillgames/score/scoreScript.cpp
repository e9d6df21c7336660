/*
 * Keeps the score of a game, lights stars as goals are reached and stages the finale. An answer
 * passes from answerWas through addScore to lightStars, which saves a new star count at once, and
 * then on to the turn counter. At the end endGameStarMovement starts timed routines for the stars,
 * a fanfare and the theme music, all chosen from the same score and star count.
 * setupScoreAndTurnCounter sets goals and tries but leaves score, tries and stars alone.
 */
#include "skillgames/score/scoreScript.h"

#include "courses/musicians/CharacterScript.h"
#include "courses/musicians/GameHelper.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/midi/Midi.h"
#include "engine/ui/Image.h"
#include "playerdata/UserManagerScript.h"
#include "skillgames/score/turnCounterScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(scoreScript);

void scoreScript::setupScoreAndTurnCounter(int setScoreTries, int setOneStarGoal, int setTwoStarGoal,
                                           int setThreeStarGoal) {
    scoreMaxTries = setScoreTries;
    oneStarGoal = setOneStarGoal;
    twoStarGoal = setTwoStarGoal;
    threeStarGoal = setThreeStarGoal;
    turnCounter->get<turnCounterScript>()->setupTurnCounter(setScoreTries);
}

void scoreScript::answerWas(bool right) {
    if (right) addScore();
    ++tries;
    turnCounter->get<turnCounterScript>()->answerWas(right);
}

void scoreScript::addScore() {
    ++score;
    lightStars();
}

bool scoreScript::lightStars() {
    const int goals[]{oneStarGoal, twoStarGoal, threeStarGoal};
    const Thing stars[]{star1, star2, star3};
    const int before = starCount;
    // Starts after the stars already lit, so none is filled twice, and one call can light several.
    // With goals 2, 4 and 5, one star lit and a score of 4, the second star is filled and
    // "StarScoreAnimation2" plays; the third waits for 5.
    for (int i = starCount; i < 3; ++i) {
        if (score < goals[i]) continue;
        starCount = i + 1;
        fill(*stars[i]);
        Animator& animator = *get<Animator>();
        animator.setEnabled(true);
        animator.play("StarScoreAnimation" + std::to_string(starCount));
    }
    if (starCount == before) return false;
    keepStars(starCount);
    return true;
}

void scoreScript::keepStars(int stars) {
    if (const auto level = SelectedLevel::find()) level->keepStars(stars, play_);
}

void scoreScript::fill(SceneObject& star) {
    star.get<Image>()->overridePicture = filledStar;
    get<AudioSource>()->play();
}

void scoreScript::endGameStarMovement() {
    for (const Thing& star : {star1, star2, star3}) star->hide();
    // The starts lie 1.1 seconds apart and a star takes 0.7 to grow and shrink, so each is done
    // before the next begins.
    if (score >= oneStarGoal) run(grow(endGameStar1, 2.05f));
    if (score >= twoStarGoal) run(grow(endGameStar2, 3.15f));
    if (score >= threeStarGoal) run(grow(endGameStar3, 4.25f));
    if (starCount <= 0) confetti->hide();

    // Muting skips the fanfare and the theme music, but the stars above still grow. Without a user
    // manager nothing counts as muted.
    if (UserManagerScript::instance && userManager().pdata().muteBackgroundSound) return;
    // The theme waits longer the more stars there are to show: with two or three it comes at 7.5
    // seconds, after the last star has settled at 4.95.
    callLater(&scoreScript::startThemeMusicShort, starCount <= 0 ? 5.5f : starCount == 1 ? 6.4f : 7.5f);
    if (starCount <= 0) return;
    playFanfare(score >= threeStarGoal ? trumpetVictory3
                : score >= twoStarGoal ? trumpetVictory2
                                       : trumpetVictory1);
}

Routine scoreScript::grow(Thing star, float delay) {
    constexpr float half = 0.35f;
    co_await seconds(delay);
    // Switched off before the scale is read and tweened, so that the animator can't write to the
    // star at the same time.
    get<Animator>()->setEnabled(false);
    const Vec3 scale = star->transform.localScale();
    co_await tween(*star).scaleTo(scale * 1.25f, half).ease(Ease::Linear);
    // The picture changes and the sound plays at the peak, 1.25 times the usual size. The way back
    // isn't awaited; the routine ends while the star still shrinks.
    fill(*star);
    tween(*star).scaleTo(scale, half).ease(Ease::Linear);
}

/// Their players start by themselves once they are shown.
void scoreScript::playFanfare(const std::shared_ptr<MidiSong>& fanfare) {
    for (const Thing& musician :
         {monsterPlayingInstrument1, monsterPlayingInstrument2, monsterPlayingInstrument3}) {
        MidiSeqKaraokeScript& player = *musician->get<CharacterScript>()->midiSeqKaraokeScript();
        // Has to be set before show(), which starts the player.
        player.midiFileTextAsset = fanfare;
        player.object().show();
    }
}

void scoreScript::startThemeMusicShort() { kelvaroThemeMusicShort->get<AudioSource>()->setEnabled(true); }

void scoreScript::celebrate1() {
    struct Chord {
        int firstNote, secondNote, velocity;
        float start, end;  // seconds
    };
    constexpr Chord flourish[]{{70, 72, 77, 0, 0.162f},
                               {73, 71, 77, 0.117f, 0.27f},
                               {73, 75, 94, 0.31f, 0.536f},
                               {74, 76, 94, 0.536f, 0.911f},
                               {60, 64, 111, 1.176f, 1.605f}};
    CharacterScript& first = *monsterPlayingInstrument1->get<CharacterScript>();
    CharacterScript& second = *monsterPlayingInstrument2->get<CharacterScript>();
    midi().out.programChange(Util::GameHelper::InstrumentToProgramEnum(first.currentActiveInstrumentName), 0);
    // All chords are scheduled in this one call, each by its own start time, so nothing waits
    // here. Every chord is split between the two musicians: the first has 70 for the one and 72
    // for the other.
    for (const Chord& chord : flourish) {
        first.playNoteForDurationAfterDelay(chord.firstNote, chord.velocity, 0, chord.end, chord.start);
        second.playNoteForDurationAfterDelay(chord.secondNote, chord.velocity, 0, chord.end, chord.start);
    }
}

}  // namespace Kelvaro
