#pragma once

#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// The start screen, and its music, which each player may have rest.
class ScreenManager : public engine::Component {
public:
    engine::Ref<engine::AudioSource> audioSource;           // none: the one on this object
    engine::Ref<engine::SceneObject> muteMusicGO, musicGO;  // seen while it rests, and while it plays
    engine::Ref<engine::SceneObject> parentalGate;

    void ToggleMuteUnmute();
    /// As the player in use wants it.
    void UpdateMusicStatus(bool withDelay);
    void MuteMusic();
    void UnMuteMusic(bool withDelay);

    void onCreate() override;
    void onEnable() override;
    void onDisable() override;

    FIELDS(audioSource, muteMusicGO, musicGO, parentalGate)
    OPERATIONS(ToggleMuteUnmute)

private:
    void showMuted(bool isMuted);
};

}  // namespace Kelvaro
