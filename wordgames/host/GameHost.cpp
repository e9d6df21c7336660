/*
 * Turns what happens in a word game into speech, mascot animations and the helping hand. ask keeps
 * the clips of the round in task, so that explain can say them again after the instruction.
 * onFrame measures how long the child has waited.
 */
#include "wordgames/host/GameHost.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Touches.h"
#include "engine/scene/World.h"
#include "wordgames/host/Furniture.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

using namespace engine;

REGISTER(GameHost);

void GameHost::greet() {
    mascot->play("wave");
    explain();
}

void GameHost::ask(std::vector<Narrator::Clip> newTask) {
    touches().letGo(*board);
    task = std::move(newTask);
    for (auto& clip : task) narrator->sayNext(clip);
}

void GameHost::repeatInstruction() {
    mascot->playFromStart("jump");
    explain();
}

void GameHost::remind() {
    // Without a GameStatusUI in the world, the reminder is still given.
    const auto* status = world().find<GameStatusUI>();
    if (!status || !status->result()) repeatInstruction();
}

void GameHost::explain() {
    if (isResting) return;
    narrator->say(instruction);
    for (auto& clip : task) narrator->sayNext(clip);
    if (!helpPicture) return;
    helpPicture->hide();  // its time begins anew
    helpPicture->show();
    popUp(*helpPicture);
}

void GameHost::cheer() {
    mascot->playFromStart("cheer");
    confetti->play();
}

void GameHost::sayPraise() { narrator->sayNext(Random::pick(praise)); }

void GameHost::comfort() {
    isHandWanted = true;
    // While something is being said tryAgain is skipped, but the hand is wanted all the same.
    if (narrator->isSilent()) narrator->say(tryAgain);
}

void GameHost::onFrame() {
    // A hand on show also resets the time, so patience has to run out again before it returns.
    const bool isBusy = input().isTouching() || hand->isShowing();
    idleTime_ = isBusy ? 0 : idleTime_ + Time::delta;
    if (nextGesture && isHandWanted && idleTime_ > patience) hand->show(nextGesture());
}

}  // namespace Kelvaro
