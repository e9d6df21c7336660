#pragma once

#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// While the audio source beside it speaks, all music plays softer.
class SofterMusic : public engine::Component {
public:
    void onFrame() override;
    void onDisable() override;

private:
    bool isSpoken_ = false;
    engine::VolumeHold music_{engine::AudioGroup::Music};
    engine::Tween fade_;
};

}  // namespace Kelvaro
