#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/core/Event.h"
#include "engine/ui/Control.h"

namespace engine {

/// Something to tap. It needs a graphic on its object or below that takes hits.
///
///     "Button": { "onClick": ["ScreenManager.open(2)", "AudioSource.play"] }
class Button : public Control {
public:
    Event<> onClick;
    Event<> onPress, onRelease;
    /// Heard as the finger comes down; none: the one that all buttons have, if they have one.
    std::shared_ptr<AudioClip> sound;
    /// For keys and drums, which sound by themselves.
    bool isSilent = false;
    /// It turns something on and off, so a double click counts once.
    bool isSwitch = false;

    /// As if it were tapped: nothing happens while it can't be used. `onClick()` asks nobody.
    void click();

    MORE_FIELDS(Control, onClick, onPress, onRelease, sound, isSilent, isSwitch)
    OPERATIONS(click)

protected:
    void pressed(PointerEvent&) override;
    void released(PointerEvent&) override { onRelease(); }
    void activated() override {
        if (!isSwitch || !isActivatedAgain()) onClick();
    }
    /// Keys and drums sound under a finger only.
    bool takesKeys() const override { return takesFocus && onClick.hasListeners(); }
};

}  // namespace engine
