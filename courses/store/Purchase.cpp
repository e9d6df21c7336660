/*
 * Refuses without a player, for an owned item or for too few tokens; exactly the cost is enough.
 */
#include "courses/store/Purchase.h"

#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

bool purchase(const KelvaroStoreItemSO& item) {
    UserManagerScript* user = UserManagerScript::instance.get();
    if (!user || item.checkIfItemHasBeenBought(user) || user->pdata().kelvaroTokens < item.cost) return false;
    item.saveItemToUser(user, item.cost);
    return true;
}

}  // namespace Kelvaro
