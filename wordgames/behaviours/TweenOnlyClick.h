#pragma once

#include <memory>

#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// Plays the clip on `source`, or without one on the object's own. Without clip or source nothing happens.
void playClip(std::shared_ptr<engine::AudioClip> clip, engine::Ref<engine::AudioSource> source,
              const engine::SceneObject& object);

/// What a thing does when it is tapped: it squashes for a moment, and sounds.
class TweenOnlyClick : public engine::Component {
public:
    engine::Ref<engine::AudioSource> singleAudioSource;  // none: the one on this object
    std::shared_ptr<engine::AudioClip> onClickClip, onCompleteClip;
    float stretchAnimationX = 0.15f, stretchAnimationY = -0.15f;
    float animationDuration = 0.5f;                   // seconds
    engine::Event<> runOnComplete;                    // not after a squash that the next one has cut short
    engine::Ref<engine::SceneObject> overrideObject;  // what squashes in place of this object

    void ClickTween();
    void PlayAnimation();
    void PlaySound(std::shared_ptr<engine::AudioClip> audioClip);
    void PlayOnComplete() { PlaySound(onCompleteClip); }

    FIELDS(singleAudioSource, onClickClip, onCompleteClip, stretchAnimationX, stretchAnimationY,
           animationDuration, runOnComplete, overrideObject)
    OPERATIONS(ClickTween, PlayAnimation, PlayOnComplete)

private:
    void runOnCompleteEvent();
};

}  // namespace Kelvaro
