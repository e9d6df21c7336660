/*
 * Serves the music games with instrument pools, numbers read from paths and the saving of stars.
 * An instrument's number is its place among the slider's children, so pools, picture searches and
 * name lookups depend on the same order of children. Both ways of saving stars pass through one
 * function, which does nothing unless the game and the user manager exist.
 */
#include "skillgames/round/SkillGameHelper.h"

#include <numeric>

#include "app/GameManagerScript.h"
#include "courses/content/CourseProgress.h"
#include "courses/content/LevelReward.h"
#include "courses/musicians/ItemScript.h"
#include "engine/core/Log.h"
#include "engine/core/Pattern.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

using namespace engine;

namespace Kelvaro {

namespace {

std::shared_ptr<Picture> pictureOfItem(const SceneObject& item) {
    const auto* sprite = item.get<SpriteRenderer>();
    return sprite ? sprite->picture : nullptr;
}

/// `change` is given the player, the map and the level's number.
template <class Change>
void saveForChosenLevel(Change change) {
    const auto& game = GameManagerScript::instance;
    if (!game || !UserManagerScript::instance) return;
    userManager().SavePlayerProgress(
        [&](PData& player) {
            player.SetupLevelGroupSavedStars(game->selectedMapName);  // a map without a course hasn't
            change(player, game->selectedMapName, game->selectedLevelNr);
        },
        {"topLevel", "justFinishedANewSkillGame", "savedStars", "starGainedForSkillGame"}, /*refresh=*/false);
}

}  // namespace

void SkillGameHelper::RemoveSkillGameRemoveObjects() {
    for (SceneObject* object : world().findAllByTag("SkillGameRemoveObject")) object->hide();
}

int SkillGameHelper::GetCurrentSongNrFromPath(const std::string& path) {
    // "a/Song 12/b" gives 12. Nine digits at most keep the number within the range of an int.
    return numberIn(path, "/Song ([0-9]{1,9})/");
}

int SkillGameHelper::numberIn(const std::string& text, const char* pattern) {
    // The pattern needs a group that holds only digits, as its text goes straight to stoi. No
    // match gives -1.
    const auto match = Pattern(pattern).find(text);
    return match ? std::stoi((*match)[1]) : -1;
}

// Instrument lists

void SkillGameHelper::PopulateInstrumentsArraySprites(Sprites& pictures,
                                                      const SceneObject& instrumentSlider) {
    // Moves on only for items that have a picture, so the pictures lie packed and a slot's number
    // can differ from the child's. Slots left over keep what they held.
    std::size_t slot = 0;
    for (const auto& item : instrumentSlider.children())
        if (auto picture = pictureOfItem(*item)) pictures.at(slot++) = picture;
}

SkillGameHelper::Numbers SkillGameHelper::CreateRangePool(int n, int from) {
    // A negative count gives an empty pool; 3 from 1 gives 1, 2, 3.
    Numbers pool(std::max(n, 0));
    std::iota(pool.begin(), pool.end(), from);
    return pool;
}

SkillGameHelper::Numbers SkillGameHelper::CreateRangePoolFromInstrumentSlider(
    const SceneObject& instrumentSlider, int from) {
    Numbers pool = CreateRangePool(instrumentSlider.childCount(), from);
    std::erase_if(pool, [&](int nr) {
        // The pool's numbers begin at `from`, the children at 0, hence the subtraction.
        const auto* item = instrumentSlider.child(nr - from)->get<ItemScript>();
        return !item || !item->isImplemented;
    });
    return pool;
}

SkillGameHelper::Numbers SkillGameHelper::chooseRandomInstruments(int n, const SceneObject& instrumentList,
                                                                  Numbers lastUsedPool) {
    const Numbers pool = CreateRangePoolFromInstrumentSlider(instrumentList, 0);
    logInfo("chooseRandomInstruments");
    // Recently used numbers are let go from the front until the pool has room for n beside the
    // rest. With 6 in the pool and n = 4, three used ones shrink to two. If the pool is smaller
    // than n, the list ends up empty.
    while (!lastUsedPool.empty() && std::ssize(pool) < n + std::ssize(lastUsedPool)) {
        lastUsedPool.erase(lastUsedPool.begin());
        logInfo("removed element from last used pool");
    }
    return Util::GameHelper::chooseRandomlyFromPool(n, pool, lastUsedPool);
}

int SkillGameHelper::FindInstrumentNr(const Picture& optionBtnSprite, const SceneObject& instrumentSlider) {
    // Compares the picture objects themselves, not what they show. The first and the last child
    // are left out: of 10 children, numbers 8 down to 1 are tried. A result of 0 therefore means
    // no match.
    for (int nr = instrumentSlider.childCount() - 2; nr > 0; --nr)
        if (pictureOfItem(*instrumentSlider.child(nr)).get() == &optionBtnSprite) return nr;
    return 0;
}

std::vector<std::string> SkillGameHelper::InstrumentListNrToName(const Numbers& instrumentsListNr,
                                                                 const SceneObject& instrumentSlider) {
    std::vector<std::string> names;
    for (int nr : instrumentsListNr) {
        // Each number must be the place of a child that has an ItemScript. The names come back in
        // the order of the numbers.
        const ItemScript& item = *instrumentSlider.children().at(nr)->get<ItemScript>();
        logInfo("item: {0}: {1} => {2} {3}", names.size(), nr, item.instrumentNr, item.instrumentName);
        names.push_back(item.instrumentName);
    }
    return names;
}

// Progress

void SkillGameHelper::saveLevelStars(int stars) {
    saveForChosenLevel([stars](PData& player, const std::string& map, int levelNr) {
        // Read before the top level is raised, as the test further down still needs the old
        // answer.
        const bool isHighest = player.GetTopLevelNr(map) == levelNr;
        const int saved = player.TryGetLevelGroupSavedStars(map, levelNr).value_or(0);
        // Finishing the highest level opens the next one even without stars.
        if (isHighest) player.SetTopLevelNr(map, levelNr + 1);
        if (isHighest || (saved == 0 && stars > 0)) player.SetJustFinishedNewSkillGame(true);
        // A poorer result never lowers the saved stars. Only the gain is rewarded: 1 saved and 3
        // now leaves 2.
        if (stars <= saved) return;
        player.SetLevelGroupSavedStars(map, levelNr, stars);
        LevelReward::leave(player, map, stars - saved);
    });
}

void SkillGameHelper::giveCourseLevelStars() {
    const auto& game = GameManagerScript::instance;
    if (!game || !game->kelvaroLevel || !game->kelvaroLevel->skipShowingCourseProgress) return;
    saveForChosenLevel([](PData& player, const std::string& map, int levelNr) {
        constexpr int stars = CourseProgress::starsPerLevel;
        // Replaying an old level must not take progress back: with top level 7, finishing level 3
        // keeps 7.
        player.SetTopLevelNr(map, std::max(player.GetTopLevelNr(map), levelNr + 1));
        const bool isNew = player.TryGetLevelGroupSavedStars(map, levelNr).value_or(0) < stars;
        // Also called when nothing is new, then with 0 stars, so it has to come before the return.
        LevelReward::leave(player, map, isNew ? stars : 0);
        if (!isNew) return;
        player.SetLevelGroupSavedStars(map, levelNr, stars);
        player.SetJustFinishedNewSkillGame(true);
    });
}

}  // namespace Kelvaro
