/*
 * Plays and pauses one clip, keeping the sound, the button's face and the state in step, while
 * each frame moves the marker to the time played.
 */
#include "spare/KelvaroMusicPlayer.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroPlayButton);
REGISTER(KelvaroMusicPlayer);

void KelvaroMusicPlayer::PlayButtonPressed() {
    kelvaroMusicPlayerState == KelvaroMusicPlayerState::Playing ? PauseMusic() : PlayMusic();
}

void KelvaroMusicPlayer::PlayMusic(std::shared_ptr<AudioClip> audioClipToPlay) {
    if (audioClipToPlay) selectedAudioClip = std::move(audioClipToPlay);
    // Only a changed clip is stopped first; stopping the same one would lose the place where it
    // was paused.
    if (std::exchange(audioSource->clip, selectedAudioClip) != selectedAudioClip) audioSource->stop();
    audioSource->play();
    kelvaroPlayButton->showPlaying(true);
    kelvaroMusicPlayerState = KelvaroMusicPlayerState::Playing;
}

void KelvaroMusicPlayer::PauseMusic() {
    audioSource->pause();
    kelvaroPlayButton->showPlaying(false);
    kelvaroMusicPlayerState = KelvaroMusicPlayerState::Paused;
}

void KelvaroMusicPlayer::onFrame() {
    if (audioSource->length() <= 0) return;
    const float share = float(audioSource->time() / audioSource->length());
    // Measured from the track's middle: a quarter through, on a track 200 wide, gives -50.
    seekGO->position = {(share - 0.5f) * trackRT->area().size.x, 0};
}

}  // namespace Kelvaro
