/*
 * Plays or rests the start screen's music according to the player's saved wish. Enabling the
 * screen, a refreshed user and the toggle all lead to `UpdateMusicStatus`, which reads the flag
 * from the player's record and picks muting or playing. Without a user manager the music plays.
 */
#include "app/ScreenManager.h"

#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(ScreenManager);

void ScreenManager::onCreate() {
    if (!audioSource) audioSource = get<engine::AudioSource>();
    if (const auto user = UserManagerScript::instance)
        user->onUserRefreshed.connect(*this, [this] { UpdateMusicStatus(false); });
}

void ScreenManager::onEnable() {
    // Paired with the removal in `onDisable`, so the scene type is registered only while this
    // screen is enabled.
    if (const auto user = UserManagerScript::instance) user->AddSceneType(UserManagerScript::MAINSCREEN);
    UpdateMusicStatus(true);
}

void ScreenManager::onDisable() {
    if (const auto user = UserManagerScript::instance) user->RemoveSceneType(UserManagerScript::MAINSCREEN);
}

// The wish is saved first, because `UpdateMusicStatus` reads it back from the record instead of
// being told.
void ScreenManager::ToggleMuteUnmute() {
    if (const auto user = UserManagerScript::instance)
        user->SavePlayerData(
            [](PData& player) { player.SetMuteBackgroundSound(!player.muteBackgroundSound); },
            {"muteBackgroundSound"}, false);
    UpdateMusicStatus(false);
}

void ScreenManager::UpdateMusicStatus(bool withDelay) {
    const auto user = UserManagerScript::instance;
    if (user && user->pdata().muteBackgroundSound)
        MuteMusic();
    else
        UnMuteMusic(withDelay);
}

void ScreenManager::MuteMusic() {
    audioSource->pause();
    showMuted(true);
}

void ScreenManager::UnMuteMusic(bool withDelay) {
    constexpr double delay = 1;  // seconds
    showMuted(false);
    // Music that is already playing isn't started again, for instance when the user is refreshed.
    // The icons are set before this, so they are right either way.
    if (audioSource->isPlaying()) return;
    if (withDelay)
        audioSource->playDelayed(delay);
    else
        audioSource->play();
}

void ScreenManager::showMuted(bool isMuted) {
    if (muteMusicGO) muteMusicGO->setActive(isMuted);
    if (musicGO) musicGO->setActive(!isMuted);
}

}  // namespace Kelvaro
