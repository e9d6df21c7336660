/*
 * Records a trial visit to the course, and to a level if one is set, before the game loads the
 * scene by way of the loading scene.
 */
#include "challenges/menus/JSceneHelper.h"

#include "app/GameManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JSceneHelper);

void JSceneHelper::open(const std::string& sceneName) {
    GameManagerScript& game = *GameManagerScript::instance;
    LevelVisit visit{.kelvaroCourse = kelvaroCourse, .mapScene = scenes().activeName(), .isTrial = true};
    if (kelvaroLevelSO) {
        const auto& levels = kelvaroCourse->levels;
        // Counted from 0: the third level of the course gets 2.
        visit = visit.to(*kelvaroLevelSO, int(std::ranges::find(levels, kelvaroLevelSO) - levels.begin()));
    }
    game.visit(std::move(visit));
    game.loadSpecificLevelThroughLoadingScene(sceneName, ScreenOrientation::LandscapeLeft);
}

}  // namespace Kelvaro
