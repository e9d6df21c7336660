#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/ui/Canvas.h"
#include "spare/DialogPopup.h"

namespace Kelvaro {

/// A level's place on a picture: when it is tapped it comes forward, large and upright, and stays there
/// until its dialog closes.
class LevelSelectionAnimation : public engine::Component {
public:
    engine::Ref<DialogPopup> dialogPopup;
    engine::Ref<engine::Canvas> canvas;                   // its own, to lie above the others
    engine::Ref<engine::SceneObject> backgroundColorObj;  // darkens all else
    float largeBackgroundAlpha = 0.8f;
    float moveXAmount = 2, moveYAmount = 2;  // where it goes, in the world
    float scaleAmount = 4.5f;
    float animationSpeed = 0.25f;  // seconds
    float overShootEase = 1;
    engine::Ref<engine::AudioSource> singleAudioSource;  // none: the one on this object
    std::shared_ptr<engine::AudioClip> onClickClip;

    void FocusLevel();
    void RewindAnimation();

    FIELDS(dialogPopup, canvas, backgroundColorObj, largeBackgroundAlpha, moveXAmount, moveYAmount,
           scaleAmount, animationSpeed, overShootEase, singleAudioSource, onClickClip)
    OPERATIONS(FocusLevel, RewindAnimation)

private:
    void rememberRest();
    void turnOffBadActorsFix();

    bool isFocused_ = false;  // until it is all the way back
    engine::Vec3 restPosition_{0};
    float restAngle_ = 0, restScale_ = 1;
};

}  // namespace Kelvaro
