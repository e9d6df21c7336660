/*
 * Plays the challenges as a chain of calls with pauses between them. A right drop goes through
 * `completeStep` to `advanceChallengeStep`, which prepares the shelf for the next step or moves on
 * to the next challenge. `isOpen_` is the gate: during the pauses it is false, and a drop then
 * neither completes a step nor counts as a fault. The last challenge becomes `isForFun`, so it
 * never runs out of steps.
 */
#include "challenges/steps/JSteps.h"

#include "challenges/picture/BlackAndWhite.h"
#include "challenges/picture/JScene.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(PencilScript);
REGISTER(JSteps);

namespace {
constexpr float beforeFirstChallenge = 2.5f, afterChallenge = 1.5f, afterNumber = 1.5f;  // seconds
}

JChallenge* JSteps::challenge() const {
    return activeChallenge < std::ssize(challenges) ? challenges[activeChallenge].get() : nullptr;
}

int JSteps::scoredRounds() const {
    int steps = 0;
    // The last challenge is for fun and isn't scored: with 3, 4 and 2 steps this gives 7.
    for (int i = 0; i + 1 < std::ssize(challenges); ++i) steps += challenges[i]->stepCount();
    return steps;
}

// From challenge to challenge

void JSteps::begin() {
    checkIfWeShouldUseNewChallenges();
    for (const auto& layer : {New, Obj}) convertToBlackAndWhite(layer.get());
    scene().gameStatusUI->SwitchToAltMode();
    callLater(&JSteps::startNewChallenge, beforeFirstChallenge);
}

void JSteps::checkIfWeShouldUseNewChallenges() {
    if (challengesNew && challengesNew->useNewChallenges) challenges = challengesNew->populateChallenges();
    // A challenge without steps would open with nothing that a drop could complete, and the level
    // would stand still there.
    std::erase_if(challenges, [](const auto& challenge) { return challenge->actions.empty(); });
}

void JSteps::startNewChallenge() {
    // This comes by a delayed call, and the scene may have ended in the meantime.
    if (scene().isOver()) return;
    if (const JChallenge* next = challenge()) {
        isOpen_ = true;
        scene().gameStatusUI->startTimer();
        scene().instructions->readInstructions(next->instructionAudio, next->instructionText);
        setupShelf();
        if (next->highLightSteps) highLightSteps();
        scene().helpImage->hide();
    }
    // Called even when there is no challenge, so that an empty level still gets its button.
    ShowScoreBoardButtonIfNeeded();
}

void JSteps::advanceChallengeStep() {
    // Must come before `setupShelf`, which leaves the shelf where it is while `numberColored` is
    // set.
    resetNumber();
    isOpen_ = challenge()->expectedStep().has_value();
    if (!isOpen_) advanceChallenge();
    setupShelf();
}

void JSteps::advanceChallenge() {
    ++activeChallenge;
    shelfSetupDoneForThisChallenge = false;
    usedColorGO.clear();
    scene().instructions->endInstruction();
    if (!challenge()) return;
    scene().gameStatusUI->stopTimer();
    scene().celebrate();
    // With `narrative` on, the recording menu takes this turn, and nothing here starts the next
    // challenge.
    if (JUserManager::Instance->narrative)
        scene().callLater(&JScene::showRecordingMenu, afterChallenge);
    else
        callLater(&JSteps::startNewChallenge, afterChallenge);
}

void JSteps::ShowScoreBoardButtonIfNeeded() {
    if (activeChallenge + 1 < std::ssize(challenges)) return;
    // From now on `expectedStep` stays at 0 and each step can be repeated, so `advanceChallenge`
    // isn't reached again.
    if (challenge()) challenge()->isForFun = true;
    scene().stopScoring();
    showScoreBoardButton->show();
    colorControls->openComplexSidebar();
    makeEverythingWhite();
}

void JSteps::makeEverythingWhite() {
    isColored = false;
    for (const auto& layer : {New, Obj}) clearTints(layer.get());
    // Results of other kinds, such as things from the toolbar, stay in the picture.
    showResults([](JActions kind) { return IsColorAction(kind) || IsFormAction(kind); }, /*areShown=*/false);
}

void JSteps::showResults(bool (*kind)(JActions), bool areShown) {
    for (const auto& done : challenges)
        for (int step = 0; step < done->stepCount(); ++step)
            if (kind(done->actions[step]) && done->result(step)) done->result(step)->setActive(areShown);
}

/// The rings, boxes and lines around things are no part of the picture.
void JSteps::ColorAll() {
    isColored = true;
    // This also shows the results of steps that were never carried out.
    showResults([](JActions kind) { return !IsFormAction(kind); }, /*areShown=*/true);
    restoreColors(New.get());
}

