#include "courses/content/SelectedLevel.h"

#include "app/GameManagerScript.h"
#include "courses/content/LevelReward.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

std::optional<SelectedLevel> SelectedLevel::find() {
    const auto& game = GameManagerScript::instance;
    if (!game || !UserManagerScript::instance) return std::nullopt;
    if (!game->currentVisit().keepsProgress()) return std::nullopt;
    const auto& course = game->kelvaroCourse;
    return SelectedLevel{game->selectedMapName, course ? course->title : "", game->selectedLevelNr};
}

const JLevelProgress* SelectedLevel::storedResult() const {
    return UserManagerScript::instance->pdata().TryGetJLevelProgress(mapName, levelNr);
}

void SelectedLevel::finish(const JLevelProgress& result, int starsWon) const {
    UserManagerScript& user = *UserManagerScript::instance;
    PData& player = user.pdata();
    if (player.SetJLevelProgress(mapName, levelNr, result))
        engine::logInfo("Successful Save: {0} {1}", mapName, levelNr);
    else
        engine::logError("Failed Save");
    LevelReward::leave(player, mapName, starsWon);
    player.SetJustFinishedNewSkillGame(player.GetTopLevelNr(mapName) <= levelNr);
    if (player.justFinishedANewSkillGame) player.SetTopLevelNr(mapName, levelNr + 1);
    user.SaveAllData(/*refresh=*/false);
}

}  // namespace Kelvaro
