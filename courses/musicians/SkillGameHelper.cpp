/*
 * Helpers for skill games that turn instrument lists into numbers, pictures and names, and record
 * the outcome of a level. An instrument is known by its child index, so the pools made here, the
 * random choice from them and the lookup of names must all refer to the same list in the same
 * order. The functions keep no state of their own; what was used last is passed in by the caller.
 */
#include "courses/musicians/SkillGameHelper.h"

#include <numeric>

#include "app/GameManagerScript.h"
#include "courses/content/CourseProgress.h"
#include "courses/content/LevelReward.h"
#include "courses/content/SelectedLevel.h"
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

}  // namespace

void SkillGameHelper::RemoveSkillGameRemoveObjects() {
    for (SceneObject* object : world().findAllByTag("SkillGameRemoveObject")) object->hide();
}

// The slashes on both sides are part of the match, so "/Song 12/" gives 12 but a path ending in
// "/Song 12" gives -1. At most nine digits are accepted, which keeps the value within an int.
int SkillGameHelper::GetCurrentSongNrFromPath(const std::string& path) {
    return numberIn(path, "/Song ([0-9]{1,9})/");
}

// The first group has to match digits that fit an int, since std::stoi throws on anything else.
int SkillGameHelper::numberIn(const std::string& text, const char* pattern) {
    const auto match = Pattern(pattern).find(text);
    return match ? std::stoi((*match)[1]) : -1;
}

// Instrument lists

void SkillGameHelper::PopulateInstrumentsArraySprites(Sprites& pictures,
                                                      const SceneObject& instrumentSlider) {
    // The slot advances only when a picture is stored, so after a skipped item the slot number is
    // lower than the child index. Too few slots make at() throw.
    std::size_t slot = 0;
    for (const auto& item : instrumentSlider.children())
        if (auto picture = pictureOfItem(*item)) pictures.at(slot++) = picture;
}

// CreateRangePool(3, 5) gives 5, 6, 7; a negative n gives an empty pool.
SkillGameHelper::Numbers SkillGameHelper::CreateRangePool(int n, int from) {
    Numbers pool(std::max(n, 0));
    std::iota(pool.begin(), pool.end(), from);
    return pool;
}

SkillGameHelper::Numbers SkillGameHelper::CreateRangePoolFromInstrumentSlider(
    const SceneObject& instrumentSlider, int from) {
    Numbers pool = CreateRangePool(instrumentSlider.childCount(), from);
    // Numbers begin at `from` but children at 0, hence the subtraction: with `from` 1, number 3
    // stands for child 2.
    std::erase_if(pool, [&](int nr) {
        const auto* item = instrumentSlider.child(nr - from)->get<ItemScript>();
        return !item || !item->isImplemented;
    });
    return pool;
}

SkillGameHelper::Numbers SkillGameHelper::chooseRandomInstruments(int n, const SceneObject& instrumentList,
                                                                  Numbers lastUsedPool) {
    const Numbers pool = CreateRangePoolFromInstrumentSlider(instrumentList, 0);
    logInfo("chooseRandomInstruments");
    // Forgets the oldest entries, at the front, until n fresh choices would remain even if the
    // rest were all in the pool. With 6 instruments, n = 4 and 3 used last, 6 < 7 drops one and 6
    // < 6 stops, leaving 2 to avoid. If the pool is smaller than n, the list runs empty and the
    // loop ends there.
    while (!lastUsedPool.empty() && std::ssize(pool) < n + std::ssize(lastUsedPool)) {
        lastUsedPool.erase(lastUsedPool.begin());
        logInfo("removed element from last used pool");
    }
    return Util::GameHelper::chooseRandomlyFromPool(n, pool, lastUsedPool);
}

int SkillGameHelper::FindInstrumentNr(const Picture& optionBtnSprite, const SceneObject& instrumentSlider) {
    // Pictures are compared by address, so an equal picture loaded separately doesn't match. With
    // 6 children this tries 4, 3, 2, 1; child 0 needs no test because 0 is the fallback anyway.
    for (int nr = instrumentSlider.childCount() - 2; nr > 0; --nr)
        if (pictureOfItem(*instrumentSlider.child(nr)).get() == &optionBtnSprite) return nr;
    return 0;
}

std::vector<std::string> SkillGameHelper::InstrumentListNrToName(const Numbers& instrumentsListNr,
                                                                 const SceneObject& instrumentSlider) {
    std::vector<std::string> names;
    for (int nr : instrumentsListNr) {
        // The number is a child index counted from 0, so it must come from a pool made with `from`
        // 0, and the child must carry an ItemScript.
        const ItemScript& item = *instrumentSlider.children().at(nr)->get<ItemScript>();
        logInfo("item: {0}: {1} => {2} {3}", names.size(), nr, item.instrumentNr, item.instrumentName);
        names.push_back(item.instrumentName);
    }
    return names;
}

// Progress

void SkillGameHelper::giveCourseLevelStars() {
    const auto level = SelectedLevel::find();
    if (!level || !GameManagerScript::instance->kelvaroLevel->skipShowingCourseProgress) return;
    SelectedLevel::Play play;
    level->keepStars(CourseProgress::starsPerLevel, play);
    // isRewarded is read after keepStars() has been given `play`, so the two steps can't be
    // swapped.
    if (play.isRewarded) return;
    const auto seeThroughAgain = [&](PData& player) { LevelReward::leave(player, level->mapName, 0); };
    userManager().SavePlayerProgress(seeThroughAgain, {"justFinishedASkillGame"}, /*refresh=*/false);
}

}  // namespace Kelvaro
