/*
 * Plays overlays one after another while game time is stopped. Each overlay stops time when
 * enabled and calls releaseTime when disabled or destroyed; chainedPlayStarted decides whether
 * time really runs again.
 */
#include "skillgames/tutorial/TutorialAnimation.h"

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"

namespace Kelvaro {

using namespace engine;

REGISTER(TutorialAnimation);

void TutorialAnimation::begin(SceneObject& overlay) {
    if (auto* animator = overlay.get<Animator>()) animator->setEnabled(true);
    overlay.show();
}

void TutorialAnimation::onEnable() {
    Time::scale = 0;
    chainedPlayStarted = false;
}

void TutorialAnimation::animationFinished() {
    if (chainedTutorial) {
        begin(*chainedTutorial);
        // Must be set before hide() below, whose onDisable would otherwise restart time under the
        // next overlay. The last overlay leaves it false, so hiding that one sets time going.
        chainedPlayStarted = true;
    } else if (tutorialButton) {
        tutorialButton->animationFinished();
    }
    // Hidden first: an animator starts anew only where its object was switched off under it.
    object().hide();
    if (auto* animator = get<Animator>()) animator->setEnabled(false);
}

void TutorialAnimation::releaseTime() const {
    if (!chainedPlayStarted) Time::scale = 1;
}

}  // namespace Kelvaro
