/*
 * Sounds and reports a press, and lets code click as a finger would.
 */
#include "engine/ui/Button.h"

#include "engine/audio/Audio.h"
#include "engine/audio/ClipVoice.h"
#include "engine/ui/Canvases.h"

namespace engine {

REGISTER(Button);

void Button::pressed(PointerEvent&) {
    // With neither sound, or when silent, just onPress fires.
    const auto& heard = sound ? sound : canvases().buttonSound;
    if (heard && !isSilent) audio().mixer.add(std::make_shared<ClipVoice>(heard, ClipVoice::Settings{}));
    onPress();
}

void Button::click() {
    if (canBeUsed()) onClick();
}

}  // namespace engine
