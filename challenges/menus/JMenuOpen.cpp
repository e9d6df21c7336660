#include "challenges/picture/JScene.h"

namespace Kelvaro {

using namespace engine;

/// The menu of a picture. The clock stands still while it is open, and afterwards the instruction is given
/// again, as the settings now have it.
class JMenuOpen : public Component {
public:
    Ref<WordBook> wordBook;
    Ref<JScene> jScene;

    void onEnable() override {
        jScene->gameStatusUI->holdTimer();
        if (jScene->levelType != LevelKind::wordBook) return;
        wordBook->hideAllIndicators();
        jScene->shelfScript->animateShelfOffScreen();
    }

    /// Not as it is switched off, which it also is when the scene goes.
    void closed() {
        jScene->gameStatusUI->releaseTimer();
        jScene->instructions->giveLastInstructionsAnew();
        if (!JUserManager::Instance->narrative) jScene->microphone->callOff();
        if (jScene->levelType != LevelKind::wordBook) return;
        wordBook->showUnusedIndicators();
        wordBook->writeLabels();
        wordBook->setupShelf();
    }

    FIELDS(wordBook, jScene)
    OPERATIONS(closed)
};
REGISTER(JMenuOpen);

}  // namespace Kelvaro
