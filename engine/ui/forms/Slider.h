#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Control.h"

namespace engine {

class Box;

/// A value between two ends, chosen by moving a handle along a track. It stands on the track; handle
/// and fill are boxes below it.
class Slider : public Control {
public:
    float minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
    /// Set it at any time; the event tells only of what a person does, so that two sliders may
    /// follow one another.
    float value = 0;
    Event<Slider*> onValueChanged;

    Ref<Box> handle, fill;

    void setValue(float newValue) { value = newValue; }
    /// From 0 to 1.
    float share() const;

    void onClick(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onLateFrame() override;

    MORE_FIELDS(Control, minValue, maxValue, wholeNumbers, value, onValueChanged, handle, fill)
    OPERATIONS(setValue)

protected:
    void keyPressed(const KeyStroke& stroke) override;

private:
    void moveTo(const PointerEvent& event);
    void change(float wanted);
};

}  // namespace engine
