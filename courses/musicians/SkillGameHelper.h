#pragma once

#include <string>
#include <vector>

#include "courses/musicians/GameHelper.h"

namespace Kelvaro {

/// An instrument list is an object whose children are items (`ItemScript`) with a sprite; an instrument's
/// number is its place there.
struct SkillGameHelper {
    using Numbers = Util::GameHelper::Numbers;
    using Sprites = Util::GameHelper::Sprites;

    /// Hides all that is tagged "SkillGameRemoveObject".
    static void RemoveSkillGameRemoveObjects();
    /// The number in "…/Song 3/…", or -1.
    static int GetCurrentSongNrFromPath(const std::string& path);
    /// What the pattern's first group matches, or -1.
    static int numberIn(const std::string& text, const char* pattern);

    // Instrument lists.

    /// From the first slot on, passing over items without a picture. There has to be a slot for each item.
    static void PopulateInstrumentsArraySprites(Sprites& pictures,
                                                const engine::SceneObject& instrumentSlider);
    static Numbers CreateRangePool(int n, int from);
    /// Of the items that may be offered.
    static Numbers CreateRangePoolFromInstrumentSlider(const engine::SceneObject& instrumentSlider, int from);
    /// Avoids as many of the latest of `lastUsedPool` as the list allows.
    static Numbers chooseRandomInstruments(int n, const engine::SceneObject& instrumentList,
                                           Numbers lastUsedPool);
    /// 0 where none has that picture. The last item isn't looked at, so lists end with a spare.
    static int FindInstrumentNr(const engine::Picture& optionBtnSprite,
                                const engine::SceneObject& instrumentSlider);
    static std::vector<std::string> InstrumentListNrToName(const Numbers& instrumentsListNr,
                                                           const engine::SceneObject& instrumentSlider);

    // The progress of the level that was chosen on the map.

    /// All three stars, for a level that is only there to be seen through.
    static void giveCourseLevelStars();
};

}  // namespace Kelvaro
