#include "shared/SofterMusic.h"

#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"

using namespace engine;

namespace Kelvaro {

REGISTER(SofterMusic);

void SofterMusic::onFrame() {
    const bool isSpoken = get<AudioSource>()->isPlaying();
    if (isSpoken == std::exchange(isSpoken_, isSpoken)) return;
    fade_.stop();
    fade_ = tween(*this).value(audio().volume(AudioGroup::Music), isSpoken ? 0.3f : 1, 0.3f,
                               [](float volume) { audio().setVolume(AudioGroup::Music, volume); });
}

void SofterMusic::onDisable() {
    isSpoken_ = false;
    fade_.stop();
    audio().setVolume(AudioGroup::Music, 1);
}

}  // namespace Kelvaro
