#include "challenges/JUserManager.h"
#include "playerdata/UserManagerScript.h"
#include "wordgames/behaviours/ToggleAnimation.h"

namespace Kelvaro {

/// The music button of a word game. Its button calls `ToggleMuteUnmute` and then `ToggleMusic`.
class MuteAudioToggle : public engine::Component {
public:
    engine::Ref<ToggleAnimation> musicOff;
    bool muteBackgroundSound = false;

    void ToggleMuteUnmute() {
        muteBackgroundSound = !muteBackgroundSound;
        if (const auto user = UserManagerScript::instance) user->SaveMuteBackgroundSound(muteBackgroundSound);
        applyMusicStatus();
    }
    /// Brings the sign in line with the player's record.
    void ToggleMusic() {
        if (jUserManager_ && musicOff) musicOff->ToggleOnOff();
    }

    void onStart() override {
        const auto user = UserManagerScript::instance;
        muteBackgroundSound = user && user->pdata().muteBackgroundSound;
        jUserManager_ = JUserManager::find();
        if (jUserManager_ && muteBackgroundSound && musicOff) musicOff->object().show();
        applyMusicStatus();
    }

    FIELDS(musicOff)
    OPERATIONS(ToggleMuteUnmute, ToggleMusic)

private:
    void applyMusicStatus() {
        if (!jUserManager_ || !jUserManager_->audioSource) return;
        if (muteBackgroundSound) jUserManager_->audioSource->pause();
        jUserManager_->setMusic(!muteBackgroundSound);
        if (!muteBackgroundSound) jUserManager_->audioSource->play();
    }

    engine::Ref<JUserManager> jUserManager_;
};
REGISTER(MuteAudioToggle);

}  // namespace Kelvaro
