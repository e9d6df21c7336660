/*
 * Lets a touched musician trade place and size with the one in the middle, then points the three
 * sliders and the sparks at it. The same hand-over runs once at the start, so `middleCharacter`
 * and the sliders must be set by then.
 */
#include "courses/customize/SwapCharactersScript.h"

#include "engine/input/PointerEvent.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SelectedCharacterParticleColorScript);
REGISTER(SwapCharactersScript);

void SwapCharactersScript::onPointerDown(PointerEvent& event) {
    auto* touched = event.pressed ? event.pressed->getAbove<CharacterScript>() : nullptr;
    if (!touched) return;
    // The musician already in the middle answers a touch as well; only the swap is left out for
    // it.
    touched->StrumInstrumentNoteNr0();
    if (auto* sound = get<AudioSource>()) sound->play();
    if (touched == middleCharacter.get()) return;

    Transform &coming = touched->transform(), &leaving = middleCharacter->transform();
    // Copies, because the next two lines overwrite the values that `leaving` is to get.
    const Vec3 place = coming.position(), scale = coming.localScale();
    coming.setPosition(leaving.position());
    coming.setLocalScale(leaving.localScale());
    leaving.setPosition(place);
    leaving.setLocalScale(scale);
    middleCharacter = touched;
    tellSliders();
}

void SwapCharactersScript::tellSliders() {
    for (const auto& slider : {instrumentSlider, hatSlider, costumeSlider})
        slider->setMiddleCharacter(*middleCharacter);
    if (sparks) sparks->setParticleColorForSelectedCharacter(middleCharacter->charNr);
}

}  // namespace Kelvaro
