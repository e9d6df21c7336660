#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Image.h"

namespace engine {

/// Hue, saturation and brightness, each from 0 to 1, as a colour.
Color colorFromHsb(Vec3 hsb);

/// Lets a person choose a colour: its hue on a bar, saturation and brightness on a field.
/// templates/forms/ColorPicker.json is one.
class ColorPicker : public Component {
public:
    /// Set it at any time; the event tells only of what a person does.
    Vec3 hsb{0, 1, 1};
    Event<Vec3> onColorChange;
    Ref<Image> field, hueBar;  // the first child of each is its knob

    void onStart() override;
    void onPointerDown(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override { pick(event); }
    void onFrame() override;

    FIELDS(hsb, onColorChange, field, hueBar)

private:
    void pick(const PointerEvent& event);

    bool picksHue_ = false;  // the finger came down on the bar
    float shownHue_ = -1;
};

}  // namespace engine
