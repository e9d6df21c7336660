#pragma once

#include <vector>

#include "courses/customize/MonitorItemInMiddle.h"
#include "engine/graphics/shapes/ParticleEffect.h"

namespace Kelvaro {

/// Tints the particles beside it in the colour of a musician.
class SelectedCharacterParticleColorScript : public engine::Component {
public:
    std::vector<engine::Color> characterColors;  // by `CharacterEnum`

    void setParticleColorForSelectedCharacter(int characterNr) {
        get<engine::ParticleEffect>()->startColors = {characterColors.at(characterNr)};
    }

    FIELDS(characterColors)
};

/// The musician in the middle is the one that the sliders dress; any other that is touched changes places
/// with it. They are its children.
class SwapCharactersScript : public engine::Component {
public:
    engine::Ref<CharacterScript> middleCharacter;
    engine::Ref<MonitorItemInMiddle> instrumentSlider, hatSlider, costumeSlider;
    engine::Ref<SelectedCharacterParticleColorScript> sparks;  // or none

    void onStart() override { tellSliders(); }
    void onPointerDown(engine::PointerEvent& event) override;

    FIELDS(middleCharacter, instrumentSlider, hatSlider, costumeSlider, sparks)

private:
    void tellSliders();
};

}  // namespace Kelvaro
