/*
 * Moves the chalkboard and its listen button in opposite directions, so that one makes room for
 * the other.
 */
#include "challenges/furniture/JChalkBoard.h"

#include "challenges/furniture/MoveObject.h"
#include "challenges/picture/JScene.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JReReadInstructButton);
REGISTER(JChalkBoard);

namespace {
constexpr float boardSeconds = 0.3f;
}

void JReReadInstructButton::reReadInstructions() {
    // Does nothing without a scene or while canReread is off.
    if (auto* scene = world().find<JScene>(); scene && canReread)
        scene->instructions->reReadLastInstructions();
}

void JChalkBoard::onCreate() {
    // Noted at creation, before an animation can move anything, since both animations reckon from
    // these positions.
    startPos = get<Box>()->position;
    listenButtonStartPos = listenButton->get<Box>()->position;
}

void JChalkBoard::animateChalkBoardOnScreen() {
    constexpr Vec2 wayOut{0, 1000};
    MoveObject(*get<Box>(), chalkGoTo->position, boardSeconds);
    // Reckoned from the noted position and not the current one, so repeated calls don't push the
    // button further out.
    MoveObject(*listenButton->get<Box>(), listenButtonStartPos + wayOut, boardSeconds);
}

void JChalkBoard::animateChalkBoardOffScreen() {
    MoveObject(*get<Box>(), startPos, boardSeconds);
    MoveObject(*listenButton->get<Box>(), listenButtonStartPos, boardSeconds);
}

void JChalkBoard::switchOn(bool isOn) {
    object().setActive(isOn);
    // The button is switched along with the board because it is an object of its own.
    listenButton->object().setActive(isOn);
}

}  // namespace Kelvaro
