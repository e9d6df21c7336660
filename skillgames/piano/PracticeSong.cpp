#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "courses/content/KelvaroLevelSO.h"
#include "courses/map/LevelLocationScript.h"
#include "engine/scene/Component.h"

namespace Kelvaro::SkillGame {

/// Opens a level of the piano game outside its course. Afterwards the child comes back to this scene.
class PracticeSong : public engine::Component {
public:
    engine::Ref<KelvaroLevelSO> level;

    void open() {
        GameManagerScript& game = *GameManagerScript::instance;
        game.kelvaroCourse = nullptr;
        game.selectedMapName = SceneManagement::SceneManager::GetActiveScene();
        game.selectedLevelNr = object().siblingIndex();
        LevelLocationScript::handOverLevel(*level);
        game.mainInstrument = level->melodyInstrument;
        game.goToSelectedLevel();
    }

    FIELDS(level)
    OPERATIONS(open)
};

REGISTER(PracticeSong);

}  // namespace Kelvaro::SkillGame
