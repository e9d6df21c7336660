/*
 * Puts an item on the mascot that the popover shows, takes it off, or buys it. What the item is
 * comes from the `CheckIfItemHasBeenBought` on the same object and whom it dresses from the
 * popover above, so it works only with both in place. Selecting and buying both end in `wear`,
 * which passes the choice to `Outfit`, has the mascot move and ends the highlight.
 */
#include "courses/dressup/StoreItem.h"

#include "app/outside/KelvaroAnalytics.h"
#include "courses/dressup/CheckIfItemHasBeenBought.h"
#include "courses/dressup/DressUpPopoverManager.h"
#include "courses/store/Purchase.h"
#include "engine/animation/Animator.h"
#include "engine/scene/World.h"
#include "shared/Narrator.h"

namespace Kelvaro {

using namespace engine;

REGISTER(StoreItem);

const KelvaroStoreItemSO& StoreItem::item() const {
    return *get<CheckIfItemHasBeenBought>()->kelvaroStoreItemSO;
}

DressUpPopoverManager& StoreItem::dressUpPopover() const {
    return *object().getAbove<DressUpPopoverManager>();
}

bool StoreItem::SameItemIsAlreadySelected() const {
    return Outfit::chosen(dressUpPopover().activeRig().characterNr, int(item().itemCatagory)) ==
           item().itemNr;
}

// Choosing what is already worn passes 0, which takes it off.
void StoreItem::selectItem() { wear(SameItemIsAlreadySelected() ? 0 : item().itemNr); }

void StoreItem::wear(int itemNr) {
    Outfit& rig = dressUpPopover().activeRig();
    Outfit::choose(rig.characterNr, int(item().itemCatagory), itemNr);
    rig.get<Animator>()->playFromStart(itemNr > 0 ? "jump" : "wave");
    deHighLightItem();
}

bool StoreItem::buyItem(const KelvaroStoreItemSO& itemSO) {
    using Report = KelvaroAnalytics::KAmplitude;
    // A failed purchase ends here, with the tag, the outfit and the reports untouched.
    if (!purchase(itemSO)) {
        auto* voice = world().find<Narrator>();  // it may just be saying the price
        voice ? voice->say(itemNotBoughtSound->clip) : itemNotBoughtSound->play();
        return false;
    }
    // After the purchase, so that the check finds the item owned, drops the price tag and makes
    // the button usable.
    get<CheckIfItemHasBeenBought>()->checkKelvaroStoreItemStatus();
    // `wear` and not `selectItem`, which would take the item off if it were the chosen one
    // already.
    wear(itemSO.itemNr);
    itemBoughtSound->play();
    Report::addUserProperty("Diamonds Total Spent", itemSO.cost);
    Report::logEvent("Avatar Diamonds Spent", {{"Name", dressUpPopover().selectedCharacterName()},
                                               {"Character Nr", dressUpPopover().activeCharacterNr},
                                               {"Item", itemSO.iD()},
                                               {"Diamonds", itemSO.cost}});
    return true;
}

void StoreItem::highLightItem() {
    get<Graphic>()->color = {1, 235 / 255.f, 4 / 255.f, 1};
    picture->get<Animator>()->play("beckon");
}

void StoreItem::deHighLightItem() {
    // Runs at each `wear`, so the picture pops in even when the item wasn't highlighted.
    get<Graphic>()->color = Color::white();
    picture->get<Animator>()->playFromStart("popIn");
}

}  // namespace Kelvaro
