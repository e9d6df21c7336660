#include "app/gate/ParentalWindow.h"

#include <cmath>

#include "app/road/SceneHelper.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(ParentalWindow);

ParentalWindow* ParentalWindow::find() { return engine::world().find<ParentalWindow>(/*inactiveToo=*/true); }

void ParentalWindow::ask(std::function<void()> action) {
    action_ = std::move(action);
    object().show();
}

void ParentalWindow::setScreenToOpen(const std::string& screen) {
    screenToOpen = screen;
    action_ = nullptr;
}

void ParentalWindow::letThrough() {
    // Hiding forgets both.
    const std::function<void()> action = action_;
    const std::string screen = screenToOpen;
    object().hide();
    if (action) return action();
    if (!isStartScreen) return onAnswered();
    if (auto* helper = engine::world().find<SceneHelper>()) helper->parentalGateWasAnsweredCorrectly(screen);
}

void ParentalWindow::onEnable() {
    SetupNumberButtons();
    if (!answers.empty()) randomizeNumbers();
}

void ParentalWindow::onDisable() { setScreenToOpen({}); }

void ParentalWindow::SetupNumberButtons() {
    for (std::size_t i = 0; i < answerButtons.size(); ++i) {
        if (i == locations.size()) locations.push_back(answerButtons[i]->position);
        // Where a finger has left it doesn't count any more.
        answerButtons[i]->transform().setLocalPosition({answerButtons[i]->placedAt, 0});
        answerButtons[i]->position = locations[i];
        answerButtons[i]->object().child(0)->get<engine::Label>()->text = std::to_string(answers.at(i));
    }
}

void ParentalWindow::randomizeNumbers() {
    const int square = engine::Random::pick(answers);
    answer->answer = std::to_string(square);
    question->text = fmt::format("{0} x {0}", int(std::sqrt(float(square))));
}

}  // namespace Kelvaro
