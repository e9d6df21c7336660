#include "engine/ui/Focus.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scene/Guarded.h"
#include "engine/scene/World.h"

namespace engine {

void Focus::set(Control* control) {
    isByKeyboard_ = false;
    const Ref<Control> old = holder_;
    if (old == control) return;
    holder_ = control;
    if (old) guarded(*old, "focusChanged", [&] { old->focusChanged(false); });
    if (control) guarded(*control, "focusChanged", [&] { control->focusChanged(true); });
}

void Focus::moveOn(bool backwards) {
    std::vector<Control*> stops = world().findAll<Control>();
    std::erase_if(stops, [](Control* control) { return !control->takesFocus || !control->canBeUsed(); });
    if (stops.empty()) return set(nullptr);
    if (backwards) std::reverse(stops.begin(), stops.end());
    auto here = std::find(stops.begin(), stops.end(), holder());
    set(here == stops.end() || here + 1 == stops.end() ? stops.front() : here[1]);
    isByKeyboard_ = true;
}

void Focus::step() {
    if (holder_ && !holder_->canBeUsed()) set(nullptr);
    for (const InputEvent& event : input().events()) {
        auto* pressed = std::get_if<KeyPressed>(&event);
        if (!pressed) continue;
        if (pressed->stroke.key == "tab")
            moveOn(pressed->stroke.shift);
        else if (holder_)
            guarded(*holder_, "keyPressed", [&] { holder_->keyPressed(pressed->stroke); });
    }
}

}  // namespace engine
