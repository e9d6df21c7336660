/*
 * Finds out which reading level was opened, and where its entries start in a shared list.
 */
#include "wordgames/content/LevelChoice.h"

#include <algorithm>

#include "app/GameManagerScript.h"

namespace Kelvaro {

LevelChoice LevelChoice::current() {
    const auto game = GameManagerScript::instance;
    if (!game) return {};
    auto* level = dynamic_cast<KelvaroReadingLevel*>(game->kelvaroLevel.get());
    const bool isReading = level && level->levelType == SharedUtil::LevelTypeEnum::wendrel_SpellingGame;
    return {isReading ? level : nullptr, std::max(game->selectedLevelNr, 0)};
}

std::size_t firstEntryOfLevel(int levelNr, int count, std::size_t listSize) {
    // Only whole groups count: 10 entries by 3 make 3 levels, so level 4 starts at 4 % 3 * 3 = 3.
    const int levels = count > 0 ? int(listSize) / count : 0;
    return levels > 0 ? std::size_t(levelNr % levels * count) : 0;
}

}  // namespace Kelvaro
