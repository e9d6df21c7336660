/*
 * Turns the background music off and on and keeps the choice in the player's record. The order of
 * the button's two calls matters: the first saves the new state, and the second starts an
 * animation that reads it from the record. On start the saved state is applied to both the sign
 * and the music.
 */
#include "playerdata/UserManagerScript.h"
#include "shared/BackgroundMusic.h"
#include "wordgames/behaviours/ToggleAnimation.h"

namespace Kelvaro {

/// The music button of a word game. Its button calls `ToggleMuteUnmute` and then `ToggleMusic`.
class MuteAudioToggle : public engine::Component {
public:
    engine::Ref<ToggleAnimation> musicOff;
    bool muteBackgroundSound = false;

    void ToggleMuteUnmute() {
        muteBackgroundSound = !muteBackgroundSound;
        // Without a user the choice lasts only as long as this object.
        if (const auto user = UserManagerScript::instance) user->SaveMuteBackgroundSound(muteBackgroundSound);
        applyMusicStatus();
    }
    /// Brings the sign in line with the player's record.
    void ToggleMusic() {
        if (music_ && musicOff) musicOff->ToggleOnOff();
    }

    void onStart() override {
        const auto user = UserManagerScript::instance;
        muteBackgroundSound = user && user->pdata().muteBackgroundSound;
        music_ = BackgroundMusic::find();
        if (music_ && muteBackgroundSound && musicOff) musicOff->object().show();
        applyMusicStatus();
    }

    FIELDS(musicOff)
    OPERATIONS(ToggleMuteUnmute, ToggleMusic)

private:
    void applyMusicStatus() {
        if (!music_ || !music_->audioSource) return;
        if (muteBackgroundSound) music_->audioSource->pause();
        music_->setMusic(!muteBackgroundSound);
        if (!muteBackgroundSound) music_->audioSource->play();
    }

    // Found on start; while it is null the choice is still saved, but sign and sound are left
    // alone.
    engine::Ref<BackgroundMusic> music_;
};
REGISTER(MuteAudioToggle);

}  // namespace Kelvaro
