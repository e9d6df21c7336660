#include "creation/composer/stage/StagePanels.h"
#include "engine/scene/World.h"

namespace Kelvaro {

/// A tap selects the musician on its object; a tap on the selected one offers the instruments.
class KelvaroOpenCircleInstrumentMenuOnClick : public engine::Component {
public:
    bool showCircleMenuWhenTapped = true;

    void tapped() {
        StagePanels& panels = *engine::world().find<StagePanels>();
        CharacterScript& character = *get<CharacterScript>();
        const bool wasSelected = panels.kelvaromal->kelvaroPerform->selectedCharacter() == &character;
        panels.kelvaromal->selectCharacter(character);
        character.childRigController->playExtraAnimationJump();
        if (wasSelected && showCircleMenuWhenTapped) panels.showCircleMenuSelection();
    }

    FIELDS(showCircleMenuWhenTapped)
    OPERATIONS(tapped)
};

REGISTER(KelvaroOpenCircleInstrumentMenuOnClick);

}  // namespace Kelvaro
