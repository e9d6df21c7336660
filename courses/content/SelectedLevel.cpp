#include "courses/content/SelectedLevel.h"

#include "app/GameManagerScript.h"
#include "courses/content/LevelReward.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

std::optional<SelectedLevel> SelectedLevel::find() {
    const auto& game = GameManagerScript::instance;
    if (!game || !game->kelvaroCourse || !UserManagerScript::instance) return std::nullopt;
    return SelectedLevel{*game->kelvaroCourse, game->selectedLevelNr};
}

const JLevelProgress* SelectedLevel::storedResult() const {
    return UserManagerScript::instance->pdata().TryGetJLevelProgress(course.iD(), levelNr);
}

void SelectedLevel::finish(const JLevelProgress& result, int starsWon) const {
    UserManagerScript& user = *UserManagerScript::instance;
    PData& player = user.pdata();
    if (player.SetJLevelProgress(course.iD(), levelNr, result))
        engine::logInfo("Successful Save: {0} {1}", course.iD(), levelNr);
    else
        engine::logError("Failed Save");
    LevelReward::leave(player, course.iD(), starsWon);
    const std::string& map = GameManagerScript::instance->selectedMapName;
    if (player.GetTopLevelNr(map) < levelNr + 1) player.SetTopLevelNr(map, levelNr + 1);
    user.SaveAllData(/*refresh=*/false);
}

}  // namespace Kelvaro
