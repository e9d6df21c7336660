/*
 * Works out how far a player has come over all maps and locks the slider items beyond that. The
 * highest level becomes the index of the last free child, and each child after it gets a lock and
 * a flagged `ItemScript`. Without a `UserManagerScript` nothing is locked.
 */
#include "courses/customize/LockItemsOnSliderScript.h"

#include "courses/content/CourseProgress.h"
#include "courses/musicians/ItemScript.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LockItemsOnSliderScript);

int LockItemsOnSliderScript::levelReachedOn(const std::string& map, const PData& player) {
    int won = 0;
    if (const auto* results = player.jLevelProgresses.get(map))
        for (const auto& [level, result] : *results) won += result.GetStarCount() > 0;
    // Whole groups of `starsPerLevel` flags count as levels; a shorter rest at the end is dropped
    // by the division.
    if (const auto* flags = player.savedStars.get(map))
        for (int level = 0; level < std::ssize(*flags) / CourseProgress::starsPerLevel; ++level)
            won += player.GetLevelGroupSavedStars(map, level) > 0;
    return std::max(player.GetTopLevelNr(map), won);
}

int LockItemsOnSliderScript::levelReached(const PData& player, const std::string& exceptOn) {
    int reached = 0;
    const auto lookAt = [&](const auto& maps) {
        for (const auto& [map, progress] : maps)
            if (map != exceptOn) reached = std::max(reached, levelReachedOn(map, player));
    };
    lookAt(player.topLevel);
    lookAt(player.savedStars);  // a map in categories may have nothing else
    return reached;
}

void LockItemsOnSliderScript::onStart() {
    if (!UserManagerScript::instance) return;
    // With level 10 reached there are 10 - 2 = 8 prizes, so an instrument slider gets 8 / 3 + 4 =
    // 6 and the locks begin at child 7.
    const int lastFree = lastFreeItem(sliderOfKind, levelReached(userManager().pdata()));
    for (int nr = lastFree + 1; nr < object().childCount(); ++nr) {
        SceneObject& item = *object().child(nr);
        lockTemplate->make(&item);
        item.get<ItemScript>()->itemIsLocked = true;
    }
}

}  // namespace Kelvaro
