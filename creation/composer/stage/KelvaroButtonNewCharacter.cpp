/*
 * Brings one type of musician onto the position whose menu the button lies in, then opens the
 * instrument ring for it. Every frame it checks whether that type is still free.
 */
#include "creation/composer/stage/StagePanels.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

/// Puts one type of musician on one position. It is pale while that type stands elsewhere.
class KelvaroButtonNewCharacter : public engine::Component {
public:
    int charNr = 0, charOrder = 0;

    void onStart() override {
        panels_ = engine::world().find<StagePanels>();
        const auto& menus = panels_->newCharacterButtons;
        // The parent has to be one of the menus; its index is the position, so the third menu
        // gives 2.
        charOrder = int(std::ranges::find(menus, object().parent(), &StagePanels::Part::get) - menus.begin());
    }

    void OnClick() {
        Kelvaromal& stage = *panels_->kelvaromal;
        stage.instanciateCharacter(charNr, charOrder);
        // Somebody has to stand there by now, which is why the button rests while its type is on
        // stage.
        stage.characterAt(charOrder)->childRigController->playExtraAnimationJump();
        panels_->showCircleMenuSelection();
    }

    void onFrame() override {
        const bool isFree = !panels_->kelvaromal->isOnStage(charNr);
        get<engine::Button>()->interactable = isFree;
        get<engine::CanvasGroup>()->alpha = isFree ? 1 : 0.3f;
    }

    FIELDS(charNr)
    OPERATIONS(OnClick)

private:
    engine::Ref<StagePanels> panels_;
};

REGISTER(KelvaroButtonNewCharacter);

}  // namespace Kelvaro
