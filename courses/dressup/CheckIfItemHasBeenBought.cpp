/*
 * Brings an item's button, colour, tag and visibility in line with whether the player owns it. The
 * check can be repeated at will: it works the state out afresh and switches the same tag on or
 * off. Without a `UserManagerScript` or an item it leaves all as it is.
 */
#include "courses/dressup/CheckIfItemHasBeenBought.h"

#include "courses/content/KelvaroCourseSO.h"
#include "courses/rewards/KelvaroTokensUIButton.h"
#include "engine/ui/Button.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CheckIfItemHasBeenBought);

void CheckIfItemHasBeenBought::checkKelvaroStoreItemStatus() {
    if (!UserManagerScript::instance || !kelvaroStoreItemSO) return;
    const bool isUsable = isOwned();
    setUsable(isUsable);
    // The tag is made the first time the item turns out not to be usable, so an item owned from
    // the start never gets one.
    if (!isUsable && !tag_) putTagOn();
    if (tag_) tag_->setActive(!isUsable);
    if (kelvaroStoreItemSO->itemIsAReward) object().setActive(isUsable);
}

bool CheckIfItemHasBeenBought::isOwned() const {
    // A free item is settled before the store item is asked.
    return itemIsFree || kelvaroStoreItemSO->checkIfItemHasBeenBought(UserManagerScript::instance.get());
}

bool CheckIfItemHasBeenBought::isGiftToCome() const {
    return kelvaroStoreItemSO && kelvaroStoreItemSO->itemIsAReward && !isOwned();
}

void CheckIfItemHasBeenBought::setUsable(bool isUsable) {
    if (auto* button = get<Button>()) button->interactable = isUsable;
    if (!itemIsAInstrument) return;
    if (Component* drag = object().get("DragObjectScript")) drag->setEnabled(isUsable);
    get<Drawable>()->color = isUsable ? Color::white() : Color{0.5f, 0.5f, 0.5f, 1};
}

void CheckIfItemHasBeenBought::putTagOn() {
    const KelvaroStoreItemSO& item = *kelvaroStoreItemSO;
    tag_ = &(item.itemIsAReward ? rewardTag : priceTag)->make(&object());
    // The tag's own parts decide what is written on it: one with a `KelvaroTokensUIButton` shows
    // the cost, any other the title of the reward course, if there is one.
    if (auto* price = tag_->get<KelvaroTokensUIButton>())
        price->tokenLabel->text = std::to_string(item.cost);
    else if (item.rewardCourse)
        tag_->getBelow<Label>(/*inactiveToo=*/true)->text = item.rewardCourse->title;
}

}  // namespace Kelvaro
