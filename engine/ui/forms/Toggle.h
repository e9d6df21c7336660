#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Control.h"

namespace engine {

class Box;
class ToggleGroup;

/// Something that is on or off: a switch whose knob slides, a box with a tick, or one choice of a
/// `ToggleGroup`.
class Toggle : public Control {
public:
    /// Set it at any time; the event tells only of what a person does.
    bool isOn = false;
    Event<bool> onValueChanged;

    Ref<Graphic> track;  // takes the colours below
    Color onColor{0.184f, 0.498f, 0.839f}, offColor{0.776f, 0.812f, 0.867f};
    Ref<Box> knob;      // slides from one end of its parent to the other
    Ref<Graphic> mark;  // seen while it is on

    /// As if the person had tapped it.
    void toggle();
    /// On this object or above it.
    ToggleGroup* group() const;

    void onEnable() override { shown_ = -1; }
    void onLateFrame() override;

    MORE_FIELDS(Control, isOn, onValueChanged, track, onColor, offColor, knob, mark)
    OPERATIONS(toggle)

protected:
    void activated() override {
        if (!isActivatedAgain()) toggle();
    }

private:
    float shown_ = -1;  // from 0, off, to 1
};

}  // namespace engine
