#include "courses/customize/LockItemsOnSliderScript.h"

#include "courses/musicians/ItemScript.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LockItemsOnSliderScript);

int LockItemsOnSliderScript::levelReached(const PData& player, const std::string& exceptOn) {
    int reached = 0;
    for (const auto& [map, topLevel] : player.topLevel)
        if (map != exceptOn) reached = std::max(reached, topLevel);
    return reached;
}

void LockItemsOnSliderScript::onStart() {
    if (!UserManagerScript::instance) return;
    const int lastFree = lastFreeItem(sliderOfKind, levelReached(userManager().pdata()));
    for (int nr = lastFree + 1; nr < object().childCount(); ++nr) {
        SceneObject& item = *object().child(nr);
        lockTemplate->make(&item);
        item.get<ItemScript>()->itemIsLocked = true;
    }
}

}  // namespace Kelvaro
