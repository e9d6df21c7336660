#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

namespace Kelvaro {

/// Repeats the sound of its object for as long as that lives, softly coming and going.
class AudioFadeScript : public engine::Component {
public:
    bool fadingOut = false;

    /// Plays from the start; the volume is full after five times that many seconds.
    void FadeIn(float fadeTime);
    /// Then it begins anew.
    void FadeOut(float fadeTime);
    void playAgain() { FadeIn(0.25f); }
    /// Without the silence at both ends: from the first sample above the threshold to the last.
    static std::shared_ptr<engine::AudioClip> trimSilence(std::shared_ptr<engine::AudioClip> clip,
                                                          float threshold);

    void onStart() override;
    void onFrame() override;

    OPERATIONS(FadeIn, FadeOut, playAgain)

private:
    engine::Routine raiseVolume(float fadeTime);
    engine::Routine lowerVolume(float fadeTime);

    engine::Ref<engine::AudioSource> source_;
    engine::RoutineHandle fade_;
};

}  // namespace Kelvaro
