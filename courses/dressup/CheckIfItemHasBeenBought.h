#pragma once

#include <memory>

#include "courses/content/KelvaroStoreItemSO.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

/// Decides whether the item on its object can be used, is for sale, or is a gift that hasn't been won.
class CheckIfItemHasBeenBought : public engine::Component {
public:
    engine::Ref<KelvaroStoreItemSO> kelvaroStoreItemSO;
    bool itemIsAInstrument = false;  // an `ItemScript` in the world, and no button
    bool itemIsFree = false;
    std::shared_ptr<engine::Template> priceTag;   // with a `KelvaroTokensUIButton`
    std::shared_ptr<engine::Template> rewardTag;  // with a label for the course's title

    /// Again whenever the player may have come by it.
    void checkKelvaroStoreItemStatus();
    /// A gift that hasn't been won stays hidden.
    bool isGiftToCome() const;

    void onStart() override { checkKelvaroStoreItemStatus(); }

    FIELDS(kelvaroStoreItemSO, itemIsAInstrument, itemIsFree, priceTag, rewardTag)

private:
    bool isOwned() const;
    void setUsable(bool isUsable);
    void putTagOn();

    engine::Ref<engine::SceneObject> tag_;
};

}  // namespace Kelvaro
