/*
 * Gives a play button its sounding and resting looks and hands its taps to the option that owns
 * it. On and Off set colours and progress in fields; UpdateColor copies these to whichever images
 * exist, and does so again on each frame, after the listeners of updateMidiDelegate have been
 * told.
 */
#include "skillgames/answers/MusicPlayButton.h"

#include "engine/ui/Button.h"
#include "skillgames/answers/MusicOptionButton.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(MusicPlayButton);
REGISTER(MusicPlayButtonWrapper);

void MusicPlayButton::On() {
    isOn = true;
    backgroundColor = AnswerColor::sounding;
    borderColor = {1, 215 / 255.f, 0, 1};
    progressColor = {218 / 255.f, 165 / 255.f, 32 / 255.f, 1};
    progress = 0;
    UpdateColor();
}

void MusicPlayButton::Off() {
    isOn = false;
    backgroundColor = borderColor = Color();
    progress = 0;
    // With the listeners gone, a song that was being followed can't move the progress of a button
    // that is off.
    RemoveAllOnUpdateMidi();
    UpdateColor();
}

void MusicPlayButton::onFrame() {
    OnUpdateMidi();
    UpdateColor();
}

void MusicPlayButton::UpdateColor() {
    if (backgroundImage) backgroundImage->color = backgroundColor;
    if (borderImage) borderImage->color = borderColor;
    if (progressImage) {
        progressImage->color = progressColor;
        progressImage->fillAmount = progress;
    }
    if (iconImage) {
        iconImage->color = buttonColor;
        iconImage->picture = isOn ? stopButtonSprite : playButtonSprite;
    }
}

void MusicPlayButton::setInteractable(bool isInteractable) {
    if (auto* button = object().getBelow<Button>(/*inactiveToo=*/true)) button->interactable = isInteractable;
}

void MusicPlayButton::OnClick() {
    if (musicOptionButton) musicOptionButton->OnClickMusicPlayButton(*this);
}

}  // namespace Kelvaro::SkillGame
