/*
 * Opens and closes the curtains, with animation and sound, when their state really changes. The
 * exchange in each method makes a repeated call do nothing.
 */
#include "skillgames/score/CurtainsScript.h"

#include "engine/animation/Animator.h"

namespace Kelvaro {

REGISTER(CurtainsScript);

void CurtainsScript::openCurtains() {
    if (!std::exchange(curtainsAreOpen, true)) draw("CurtainsAnimationOpen2", *curtainOpenSoundEffect);
}

void CurtainsScript::closeCurtains() {
    if (std::exchange(curtainsAreOpen, false)) draw("CurtainsAnimationClose2", *curtainsCloseSoundEffect);
}

void CurtainsScript::draw(const std::string& state, engine::SceneObject& sound) {
    // The state has already flipped by now, so hidden curtains change without animation or sound.
    if (!object().isActiveInTree()) return;
    get<engine::Animator>()->playFromStart(state);
    // Hiding first makes a sound object that is still shown sound again.
    sound.hide();
    sound.show();
}

}  // namespace Kelvaro
