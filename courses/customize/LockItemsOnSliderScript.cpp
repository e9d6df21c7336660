#include "courses/customize/LockItemsOnSliderScript.h"

#include "app/GameManagerScript.h"
#include "courses/musicians/ItemScript.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LockItemsOnSliderScript);

void LockItemsOnSliderScript::onStart() {
    const auto game = GameManagerScript::instance;
    if (!game) return;
    const int lastFree =
        lastFreeItem(sliderOfKind, userManager().pdata().GetTopLevelNr(game->selectedMapName));
    for (int nr = lastFree + 1; nr < object().childCount(); ++nr) {
        SceneObject& item = *object().child(nr);
        lockTemplate->make(&item);
        item.get<ItemScript>()->itemIsLocked = true;
    }
}

}  // namespace Kelvaro
