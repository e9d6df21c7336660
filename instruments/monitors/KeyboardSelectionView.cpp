#include "engine/scene/Component.h"

namespace Kelvaro {

/// A panel that shows a list of keyboards, or that none was found. No scene that ships has it.
class KeyboardSelectionView : public engine::Component {
public:
    engine::Ref<engine::SceneObject> screenNoneFound, screenSelect;
    engine::Ref<engine::SceneObject> inputParent;  // has a child for each keyboard

    void RefreshInputs() {
        screenNoneFound->setActive(inputParent->childCount() == 0);
        screenSelect->setActive(inputParent->childCount() > 0);
    }

    FIELDS(screenNoneFound, screenSelect, inputParent)
    OPERATIONS(RefreshInputs)
};

REGISTER(KeyboardSelectionView);

}  // namespace Kelvaro
