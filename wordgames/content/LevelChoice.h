#pragma once

#include <cstddef>

#include "wordgames/content/KelvaroReadingLevel.h"

namespace Kelvaro {

/// What a word game's scene was opened for.
struct LevelChoice {
    KelvaroReadingLevel* level = nullptr;  // none where a scene is played on its own
    int levelNr = 0;

    static LevelChoice current();
};

/// Where a level's `count` entries begin in a list that levels share by their number. Numbers beyond the
/// list start over, so a list with just enough for one level serves wherever in a course that level stands.
std::size_t firstEntryOfLevel(int levelNr, int count, std::size_t listSize);

}  // namespace Kelvaro
