#include "courses/dressup/DressUpPopoverManager.h"

namespace Kelvaro {

REGISTER(DressUpPopoverManager);

void DressUpPopoverManager::showReward(KelvaroCharacter kelvaroCharacter, int itemCatagoryNr, int itemNr) {
    shownCharacter = kelvaroCharacter;
    shownCatagoryNr = itemCatagoryNr;
    shownItemNr = itemNr;
}

}  // namespace Kelvaro
