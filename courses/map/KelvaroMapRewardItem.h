#pragma once

#include "courses/content/KelvaroStoreItemSO.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The gift on a node: wrapped until the child owns what is in it.
class KelvaroMapRewardItem : public engine::Component {
public:
    engine::Ref<KelvaroStoreItemSO> rewardItem;  // none: that of the node's level
    engine::Ref<engine::Image> spriteImage;
    engine::Ref<engine::Image> characterSvgImage;  // the mascot that the item belongs to
    engine::Ref<engine::SceneObject> giftGO;
    bool rewardOpened = false;

    /// The parcel shakes and swells.
    void unwrap();
    void showReward();

    void onStart() override;

    FIELDS(rewardItem, spriteImage, characterSvgImage, giftGO)
};

}  // namespace Kelvaro
