#include "challenges/profiles/JUserManager.h"
#include "playerdata/UserManagerScript.h"
#include "shared/Narrator.h"

namespace Kelvaro {

using namespace engine;

/// What the map of the picture challenges has beyond any other: it hands the player over as the
/// profile, and has the button that switches telling on and off.
class JMapSettings : public Component {
public:
    Ref<SceneObject> speakingSetting;  // shown while telling is on
    Ref<Narrator> narrator;
    Narrator::Clip speakingOn, speakingOff;

    void ChangeSpeakingSettings() {
        bool& narrative = JUserManager::Instance->narrative;
        narrative = !narrative;
        narrator->say(narrative ? speakingOn : speakingOff);
        UpdateSpeakingSettings();
    }

    void onStart() override {
        UpdateUserSettings();
        UpdateSpeakingSettings();
    }

    FIELDS(speakingSetting, narrator, speakingOn, speakingOff)
    OPERATIONS(ChangeSpeakingSettings)

private:
    void UpdateSpeakingSettings() { speakingSetting->setActive(JUserManager::Instance->narrative); }

    void UpdateUserSettings() {
        const UserManagerScript& user = *UserManagerScript::instance;
        JUserManager::Instance->selectPlayer(user.whoPlays().maker(), user.pdata().studentsName);
    }
};
REGISTER(JMapSettings);

}  // namespace Kelvaro
