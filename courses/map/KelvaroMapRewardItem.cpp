/*
 * Sets up the gift of a node at its start, and swaps the parcel for the item's pictures if the
 * player has bought it.
 */
#include "courses/map/KelvaroMapRewardItem.h"

#include "courses/map/LevelLocationScript.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(KelvaroMapRewardItem);

void KelvaroMapRewardItem::onStart() {
    const auto& level = get<LevelLocationScript>()->kelvaroLevel;
    // An item set on the gift itself wins over the level's.
    if (!rewardItem && level) rewardItem = level->rewardItem;
    if (rewardItem && rewardItem->checkIfItemHasBeenBought(UserManagerScript::instance.get())) showReward();
}

void KelvaroMapRewardItem::unwrap() { get<LevelLocationScript>()->animator->playFromStart("unwrap"); }

// Needs `rewardItem` to be set. A picture that the item lacks hides its image.
void KelvaroMapRewardItem::showReward() {
    rewardOpened = true;
    giftGO->hide();
    spriteImage->picture = rewardItem->sprite;
    spriteImage->object().setActive(rewardItem->sprite != nullptr);
    characterSvgImage->picture = rewardItem->characterSVGImage;
    characterSvgImage->object().setActive(rewardItem->characterSVGImage != nullptr);
}

}  // namespace Kelvaro
