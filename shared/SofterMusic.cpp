/*
 * Watches the audio source beside it and fades a hold on the music's volume to 0.3 while that
 * plays, and back to 1 after.
 */
#include "shared/SofterMusic.h"

#include "engine/audio/AudioSource.h"

using namespace engine;

namespace Kelvaro {

REGISTER(SofterMusic);

void SofterMusic::onFrame() {
    const bool isSpoken = get<AudioSource>()->isPlaying();
    if (isSpoken == std::exchange(isSpoken_, isSpoken)) return;
    // The next fade starts from the share reached so far, so speech that breaks off early causes
    // no jump.
    fade_.stop();
    fade_ = tween(*this).value(music_.share(), isSpoken ? 0.3f : 1, 0.3f,
                               [this](float share) { music_.set(share); });
}

void SofterMusic::onDisable() {
    // Forgotten here, so that speech still heard when the component is enabled again counts as a
    // change and softens the music anew.
    isSpoken_ = false;
    fade_.stop();
    music_.set(1);
}

}  // namespace Kelvaro
