#pragma once

#include "courses/content/KelvaroCharacter.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// The popover in which a mascot is dressed. So far it only knows which item a gift has brought.
class DressUpPopoverManager : public engine::Component {
public:
    KelvaroCharacter shownCharacter = KelvaroCharacter::None;
    int shownCatagoryNr = 0, shownItemNr = 0;

    void showReward(KelvaroCharacter kelvaroCharacter, int itemCatagoryNr, int itemNr);
};

}  // namespace Kelvaro
