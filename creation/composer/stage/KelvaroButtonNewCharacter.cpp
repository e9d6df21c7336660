#include "creation/composer/stage/StagePanels.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

/// Puts one type of musician on one position. It is pale while that type stands elsewhere.
class KelvaroButtonNewCharacter : public engine::Component {
public:
    engine::Ref<StagePanels> panels;
    int charNr = 0, charOrder = 0;

    void OnClick() {
        Kelvaromal& stage = *panels->kelvaromal;
        stage.instanciateCharacter(charNr, charOrder);
        stage.characterAt(charOrder)->childRigController->playExtraAnimationJump();
        panels->showCircleMenuSelection();
    }

    void onFrame() override {
        const bool isFree = !panels->kelvaromal->isOnStage(charNr);
        get<engine::Button>()->interactable = isFree;
        get<engine::CanvasGroup>()->alpha = isFree ? 1 : 0.3f;
    }

    FIELDS(panels, charNr, charOrder)
    OPERATIONS(OnClick)
};

REGISTER(KelvaroButtonNewCharacter);

}  // namespace Kelvaro
