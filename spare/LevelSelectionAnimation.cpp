/*
 * Brings a tapped level forward and later returns it to the place, angle and size it had.
 * `FocusLevel` notes that rest state before its tweens start, and `RewindAnimation` runs back to
 * it. The focus flag spans the whole trip, so taps are ignored until the return has ended.
 */
#include "spare/LevelSelectionAnimation.h"

#include "engine/animation/Tweens.h"
#include "wordgames/behaviours/TweenOnlyClick.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LevelSelectionAnimation);

void LevelSelectionAnimation::FocusLevel() {
    if (std::exchange(isFocused_, true)) return;
    playClip(onClickClip, singleAudioSource, object());
    if (dialogPopup) dialogPopup->activeLocation = &object();
    canvas->sortingOrder = 3;
    rememberRest();
    tween(*this).moveTo({moveXAmount, moveYAmount, 0}, animationSpeed).ease(Ease::InOutBack, overShootEase);
    tween(*this).scaleTo(scaleAmount, animationSpeed).ease(Ease::InOutBack, overShootEase);
    tween(*this).rotateTo(0, animationSpeed).ease(Ease::InOutBack);
    backgroundColorObj->show();
    backgroundColorObj->get<Graphic>()->color = Color::clear();
    tween(*backgroundColorObj).fadeTo(largeBackgroundAlpha, animationSpeed);
}

/// The tap may have begun to squash it; that isn't what it should come back to.
void LevelSelectionAnimation::rememberRest() {
    // Rewinding must come before stopping, for it is what brings back the state from before the
    // tap's tween.
    tweens().rewind(object());
    tweens().stop(object());
    restPosition_ = transform().position();
    restAngle_ = transform().localAngle();
    // One number serves all axes, so the object is taken to be scaled evenly.
    restScale_ = transform().localScale().x;
}

void LevelSelectionAnimation::RewindAnimation() {
    if (!isFocused_) return;
    tween(*backgroundColorObj).fadeTo(0, animationSpeed);
    tween(*this).moveTo(restPosition_, animationSpeed).ease(Ease::InOutSine);
    tween(*this).scaleTo(restScale_, animationSpeed).ease(Ease::InOutSine);
    // The last step of the return clears up; the object may be gone by then, hence the check.
    tween(*this).rotateTo(restAngle_, animationSpeed).ease(Ease::InOutSine).then([self = Ref(this)] {
        if (self) self->turnOffBadActorsFix();
    });
}

void LevelSelectionAnimation::turnOffBadActorsFix() {
    // Lowered only now, so that the level stays above its neighbours while it shrinks.
    canvas->sortingOrder = 0;
    backgroundColorObj->hide();
    isFocused_ = false;
}

}  // namespace Kelvaro
