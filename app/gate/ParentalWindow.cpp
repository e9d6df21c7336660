/*
 * Asks for a square and lets the waiting action or screen through once the answer is right. Each
 * time the window is enabled, `askAnew` checks whether the gate rests, puts the buttons back and
 * picks a question. The answer comes back through `answered`, which counts it in the shared
 * `GateRest` and then either opens the way or closes the window. Disabling it drops whatever was
 * waiting.
 */
#include "app/gate/ParentalWindow.h"

#include <cmath>

#include "app/gate/GateRest.h"
#include "app/road/SceneHelper.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/ui/forms/Dialog.h"

namespace Kelvaro {

REGISTER(ParentalWindow);

ParentalWindow* ParentalWindow::find() { return engine::world().find<ParentalWindow>(/*inactiveToo=*/true); }

void ParentalWindow::ask(std::function<void()> action) {
    action_ = std::move(action);
    object().show();
}

// Also drops a waiting action, so a screen and an action from `ask` don't compete. `onDisable`
// relies on this to forget both.
void ParentalWindow::setScreenToOpen(const std::string& screen) {
    screenToOpen = screen;
    action_ = nullptr;
}

void ParentalWindow::answered(bool isRight) {
    if (auto* gateRest = GateRest::find()) gateRest->count(isRight);
    if (isRight) return letThrough();
    // No second answer may be judged while the window waits to close; `askAnew` switches this on
    // again.
    answer->checkIfDroppedObjectMatchesAnswer = false;
    run(closeAfterMistake());
}

/// As its cross does.
engine::Routine ParentalWindow::closeAfterMistake() {
    co_await engine::seconds(0.7f);  // it is seen and heard that it was wrong
    get<engine::Dialog>()->cancel->click();
}

void ParentalWindow::letThrough() {
    // Hiding forgets both.
    const std::function<void()> action = action_;
    const std::string screen = screenToOpen;
    // Hidden before anything happens, so an action that asks again isn't hidden straight
    // afterwards.
    object().hide();
    // An action from `ask` comes first, and neither `onAnswered` nor the `SceneHelper` hears of
    // it.
    if (action) return action();
    if (!isStartScreen) return onAnswered();
    if (auto* helper = engine::world().find<SceneHelper>()) helper->parentalGateWasAnsweredCorrectly(screen);
}

void ParentalWindow::onEnable() { askAnew(); }

void ParentalWindow::askAnew() {
    if (answers.empty()) return;
    const auto* gateRest = GateRest::find();
    // Without a `GateRest` the gate never rests.
    const bool isResting = gateRest && !gateRest->isOver();
    if (rest) rest->setActive(isResting);
    answer->checkIfDroppedObjectMatchesAnswer = !isResting;
    SetupNumberButtons();
    randomizeNumbers();
}

void ParentalWindow::onFrame() {
    // When the rest ends while the window is open, a new question appears without closing it.
    if (rest && rest->isActive() && GateRest::find()->isOver()) askAnew();
}

void ParentalWindow::onDisable() { setScreenToOpen({}); }

void ParentalWindow::SetupNumberButtons() {
    for (std::size_t i = 0; i < answerButtons.size(); ++i) {
        // Resting places are noted the first time only, before a number can be dragged; later
        // showings return the buttons to them.
        if (i == locations.size()) locations.push_back(answerButtons[i]->position);
        // Where a finger has left it doesn't count any more.
        answerButtons[i]->transform().setLocalPosition({answerButtons[i]->placedAt, 0});
        answerButtons[i]->position = locations[i];
        // `at` throws if there are fewer answers than buttons.
        answerButtons[i]->object().child(0)->get<engine::Label>()->text = std::to_string(answers.at(i));
    }
}

void ParentalWindow::randomizeNumbers() {
    // Picked from the numbers on offer, which must be perfect squares: 16 gives "4 x 4", but 20
    // would give that too and still expect 20.
    const int square = engine::Random::pick(answers);
    answer->answer = std::to_string(square);
    question->text = fmt::format("{0} x {0}", int(std::sqrt(float(square))));
}

}  // namespace Kelvaro
