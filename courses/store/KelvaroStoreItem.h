#pragma once

#include "courses/content/KelvaroStoreItemSO.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

class KelvaroStoreManager;

/// One offer of the token store: a tap asks, a second one buys.
class KelvaroStoreItem : public engine::Component {
public:
    engine::Ref<KelvaroStoreItemSO> storeItem;
    engine::Ref<engine::SceneObject> confirmWindow;
    engine::Ref<engine::Image> itemImage, backgroundImage, characterImage;
    std::shared_ptr<engine::Picture> backgroundSprite;  // for an item that has none
    engine::Ref<engine::Label> costLabel;
    engine::Ref<engine::SceneObject> celebration;  // is shown, and so heard, on the copy of what was bought

    /// Hides where it has no item.
    void refreshItem();
    void itemPressed();
    void confirmCancel();
    void confirmBuy();

    FIELDS(confirmWindow, itemImage, backgroundImage, characterImage, backgroundSprite, costLabel,
           celebration)
    OPERATIONS(itemPressed, confirmCancel, confirmBuy)

private:
    KelvaroStoreManager& kelvaroStoreManager() const;
    bool isSold() const;
    void insufficientFunds();
    void animateItemBought();
};

}  // namespace Kelvaro
