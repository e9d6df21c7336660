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
        wasTimerStopped_ = std::exchange(jScene->gameStatusUI->timerStopped, true);
        if (jScene->levelType != LevelKind::wordBook) return;
        wordBook->hideAllIndicators();
        jScene->shelfScript->animateShelfOffScreen();
    }

    /// Not as it is switched off, which it also is when the scene goes.
    void closed() {
        if (!wasTimerStopped_ && !jScene->allChallengesFinished) jScene->gameStatusUI->startTimer();
        jScene->instructions->reReadLastInstructions();
        if (!JUserManager::Instance->narrative) jScene->microphone->callOff();
        if (jScene->levelType != LevelKind::wordBook) return;
        wordBook->showUnusedIndicators();
        wordBook->writeLabels();
        wordBook->setupShelf();
    }

    FIELDS(wordBook, jScene)
    OPERATIONS(closed)

private:
    bool wasTimerStopped_ = false;
};
REGISTER(JMenuOpen);

}  // namespace Kelvaro
