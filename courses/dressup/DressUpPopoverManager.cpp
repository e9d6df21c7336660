/*
 * Shows one mascot and one category of its items, and keeps the rig, name, tabs and item container
 * in step with `activeCharacterNr`. `changeToCharacter` has to come before the category is shown,
 * since the container is looked up for the active mascot. `showCatagory` adds a worn item that the
 * category lacks, sets the grid and then shows the container. `changeToCatagory` does the same and
 * logs it.
 */
#include "courses/dressup/DressUpPopoverManager.h"

#include <array>

#include "app/outside/KelvaroAnalytics.h"
#include "courses/dressup/CheckIfItemHasBeenBought.h"
#include "courses/dressup/StoreItem.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "engine/scene/World.h"
#include "engine/ui/Grid.h"

namespace Kelvaro {

using namespace engine;

REGISTER(DressUpPopoverManager);

/// It opens on the mascot that walks this map: that is where a new hat is seen first.
void DressUpPopoverManager::onCreate() {
    const auto* avatar = world().find<PlayerIconMovementScript>();
    const Outfit* walker = avatar ? avatar->object().getBelow<Outfit>() : nullptr;
    // An outfit's `characterNr` need not be its place in `characterRigs`, so the place is searched
    // for. With no walker or no match, `activeCharacterNr` stays as it was.
    for (int nr = 0; walker && nr < std::ssize(characterRigs); ++nr)
        if (characterRigs[nr]->characterNr == walker->characterNr) activeCharacterNr = nr;
    changeToCharacter(KelvaroCharacter(activeCharacterNr));
    // Not `changeToCatagory`, so opening the popover isn't logged as a change of category.
    showCatagory(0);
}

std::string DressUpPopoverManager::selectedCharacterName() const {
    return std::string(EnumNames<NewKelvaroCharacterNames>::of(NewKelvaroCharacterNames(activeCharacterNr)));
}

void DressUpPopoverManager::changeCharacter(int direction) {
    const int count = int(characterRigs.size()), next = activeCharacterNr + direction;
    // With four rigs, 3 + 1 = 4 wraps to 0 and 0 - 1 = -1 wraps to 3. This holds for steps of one;
    // a longer step also lands on the first or last.
    changeToCharacter(KelvaroCharacter(next >= count ? 0 : next < 0 ? count - 1 : next));
    // Comes after the change, so the event carries the new mascot's name.
    report("Avatar Change");
    changeToCatagory(0);
}

void DressUpPopoverManager::changeToCharacter(KelvaroCharacter kelvaroCharacter) {
    // As an unsigned number a negative value becomes huge, so this one comparison turns away both
    // ends and `activeRig` keeps a valid index.
    if (std::size_t(kelvaroCharacter) >= characterRigs.size()) return;
    activeCharacterNr = int(kelvaroCharacter);
    for (const auto& rig : characterRigs) rig->object().setActive(rig.get() == &activeRig());
    nameTextMPGUI->text = selectedCharacterName();
}

void DressUpPopoverManager::changeToCatagory(int catagoryNr) {
    showCatagory(catagoryNr);
    KelvaroAnalytics::KAmplitude::logEvent("Avatar Catagory Change", {{"Catagory Nr", catagoryNr}});
}

void DressUpPopoverManager::showCatagory(int catagoryNr) {
    // Each category has two buttons and shows one of them: the open tab for `catagoryNr`, the
    // closed one for the rest. Both lists are read with the same index, so they must match in
    // length and order.
    for (int nr = 0; nr < std::ssize(catagoriButtons); ++nr) {
        catagoriButtons[nr]->setActive(nr != catagoryNr);
        catagoriHideItemsButtons[nr]->setActive(nr == catagoryNr);
    }
    if (activeCatagoryGo) activeCatagoryGo->hide();
    // Empty for a mascot or category without a container; then the old items are hidden and
    // nothing takes their place.
    activeCatagoryGo = container(activeCharacterNr, catagoryNr);
    if (!activeCatagoryGo) return;
    // Before `arrange`, because the added item counts towards the size of the grid.
    addOtherWornItem(*activeCatagoryGo, catagoryNr);
    arrange(*activeCatagoryGo);
    activeCatagoryGo->show();
}

/// What was put on with a slider is on no shelf. It lies there for as long as it may be taken off.
void DressUpPopoverManager::addOtherWornItem(SceneObject& items, int catagoryNr) {
    const int worn = Outfit::chosen(activeRig().characterNr, catagoryNr);
    const auto isSold = [&](const auto& item) {
        // The extra item still has the number from an earlier call. Were it not left out, it could
        // pass for a sold one and be put away while it is needed.
        return item.get() != otherWorn_.get() &&
               item->template get<CheckIfItemHasBeenBought>()->kelvaroStoreItemSO->itemNr == worn;
    };
    // Number 0 means that nothing is worn in this category.
    const bool isOther = worn > 0 && std::ranges::none_of(items.children(), isSold);
    if (!otherWorn_) {
        if (!isOther) return;
        otherWorn_ = &itemTemplate->make(&items);
        auto& status = *otherWorn_->get<CheckIfItemHasBeenBought>();
        // The one item made here is used again for all mascots and categories. It points at the
        // member `otherWornItem_`, so filling that in below changes what the item stands for.
        status.kelvaroStoreItemSO = &otherWornItem_;
        // Counts as owned, so it gets no tag and can be taken off like any other.
        status.itemIsFree = true;
    }
    // When it isn't needed it goes to the popover itself. Hiding it alone wouldn't do, as
    // `arrange` counts children whether they are active or not.
    otherWorn_->setParent(isOther ? &items : &object(), Keep::LocalPlace);
    otherWorn_->setActive(isOther);
    if (!isOther) return;
    otherWornItem_.itemCatagory = KelvaroItemCatagorie(catagoryNr);
    otherWornItem_.itemNr = worn;
    otherWornItem_.sprite = activeRig().pictureOf(catagoryNr, worn);
    otherWorn_->get<StoreItem>()->picture->picture = otherWornItem_.sprite;
}

/// With a gift there may be more than four items. Then all are smaller, in three columns.
void DressUpPopoverManager::arrange(SceneObject& items) {
    const auto isSeen = [](const auto& item) {
        return !item->template get<CheckIfItemHasBeenBought>()->isGiftToCome();
    };
    // Gifts still to come are hidden and take no place: four visible items stay in two columns at
    // full size, a fifth makes it three columns at 0.68.
    const bool isFull = std::ranges::count_if(items.children(), isSeen) > 4;
    items.get<Grid>()->columns = isFull ? 3 : 2;
    items.transform.setLocalScale(Vec3(isFull ? 0.68f : 1));
}

void DressUpPopoverManager::highLightItem(KelvaroCharacter kelvaroCharacter, int itemCatagoryNr, int itemNr) {
    const SceneObject* items = container(int(kelvaroCharacter), itemCatagoryNr);
    if (!items) return;
    for (const auto& item : items->children()) {
        auto* status = item->get<CheckIfItemHasBeenBought>();
        if (status->kelvaroStoreItemSO->itemNr != itemNr) continue;
        // It has hidden itself if the child looked here before it was won.
        status->checkKelvaroStoreItemStatus();
        item->get<StoreItem>()->highLightItem();
    }
}

void DressUpPopoverManager::showReward(KelvaroCharacter kelvaroCharacter, int itemCatagoryNr, int itemNr) {
    // The order matters: the category is opened for whichever mascot is active, and the item is
    // looked for once its container is on show.
    changeToCharacter(kelvaroCharacter);
    changeToCatagory(itemCatagoryNr);
    highLightItem(kelvaroCharacter, itemCatagoryNr, itemNr);
}

SceneObject* DressUpPopoverManager::container(int characterNr, int catagoryNr) const {
    // In the order of `KelvaroCharacter`, whose value is the index here.
    const std::array all{&wobbinCatagoryGos, &pirlaCatagoryGos, &zorbiCatagoryGos, &gonduCatagoryGos};
    if (std::size_t(characterNr) >= all.size()) return nullptr;
    const Objects& own = *all[characterNr];
    return std::size_t(catagoryNr) < own.size() ? own[catagoryNr].get() : nullptr;
}

void DressUpPopoverManager::report(const std::string& event) const {
    KelvaroAnalytics::KAmplitude::logEvent(event, {{"Name", selectedCharacterName()}});
}

}  // namespace Kelvaro
