#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "engine/scene/Component.h"

namespace Kelvaro::SkillGame {

/// Opens a level of the piano game outside its course. Afterwards the child comes back to this scene.
class PracticeSong : public engine::Component {
public:
    engine::Ref<KelvaroLevelSO> level;

    void open() {
        GameManagerScript& game = *GameManagerScript::instance;
        const std::string here = SceneManagement::SceneManager::GetActiveScene();
        game.visit(LevelVisit{.selectedMapName = here, .mapScene = here}.to(*level, object().siblingIndex()));
        game.goToSelectedLevel();
    }

    FIELDS(level)
    OPERATIONS(open)
};

REGISTER(PracticeSong);

}  // namespace Kelvaro::SkillGame
