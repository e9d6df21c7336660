/*
 * Tells whether a player owns an item, and puts a new one into the player's record together with
 * its price.
 */
#include "courses/content/KelvaroStoreItemSO.h"

#include "courses/content/KelvaroCourseSO.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/records/RecordMerge.h"

namespace Kelvaro {

REGISTER(KelvaroStoreItemSO);

bool KelvaroStoreItemSO::checkIfItemHasBeenBought(const UserManagerScript* userManagerScript) const {
    return userManagerScript && userManagerScript->pdata().HasBoughtKelvaroStoreItem(iD());
}

void KelvaroStoreItemSO::saveItemToUser(UserManagerScript* userManagerScript, int storeItemCost) const {
    // Keeps an item from being paid for twice: for one that is owned, nothing is saved.
    if (!userManagerScript || checkIfItemHasBeenBought(userManagerScript)) return;
    const auto buy = [&](PData& player) {
        // With a cost of 0 or less the item is added without a payment.
        if (storeItemCost > 0) RecordMerge::buy(player, iD(), storeItemCost);
        player.AddBoughtKelvaroStoreItem(iD());
    };
    userManagerScript->SavePlayerData(buy, {"boughtKelvaroStoreItems", "kelvaroTokens", "kelvaroTokensSpent"},
                                      false);
}

}  // namespace Kelvaro
