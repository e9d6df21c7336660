/*
 * Turns a press or drag into a share of the bar or the field, stores it in `hsb` and tells the
 * listeners. The frame step reads `hsb` back, so a colour set from outside moves the knobs and
 * repaints the field as well, but without an event.
 */
#include "engine/ui/forms/ColorPicker.h"

#include "engine/graphics/pictures/Gradient.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(ColorPicker);

Color colorFromHsb(Vec3 hsb) {
    // Hue 0 gives the turns (0, 2/3, 1/3), which the next line folds into (1, 0, 0), red; hue 1/3
    // gives green.
    const Vec3 turn = glm::fract(hsb.x + Vec3(1, 2 / 3.f, 1 / 3.f));
    const Vec3 pure = glm::clamp(glm::abs(turn * 6.f - 3.f) - 1.f, 0.f, 1.f);
    const Vec3 rgb = glm::mix(Vec3(1), pure, hsb.y) * hsb.z;
    return {rgb.r, rgb.g, rgb.b, 1};
}

void ColorPicker::onStart() {
    Gradient rainbow;
    for (int sixth = 0; sixth <= 6; ++sixth)
        rainbow.stops.push_back({float(sixth) / 6, colorFromHsb({float(sixth) / 6, 1, 1})});
    hueBar->picture = Picture::fromGradient(rainbow);
}

void ColorPicker::onPointerDown(PointerEvent& event) {
    // Settled at the press, so a drag that strays off the bar still changes the hue.
    picksHue_ = event.pressed == &hueBar->object();
    pick(event);
}

void ColorPicker::onBeginDrag(PointerEvent& event) { event.isCarrying = false; }

void ColorPicker::pick(const PointerEvent& event) {
    const Image& part = picksHue_ ? *hueBar : *field;
    const Vec2 point(part.transform().toLocal(event.pointOn(part.transform())));
    const Vec2 share = glm::clamp((point - part.area().min) / part.area().size, 0.f, 1.f);
    hsb = picksHue_ ? Vec3(share.x, hsb.y, hsb.z) : Vec3(hsb.x, share);
    onColorChange(hsb);
}

void ColorPicker::onFrame() {
    const auto placeKnob = [](const Image& part, Vec2 share) {
        Box& knob = *part.object().child(0)->get<Box>();
        knob.anchorMin = knob.anchorMax = share;
    };
    placeKnob(*hueBar, {hsb.x, 0.5f});
    placeKnob(*field, {hsb.y, hsb.z});
    // Nothing but the hue alters the field's corners. `shownHue_` starts at -1, outside the range,
    // so the first frame paints them.
    if (std::exchange(shownHue_, hsb.x) == hsb.x) return;
    field->picture = Picture::fromGradient(
        {.kind = Gradient::Kind::Corners,
         .corners = {Color::black(), Color::white(), colorFromHsb({hsb.x, 1, 1}), Color::black()}});
}

}  // namespace engine
