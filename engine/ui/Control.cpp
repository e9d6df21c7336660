#include "engine/ui/Control.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"
#include "engine/ui/Focus.h"
#include "engine/ui/Graphic.h"

namespace engine {

bool Control::canBeUsed() const {
    const Box* box = get<Box>();
    return interactable && isActiveAndEnabled() && (!box || box->isInteractable());
}

bool Control::hasFocus() const { return focus().holder() == this; }

Control::State Control::state() const {
    if (!canBeUsed()) return State::Disabled;
    if (isPressed()) return State::Pressed;
    if (hasFocus() && focus().isByKeyboard()) return State::Selected;
    return isHovered_ ? State::Highlighted : State::Normal;
}

/// A second finger on the same control is ignored, so that nothing fires twice; but a drum wants it. Nor does
/// a press count that was made while it couldn't be used, and has waited for its frame.
void Control::onPointerDown(PointerEvent& event) {
    if ((isPressed() && !takesEachFinger) || !canBeUsed() || input().latestPressAt() < disabledAt_) return;
    if (isPressed()) {
        depth_ = speed_ = 0;
        released(event);
    }
    pressedBy_ = tappedBy_ = event.pointer;
    pressed(event);
}

void Control::onPointerUp(PointerEvent& event) {
    if (pressedBy_ != event.pointer) return;
    pressedBy_ = -1;
    released(event);
}

void Control::onClick(PointerEvent& event) {
    if (tappedBy_ != event.pointer) return;
    tappedBy_ = -1;
    if (canBeUsed()) activated();
}

bool Control::isActivatedAgain() {
    constexpr double doubleClick = 0.5;  // seconds
    if (input().isWithin(doubleClick, activatedAt_)) return true;
    activatedAt_ = input().latestPressAt();
    return false;
}

void Control::keyPressed(const KeyStroke& stroke) {
    const bool isTap = stroke.key == "return" || stroke.key == "space";
    if (isTap && !stroke.isRepeat && focus().isByKeyboard()) activated();
}

void Control::onHover(bool isOver) { isHovered_ = isOver; }

void Control::onDisable() {
    pressedBy_ = tappedBy_ = -1;
    isHovered_ = false;
    hasShown_ = false;
    depth_ = speed_ = 0;
    transform().setGive(Vec2(1));
}

void Control::onLateFrame() {
    const State now = state();
    if (now == State::Disabled) {  // when it can be used again, it is for something else
        tappedBy_ = -1;
        disabledAt_ = Time::realNow;
    }
    if (!hasShown_ || now != shown_) showState(now, !hasShown_);
    shown_ = now;
    hasShown_ = true;
    fade();
    spring();
}

void Control::showState(State state, bool atOnce) {
    const Color of[] = {colors.normal, colors.highlighted, colors.pressed, colors.selected, colors.disabled};
    const float m = colors.colorMultiplier;
    fadeTo_ = of[int(state)] * Color{m, m, m, 1};
    const Graphic* graphic = findFace();
    fadeFrom_ = graphic ? graphic->tint : fadeTo_;
    fadeTime_ = 0;
    fadeLength_ = atOnce ? 0 : colors.fadeDuration;
    if (graphic) findFace()->tint = atOnce ? fadeTo_ : fadeFrom_;
}

Graphic* Control::findFace() const { return face ? face.get() : get<Graphic>(); }

void Control::fade() {
    if (fadeTime_ >= fadeLength_) return;
    fadeTime_ = std::min(fadeTime_ + Time::realDelta, fadeLength_);
    if (Graphic* graphic = findFace()) graphic->tint = mix(fadeFrom_, fadeTo_, fadeTime_ / fadeLength_);
}

/// In quickly, and out with a small bounce. It is also a little wider while it is flatter.
void Control::spring() {
    constexpr float stiffness = 900, friction = 32;  // per second squared, per second
    const float goal = isPressed() ? 1 : 0;
    if (squash == 0 || (depth_ == goal && speed_ == 0)) return;
    for (float left = std::min(Time::realDelta, 0.1f); left > 0; left -= 0.004f) {
        const float step = std::min(left, 0.004f);
        speed_ += (stiffness * (goal - depth_) - friction * speed_) * step;
        depth_ += speed_ * step;
    }
    if (std::abs(depth_ - goal) < 0.002f && std::abs(speed_) < 0.05f) depth_ = goal, speed_ = 0;
    transform().setGive({1 - depth_ * squash * 0.4f, 1 - depth_ * squash});
}

}  // namespace engine
