#pragma once

#include <array>
#include <vector>

#include "courses/content/KelvaroStoreItemSO.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Graphic.h"

namespace Kelvaro {

class DragBetweenScenesScript;
class KelvaroStoreItem;
class KelvaroTokensUIButton;

/// The token store. Each of its tabs shows a few of the things that the player doesn't own yet, drawn by
/// chance. Its children are the `KelvaroStoreItem`s that show them.
class KelvaroStoreManager : public engine::Component {
public:
    using Items = std::vector<engine::Ref<KelvaroStoreItemSO>>;

    Items DJStoreItemsSO, KelvaroStoreItemsSO, JamStoreItemsSO, PlanetsStoreItemsSO;  // tabs 0 to 3
    bool removeOwnedItems = true;
    std::vector<engine::Ref<engine::Graphic>> storeTabs;
    engine::Color tabPressedColor, tabUnpressedColor;
    int selectedTabNr = 0;
    engine::Ref<engine::SceneObject> soldOut;  // seen in a tab that has nothing left
    engine::Ref<engine::AudioSource> storeTickSoundItem;

    // What its items need.

    engine::Ref<KelvaroTokensUIButton> kelvaroTokensUIButton;
    engine::Ref<DragBetweenScenesScript> dragBetweenScenesScript;
    engine::Ref<engine::AudioSource> insufficientFundsSound;

    void tabPressed(int tabNr);
    void refreshSelectedTab() { tabPressed(selectedTabNr); }
    void deselectAllItems();
    void removeAllOwnedItemsFromLists();

    void onEnable() override;

    FIELDS(DJStoreItemsSO, KelvaroStoreItemsSO, JamStoreItemsSO, PlanetsStoreItemsSO, removeOwnedItems,
           storeTabs, tabPressedColor, tabUnpressedColor, selectedTabNr, soldOut, storeTickSoundItem,
           kelvaroTokensUIButton, dragBetweenScenesScript, insufficientFundsSound)
    OPERATIONS(tabPressed, refreshSelectedTab)

private:
    std::array<Items*, 4> lists();
    std::vector<KelvaroStoreItem*> storeItems() const;
    void randomizeStoreItemsFromList(Items list);
};

}  // namespace Kelvaro
