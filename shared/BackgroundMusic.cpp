/*
 * Remembers whether music is wanted, even where there is no audio source to switch.
 */
#include "shared/BackgroundMusic.h"

#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(BackgroundMusic);

BackgroundMusic* BackgroundMusic::find() { return engine::world().find<BackgroundMusic>(); }

void BackgroundMusic::setMusic(bool isOn) {
    music_ = isOn;
    if (audioSource) audioSource->setEnabled(isOn);
}

}  // namespace Kelvaro
