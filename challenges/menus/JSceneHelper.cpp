#include "challenges/menus/JSceneHelper.h"

#include "app/GameManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JSceneHelper);

void JSceneHelper::open(const std::string& sceneName) {
    GameManagerScript& game = *GameManagerScript::instance;
    game.kelvaroCourse = kelvaroCourse;
    game.kelvaroLevel = kelvaroLevelSO;
    // Or the result would go to the level that a map opened last.
    if (kelvaroCourse && kelvaroLevelSO) {
        const auto& levels = kelvaroCourse->levels;
        game.selectedLevelNr = int(std::ranges::find(levels, kelvaroLevelSO) - levels.begin());
        game.selectedMapName = kelvaroCourse->iD();
        game.selectedSkillGametype = kelvaroLevelSO->levelType;
    }
    game.loadSpecificLevelThroughLoadingScene(sceneName, ScreenOrientation::LandscapeLeft);
}

}  // namespace Kelvaro
