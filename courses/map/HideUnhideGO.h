#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Switches for the buttons that open and close something over the map.
class HideUnhideGO : public engine::Component {
public:
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;

    engine::Ref<engine::SceneObject> objectToHideUnhide;
    /// Both are seen while that one isn't; without it each goes its own way.
    Objects objectToOnlyHideUnhide, moreObjectsToHideUnhide;
    std::vector<engine::Ref<engine::CanvasGroup>> canvasesToBlockUnlbock;
    std::vector<engine::Ref<engine::Image>> imagesToHideUnhide;
    std::vector<engine::Ref<engine::Button>> buttonsToActivateDeactivate;

    /// All objects, images and buttons.
    void hideUnhideObject();
    // Only `objectToOnlyHideUnhide`, and a jam's own items.
    void hideAllObjects();
    void unHideAllObjects();

    void blockUnBlockRayCastsOnMainCanvas();
    /// The layers take taps again.
    void blockRayCastsOnMainCanvas();
    /// The same; an avatar that has shown a gift comes back, and walks on.
    void checkIfPlayerShouldContinue();

    FIELDS(objectToHideUnhide, objectToOnlyHideUnhide, moreObjectsToHideUnhide, canvasesToBlockUnlbock,
           imagesToHideUnhide, buttonsToActivateDeactivate)
    OPERATIONS(hideUnhideObject, hideAllObjects, unHideAllObjects, blockUnBlockRayCastsOnMainCanvas,
               blockRayCastsOnMainCanvas, checkIfPlayerShouldContinue)
};

}  // namespace Kelvaro
