#include "challenges/profiles/JUserManager.h"
#include "engine/ui/Image.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

/// A button that shows and flips one of the manager's flags, or chooses the kind of level.
class JMenuButton : public Component {
public:
    Ref<Image> background;
    std::shared_ptr<Picture> menuBackgroundOff, menuBackgroundOn;
    // What it stands for. Of several the last counts.
    bool musicButton = false, listenButton = false, readButton = false, narritiveButton = false;
    int gameModeNr = -1;

    Ref<SceneObject> broadCastTarget;  // all below it hear "updateLevelType"
    bool setupLevelType = false;       // also at the start

    void setNewActiveGameMode(int newGameModeNr) {
        manager().levelTypeActive = newGameModeNr;
        if (broadCastTarget) broadCastTarget->broadcast("updateLevelType");
    }
    void chooseOwnGameMode() { setNewActiveGameMode(gameModeNr); }

    void menuMusicButtonPressed() {
        manager().setMusic(!manager().music());
        // The player has one setting for all background music.
        if (const auto& user = UserManagerScript::instance) user->SaveMuteBackgroundSound(!manager().music());
    }
    void menuLisstenButtonPressed() { flip(manager().listenToInstructions, manager().readInstructions); }
    void menuReadButtonPressed() { flip(manager().readInstructions, manager().listenToInstructions); }
    void menuNarritiveButtonPressed() { manager().narrative ^= true; }

    void onStart() override {
        if (setupLevelType) setNewActiveGameMode(manager().levelTypeActive);
    }
    /// Other buttons change the flags too.
    void onLateFrame() override { background->picture = isOn() ? menuBackgroundOn : menuBackgroundOff; }

    FIELDS(background, menuBackgroundOff, menuBackgroundOn, musicButton, listenButton, readButton,
           narritiveButton, gameModeNr, broadCastTarget, setupLevelType)
    OPERATIONS(setNewActiveGameMode, chooseOwnGameMode, menuMusicButtonPressed, menuLisstenButtonPressed,
               menuReadButtonPressed, menuNarritiveButtonPressed)

private:
    static JUserManager& manager() { return *JUserManager::Instance; }

    /// One stays on, so that each task is heard or written.
    static void flip(bool& pressed, bool& other) {
        pressed = !pressed;
        other |= !pressed;
    }

    bool isOn() const {
        if (narritiveButton) return manager().narrative;
        if (readButton) return manager().readInstructions;
        if (listenButton) return manager().listenToInstructions;
        return musicButton ? manager().music() : manager().levelTypeActive == gameModeNr;
    }
};
REGISTER(JMenuButton);

}  // namespace Kelvaro
