#pragma once

#include "courses/content/KelvaroStoreItemSO.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

class DressUpPopoverManager;

/// The button of one accessory in the dress-up popover. The `CheckIfItemHasBeenBought` beside it says which.
class StoreItem : public engine::Component {
public:
    engine::Ref<engine::Image> picture;
    engine::Ref<engine::SceneObject> wornMark;
    engine::Ref<engine::AudioSource> itemBoughtSound, itemNotBoughtSound;

    /// Puts it on, or takes it off again.
    void selectItem();
    bool SameItemIsAlreadySelected() const;
    /// Pays for it and puts it on. False with too few tokens.
    bool buyItem(const KelvaroStoreItemSO& itemSO);
    void highLightItem();
    void deHighLightItem();

    void onStart() override { picture->picture = item().sprite; }
    void onFrame() override { wornMark->setActive(SameItemIsAlreadySelected()); }

    FIELDS(picture, wornMark, itemBoughtSound, itemNotBoughtSound)
    OPERATIONS(selectItem)

private:
    const KelvaroStoreItemSO& item() const;
    DressUpPopoverManager& dressUpPopover() const;
    void wear(int itemNr);
};

}  // namespace Kelvaro
