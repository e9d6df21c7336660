
#include "app/road/SceneManager.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

/// Start buttons that do without the loading scene.
class StartSelectionManager : public Component {
public:
    void startKelvaroDJ() { SceneManagement::SceneManager::LoadScene("DJ Main"); }
    void startKelvaro() { SceneManagement::SceneManager::LoadScene("Intro"); }

    OPERATIONS(startKelvaroDJ, startKelvaro)
};
REGISTER(StartSelectionManager);

/// Makes the managers that are missing, so that its scene can run on its own.
class StartupScript : public Component {
public:
    std::shared_ptr<Template> gameManagerTemplate, userManagerTemplate;

    void onStart() override {
        if (!world().findByTag("GameManager")) gameManagerTemplate->make();
        if (!world().findByTag("UserManager")) userManagerTemplate->make();
    }

    FIELDS(gameManagerTemplate, userManagerTemplate)
};
REGISTER(StartupScript);

/// The button that begins a music game.
class SkillGameStartScript : public Component {
public:
    Ref<SceneObject> GameManager;  // with the game's manager

    void StartSkillGame() { GameManager->send("setupSkillGame"); }

    FIELDS(GameManager)
    OPERATIONS(StartSkillGame)
};
REGISTER(SkillGameStartScript);

// These two only mark their objects.

class SkipIntroScript : public Component {};
REGISTER(SkipIntroScript);

class SkillGameSetupScript : public Component {};
REGISTER(SkillGameSetupScript);

}  // namespace Kelvaro