// The shelf

void JSteps::setupShelf() {
    JShelf& shelf = *scene().shelfScript;
    // `challenge()` may be null after the last one, but `isOpen_` is false then. Without a step
    // the code returns below before it would read the challenge.
    const auto step = isOpen_ ? challenge()->expectedStep() : std::nullopt;
    const JActions wanted = step ? challenge()->actions[*step] : JActions::None;
    colorControls->useSimpleSidebar(IsColorAction(wanted));
    if (IsFormAction(wanted)) return shelf.offer(*shelf.formsShelf);
    if (!step || IsColorAction(wanted) || challenge()->toolbarItems.empty()) {
        // A number that was just tapped keeps its shelf in sight, so that its tint can be seen.
        if (!numberColored) shelf.animateShelfOffScreen();
        return;
    }
    SceneObject& layout = shelf.layoutFor(*challenge());
    // The shelf is filled once for each challenge, and later steps offer the same layout again.
    // `advanceChallenge` clears the flag.
    if (!std::exchange(shelfSetupDoneForThisChallenge, true)) {
        JShelf::fill(layout, *challenge(), wanted == JActions::Count);
        convertToBlackAndWhite(&layout);
    }
    shelf.offer(layout);
}

void JSteps::highLightSteps() {
    for (int step = 0; step < challenge()->stepCount(); ++step) {
        const SceneObject* target = challenge()->target(step);
        if (!target) continue;
        SceneObject& marker = scene().mark(*pencilDrawImage, *target);
        // By this number `completeStep` finds the marker and removes it.
        marker.getOrAdd<PencilScript>().pencilNumber = step;
    }
}

bool JSteps::help() {
    const auto step = isOpen_ ? challenge()->expectedStep() : std::nullopt;
    SceneObject* target = step ? challenge()->target(*step) : nullptr;
    if (!target) return false;
    scene().showHelpAt(*target);
    for (JDragObject* offered : world().findAll<JDragObject>()) {
        // A pencil already used in free colouring is passed over, even where the challenge would
        // take it again.
        if (!challenge()->fits(*step, offered->asDrop()) || std::ranges::count(usedColorGO, Ref(offered)) > 0)
            continue;
        const bool isTapped = offered->isNumberCard();
        scene().hand->show({&offered->object(), isTapped ? nullptr : target, isTapped});
        break;
    }
    // The target has been pointed out by now, so this counts as help even if no offered thing
    // fits.
    return true;
}

// Steps

bool JSteps::checkForCorrectChallengeStep(JDragObject& dropped) {
    const Drop drop = dropped.asDrop();
    // `isOpen_` is asked first because there may be no challenge. A pencil that is used up finds
    // no step, and is a fault unless it was let go at home.
    const bool isUsedUp =
        isOpen_ && challenge()->sameColorNotAllowed && std::ranges::count(usedColorGO, Ref(&dropped)) > 0;
    const auto step = isOpen_ && !isUsedUp ? challenge()->stepFor(drop) : std::nullopt;
    if (step)
        completeStep(*step, dropped);
    else if (isOpen_ && !dropped.hasComeBack())
        scene().addFault(drop.point);
    return step.has_value();
}

void JSteps::completeStep(int step, JDragObject& dropped) {
    JChallenge& current = *challenge();
    // Has to precede `advanceChallengeStep`, which asks for the first step that isn't done.
    current.markDone(step);
    isColored = true;
    scene().playCorrectSound();
    if (SceneObject* result = current.result(step)) {
        scene().reveal(*result);
        if (auto* coloring = result->get<JColoring>()) coloring->paint(dropped.color);
    }
    // Only free colouring uses a pencil up; after a `ColorRed` step the red one can serve again.
    if (current.actions[step] == JActions::ColorFree) usedColorGO.push_back(&dropped);
    for (PencilScript* marker : world().findAll<PencilScript>())
        if (marker->pencilNumber == step) world().destroy(marker->object());
    if (!dropped.isNumberCard()) return advanceChallengeStep();
    // Closed for the 1.5 seconds in which the number stays tinted, so a quick second tap does
    // nothing.
    isOpen_ = false;
    colorNumber(dropped);
    callLater(&JSteps::advanceChallengeStep, afterNumber);
}

void JSteps::colorNumber(JDragObject& card) {
    numberColored = &card;
    card.draggable = false;
    card.get<Image>()->color = JShelf::rightTint;
}

void JSteps::resetNumber() {
    if (const auto card = std::exchange(numberColored, nullptr)) card->get<Image>()->color = Color::white();
}

}  // namespace Kelvaro
