#pragma once

#include <memory>

#include "engine/core/Event.h"
#include "engine/ui/Image.h"

namespace Kelvaro::SkillGame {

class MusicOptionButton;

/// A button that starts and stops a song, and shows how far that has come.
class IMusicControlButton {
public:
    /// Told once a frame, for those who set `progress`.
    engine::Event<IMusicControlButton*> updateMidiDelegate;

    engine::Color buttonColor = engine::Color::black();  // of its icon
    engine::Color backgroundColor, borderColor, progressColor{0, 0, 1, 1};
    float progress = 0;  // 0 to 1

    virtual ~IMusicControlButton() = default;

    void OnUpdateMidi() { updateMidiDelegate(this); }
    void RemoveAllOnUpdateMidi() { updateMidiDelegate.clear(); }
    virtual void On() = 0;
    virtual void Off() = 0;
    virtual void Enable() = 0;
    virtual void Disable() = 0;
};

/// The small one on an answer. Any of its pictures may be missing.
class MusicPlayButton : public engine::Component, public IMusicControlButton {
public:
    bool isOn = false;
    engine::Ref<MusicOptionButton> musicOptionButton;  // that owns it
    engine::Ref<engine::Image> backgroundImage, borderImage, progressImage, iconImage;
    std::shared_ptr<engine::Picture> stopButtonSprite, playButtonSprite;

    void On() override;
    void Off() override;
    void Enable() override { setInteractable(true); }
    void Disable() override { setInteractable(false); }
    void OnClick();

    void onFrame() override;

    FIELDS(backgroundImage, borderImage, progressImage, iconImage, stopButtonSprite, playButtonSprite)
    OPERATIONS(OnClick)

private:
    void UpdateColor();
    void setInteractable(bool isInteractable);
};

/// Marks what holds a play button's pictures.
class MusicPlayButtonWrapper : public engine::Component {};

}  // namespace Kelvaro::SkillGame
