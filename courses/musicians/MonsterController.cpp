/*
 * Fires the "play" trigger of the animator on the linked object, and does nothing if either is
 * absent.
 */
#include "courses/musicians/MonsterController.h"

#include "engine/animation/Animator.h"

namespace Kelvaro {

REGISTER(MonsterController);

void MonsterController::Play() {
    if (auto* animator = playAnimatorGO ? playAnimatorGO->get<engine::Animator>() : nullptr)
        animator->trigger("play");
}

}  // namespace Kelvaro
