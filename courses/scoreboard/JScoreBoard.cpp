#include "courses/scoreboard/JScoreBoard.h"

#include "app/localization/Worded.h"
#include "courses/content/SelectedLevel.h"
#include "courses/scoreboard/ISungGame.h"
#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JScoreBoard);

namespace {

constexpr int allStars = 3;
constexpr double beat = 0.15;  // seconds between two things that the board shows

std::string verdictFor(int starCount) {
    constexpr std::array verdicts{"Needs more practice.", "Could be improved.", "Good results!",
                                  "Great results!"};
    return worded("score_verdict_" + std::to_string(starCount), verdicts[starCount]);
}

/// Whatever isn't sung has no score to fall short of.
JLevelProgress karaokeStars() {
    const auto* game = world().find<ISungGame>();
    const auto singing = game ? game->singing() : std::nullopt;
    return singing.value_or(JLevelProgress{.star1 = 1, .star2 = 1, .star3 = 1});
}

}  // namespace

void JScoreBoard::show(const JLevelProgress& result) {
    for (int i = 0; i < allStars; ++i)
        stars.at(i)->setActive(result.GetStarOfType(JLevelProgress::StarType(i)) > 0);
    if (wordFound) {
        correctRow->hide();
        foundRow->setActive(*wordFound);
    }
    reportText->text = verdictFor(result.GetStarCount());
    showMonster(result.GetStarCount());
    object().show();
}

void JScoreBoard::showMonster(int monsterNr) {
    monster_ = kelvaroMonsters.at(monsterNr) ? kelvaroMonsters[monsterNr] : kelvaroMonsters[0];
    if (monster_) monster_->show();
}

void JScoreBoard::playAgain() {
    if (firstSight_.isAnswered()) onAgain();
}

void JScoreBoard::goOn() {
    if (firstSight_.isAnswered()) onContinue();
}

void JScoreBoard::onStart() {
    firstSight_.begin();
    if (autoInit) saveProgress();
    run(coverGame());
    run(animateAllTextObjectsOnScreen());
}

/// The game on the canvas below is locked at once, and no longer drawn when the board's sky hides it.
Routine JScoreBoard::coverGame() {
    const SceneObject* holder = object().parent();
    Canvas* canvas = holder ? holder->getAbove<Canvas>() : nullptr;
    if (!canvas) co_return;
    const Ref<CanvasGroup> game = &canvas->object().getOrAdd<CanvasGroup>();
    game->interactable = game->takesHits = false;
    co_await seconds(0.3);
    game->alpha = 0;
}

/// A song's result takes the place of the one before, better or not.
void JScoreBoard::saveProgress() {
    JLevelProgress result = karaokeStars();
    result.time = float(timeValue);
    result.faults = faultsValue;
    result.rereads = reReadsValue;
    if (const auto level = SelectedLevel::find()) {
        level->finish(result, result.GetStarCount());
        levelName->text = level->title;
    }
    for (auto& figure : {time, faults, reReads})
        for (Label* label : figure->object().parent()->getAll<Label>(/*inactiveToo=*/true))
            label->text.clear();
    show(result);
}

Routine JScoreBoard::animateAllTextObjectsOnScreen() {
    std::array<bool, allStars> isEarned{};
    for (int i = 0; i < allStars; ++i) {
        isEarned[i] = stars.at(i)->isActive();
        stars[i]->hide();
    }
    const std::array figures{time, faults, reReads};
    const std::array values{timeValue, faultsValue, reReadsValue};
    for (int i = 0; i < allStars; ++i) {
        const std::string_view unit = i == 0 ? " sec" : "%";
        if (wordFound && figures[i] == faults)
            foundRow->child("row")->show();
        else if (!hideText)
            co_await countUp(figures[i], values[i], unit);
        revealStar(i, isEarned[i]);
        co_await seconds(beat);
    }
    praise(int(std::ranges::count(isEarned, true)));
}

/// In strides at first and one by one at the end, so that the figure comes to rest.
Routine JScoreBoard::countUp(Ref<Label> figure, int value, std::string_view unit) {
    figure->object().parent()->show();
    figure->object().show();
    figure->isBold = true;
    constexpr double shortest = 1 / 60.;  // seconds that a number stands
    const double wait = value < 1 ? 0.25 : std::max(starStartTime / double(2 * value), shortest);
    double due = Time::now;
    for (int counter = 0, step = value / 200 + 2; counter <= value; counter += step) {
        figure->text = std::to_string(counter);
        if (value < counter + 10 * step) step = 1;
        tick(float(counter) / float(std::max(value, 1)));
        // A slow computer leaves out numbers, not time.
        for (due += wait; due - Time::now > Time::delta / 2;) co_await nextFrame();
    }
    figure->text += unit;
    co_await seconds(beat);
    figure->isBold = false;
}

/// Ever higher, and no faster than an ear tells apart: a tick in each frame would be a buzz.
void JScoreBoard::tick(float share) {
    if (Time::now < nextTick_) return;
    nextTick_ = Time::now + 0.07;
    tickAudioSource->pitch = 1 + share / 2;
    tickAudioSource->play();
}

void JScoreBoard::revealStar(int index, bool isEarned) {
    SceneObject& star = *stars[index];
    star.parent()->show();
    star.setActive(isEarned);
    AudioSource& chime = *starsAudioSources.at(index);
    chime.volume = isEarned ? 1 : 0.15f;
    chime.play();
}

void JScoreBoard::praise(int starCount) {
    voice->clip = kindWords.at(starCount);
    voice->playDelayed(0.4);  // the last star is still ringing
    if (monster_) monster_->getBelow<Animator>()->play(starCount > 1 ? "cheer" : "wave");
    if (starCount == allStars) celebration->show();
}

}  // namespace Kelvaro
