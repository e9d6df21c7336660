#pragma once

#include <memory>

#include "engine/audio/AudioSource.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The two faces of a player's button.
class KelvaroPlayButton : public engine::Component {
public:
    std::shared_ptr<engine::Picture> playButtonAsset, pauseButtonAsset;

    void showPlaying(bool isPlaying) {
        get<engine::Image>()->picture = isPlaying ? pauseButtonAsset : playButtonAsset;
    }

    FIELDS(playButtonAsset, pauseButtonAsset)
};

enum class KelvaroMusicPlayerState { Stop = 0, Paused = 1, Playing = 2 };

/// A small player of one clip, with a marker that wanders along a track.
class KelvaroMusicPlayer : public engine::Component {
public:
    engine::Ref<engine::AudioSource> audioSource;
    std::shared_ptr<engine::AudioClip> selectedAudioClip;
    engine::Ref<engine::Box> seekGO, trackRT;
    engine::Ref<KelvaroPlayButton> kelvaroPlayButton;
    KelvaroMusicPlayerState kelvaroMusicPlayerState = KelvaroMusicPlayerState::Stop;

    void PlayButtonPressed();
    /// Without a clip the one that is selected.
    void PlayMusic(std::shared_ptr<engine::AudioClip> audioClipToPlay = nullptr);
    void PauseMusic();
    void StopMusic() { audioSource->stop(); }

    void onFrame() override;

    FIELDS(audioSource, selectedAudioClip, seekGO, trackRT, kelvaroPlayButton)
    OPERATIONS(PlayButtonPressed, PauseMusic, StopMusic)
};

}  // namespace Kelvaro
