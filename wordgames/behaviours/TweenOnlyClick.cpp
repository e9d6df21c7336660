#include "wordgames/behaviours/TweenOnlyClick.h"

#include "engine/animation/Tween.h"

namespace Kelvaro {

using namespace engine;

REGISTER(TweenOnlyClick);

void TweenOnlyClick::ClickTween() {
    PlayAnimation();
    PlaySound(onClickClip);
}

void TweenOnlyClick::PlayAnimation() {
    if (animationDuration <= 0) animationDuration = 0.1f;
    tween(overrideObject ? *overrideObject : object())
        .punchScale({stretchAnimationX, stretchAnimationY, 0}, animationDuration)
        .then([self = Ref(this)] {
            if (self) self->runOnCompleteEvent();
        });
}

void TweenOnlyClick::PlaySound(std::shared_ptr<AudioClip> audioClip) {
    AudioSource* source = singleAudioSource ? singleAudioSource.get() : get<AudioSource>();
    if (!audioClip || !source) return;
    source->clip = std::move(audioClip);
    source->play();
}

void TweenOnlyClick::runOnCompleteEvent() {
    runOnComplete();
    PlayOnComplete();
}

}  // namespace Kelvaro
