/*
 * Switches scene objects, images, buttons and layers on or off around a screen or popover. The
 * toggling methods start from the present state, so their effect depends on how often they are
 * called, while hiding, showing and blocking set a fixed state and can be repeated.
 */
#include "courses/map/HideUnhideGO.h"

#include "courses/jam/JamManagerScript.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(HideUnhideGO);

void HideUnhideGO::hideUnhideObject() {
    if (objectToHideUnhide) {
        // The message goes out before the toggle, while the screen is still active.
        if (objectToHideUnhide->isActive() && objectToHideUnhide->tag == "ProfileScreen")
            objectToHideUnhide->send("Close");
        objectToHideUnhide->toggle();
    }
    // The toggle above comes first: if the main object is now shown, all of these are hidden,
    // whatever they were before. Without a main object each one flips its own state.
    for (const Objects* list : {&objectToOnlyHideUnhide, &moreObjectsToHideUnhide})
        for (const auto& other : *list)
            other->setActive(!(objectToHideUnhide ? objectToHideUnhide : other)->isActive());
    for (const auto& image : imagesToHideUnhide) image->setEnabled(!image->isEnabled());
    for (const auto& button : buttonsToActivateDeactivate) button->interactable = !button->interactable;
}

void HideUnhideGO::hideAllObjects() {
    for (const auto& other : objectToOnlyHideUnhide) other->hide();
    if (auto* jam = engine::world().find<JamManagerScript>()) jam->hideItemsBeforePopover();
}

void HideUnhideGO::unHideAllObjects() {
    for (const auto& other : objectToOnlyHideUnhide) other->show();
    if (auto* jam = engine::world().find<JamManagerScript>()) jam->unHideItemsAfterPopover();
}

void HideUnhideGO::blockUnBlockRayCastsOnMainCanvas() {
    for (const auto& layer : canvasesToBlockUnlbock) layer->takesHits = !layer->takesHits;
}

void HideUnhideGO::blockRayCastsOnMainCanvas() {
    for (const auto& layer : canvasesToBlockUnlbock) layer->takesHits = true;
}

void HideUnhideGO::checkIfPlayerShouldContinue() {
    blockRayCastsOnMainCanvas();
    // Inactive ones are searched too, as the avatar may be hidden until the lines below show it.
    auto* avatar = engine::world().find<PlayerIconMovementScript>(/*inactiveToo=*/true);
    if (!avatar) return;
    if (avatar->didShowReward) avatar->object().show();
    avatar->checkIfWeShouldMoveToNextLevel();
}

}  // namespace Kelvaro
