/*
 * Squashes an object and plays clips for it. A click starts both at once; when the squash
 * completes, `runOnComplete` is raised before the completion clip sounds.
 */
#include "wordgames/behaviours/TweenOnlyClick.h"

#include "engine/animation/Tween.h"

namespace Kelvaro {

using namespace engine;

REGISTER(TweenOnlyClick);

void playClip(std::shared_ptr<AudioClip> clip, Ref<AudioSource> source, const SceneObject& object) {
    if (!source) source = object.get<AudioSource>();
    if (!clip || !source) return;
    source->clip = std::move(clip);
    source->play();
}

void TweenOnlyClick::ClickTween() {
    PlayAnimation();
    PlaySound(onClickClip);
}

void TweenOnlyClick::PlayAnimation() {
    // Zero or a negative duration becomes 0.1, and the field keeps that value.
    if (animationDuration <= 0) animationDuration = 0.1f;
    tween(overrideObject ? *overrideObject : object())
        .punchScale({stretchAnimationX, stretchAnimationY, 0}, animationDuration)
        .then([self = Ref(this)] {
            // This component may be gone by then, so the Ref is tested.
            if (self) self->runOnCompleteEvent();
        });
}

void TweenOnlyClick::PlaySound(std::shared_ptr<AudioClip> audioClip) {
    playClip(std::move(audioClip), singleAudioSource, object());
}

void TweenOnlyClick::runOnCompleteEvent() {
    runOnComplete();
    PlayOnComplete();
}

}  // namespace Kelvaro
