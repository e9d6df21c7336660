/*
 * Fills the store's cards with a chance selection from the list of the chosen tab. Each time it is
 * enabled it can first strike owned things from all four lists, and then presses the selected tab
 * again, which deals afresh. The lists themselves only shrink; shuffling and cutting to size
 * happen on a copy.
 */
#include "courses/store/KelvaroStoreManager.h"

#include "courses/hub/DragBetweenScenesScript.h"
#include "courses/rewards/KelvaroTokensUIButton.h"
#include "courses/store/KelvaroStoreItem.h"
#include "engine/core/Random.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroStoreManager);

// Pointers, so that erasing through them changes the members themselves. The place in the array is
// the tab's number.
std::array<KelvaroStoreManager::Items*, 4> KelvaroStoreManager::lists() {
    return {&DJStoreItemsSO, &KelvaroStoreItemsSO, &JamStoreItemsSO, &PlanetsStoreItemsSO};
}

std::vector<KelvaroStoreItem*> KelvaroStoreManager::storeItems() const {
    return object().getAll<KelvaroStoreItem>(/*inactiveToo=*/true);
}

void KelvaroStoreManager::onEnable() {
    if (removeOwnedItems) removeAllOwnedItemsFromLists();
    refreshSelectedTab();
}

void KelvaroStoreManager::tabPressed(int tabNr) {
    selectedTabNr = tabNr;
    for (int nr = 0; nr < std::ssize(storeTabs); ++nr)
        storeTabs[nr]->color = nr == tabNr ? tabPressedColor : tabUnpressedColor;
    randomizeStoreItemsFromList(*lists().at(tabNr));
    deselectAllItems();
    storeTickSoundItem->play();
}

void KelvaroStoreManager::deselectAllItems() {
    for (auto* view : storeItems()) view->confirmWindow->hide();
}

void KelvaroStoreManager::removeAllOwnedItemsFromLists() {
    const auto isOwned = [](const auto& item) {
        return item && item->checkIfItemHasBeenBought(UserManagerScript::instance.get());
    };
    for (Items* list : lists()) std::erase_if(*list, isOwned);
}

void KelvaroStoreManager::randomizeStoreItemsFromList(Items list) {
    // Has to be asked before `resize`, which fills an empty list with empty places.
    soldOut->setActive(list.empty());
    Random::shuffle(list);
    const auto views = storeItems();
    // With 2 items and 6 cards, four places stay empty and their cards hide in `refreshItem`; with
    // 9 items, the last three of the shuffled copy are left out.
    list.resize(views.size());
    for (std::size_t i = 0; i < views.size(); ++i) {
        views[i]->storeItem = list[i];
        views[i]->refreshItem();
    }
}

}  // namespace Kelvaro
