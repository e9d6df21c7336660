/*
 * Keeps one control as holder of the keyboard and passes key and text events to it, except tab,
 * which moves the holder on. Entered areas form a stack: the last one that still exists limits
 * where tab goes and is the one that escape asks to leave. Each step clears the escape answers of
 * the step before, then handles the events in their order.
 */
#include "engine/ui/Focus.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scene/Guarded.h"
#include "engine/scene/World.h"
#include "engine/ui/forms/InputField.h"

namespace engine {

void Focus::set(Control* control) {
    const Ref<Control> old = holder_;
    if (old == control) return;
    // Stored before either control is told, so that a callback asking for the holder sees the new
    // one.
    holder_ = control;
    text_.set(false);
    if (old) guarded(*old, "focusChanged", [&] { old->focusChanged(false); });
    if (control) guarded(*control, "focusChanged", [&] { control->focusChanged(true); });
}

SceneObject* Focus::area() {
    // An area that is gone without leave drops out here, and the one entered before it counts
    // again.
    std::erase_if(areas_, [](auto& entered) { return !entered; });
    return areas_.empty() ? nullptr : areas_.back().get();
}

void Focus::enter(SceneObject& area) {
    areas_.push_back(&area);
    set(nullptr);
}

void Focus::leave(SceneObject& area) {
    std::erase_if(areas_, [&](auto& entered) { return entered == &area; });
    if (holder_ && holder_->object().isBelow(area)) set(nullptr);
}

void Focus::moveOn(bool backwards) {
    std::vector<Control*> stops = world().findAll<Control>();
    std::erase_if(stops, [](Control* control) { return !control->takesKeys() || !control->canBeUsed(); });
    if (SceneObject* open = area())
        std::erase_if(stops, [&](Control* control) { return !control->object().isBelow(*open); });
    if (stops.empty()) return set(nullptr);
    if (backwards) std::reverse(stops.begin(), stops.end());
    // With stops A, B and C, C leads back to A; backwards the list is reversed, so A leads to C. A
    // holder that is not among the stops leads to the first.
    auto here = std::find(stops.begin(), stops.end(), holder());
    set(here == stops.end() || here + 1 == stops.end() ? stops.front() : here[1]);
    isByKeyboard_ = true;
}

void Focus::step() {
    if (holder_ && !holder_->canBeUsed()) set(nullptr);
    askedToLeave_ = nullptr;
    hasEscape_ = false;
    for (const InputEvent& event : input().events()) {
        auto* pressed = std::get_if<KeyPressed>(&event);
        // Comes before the holder hears of the key, since its response may change the very holder
        // or area that decides whom escape is meant for.
        followEscape(event);
        if (pressed && pressed->stroke.key == "tab")
            moveOn(pressed->stroke.shift);
        else if (holder_)
            tell(*holder_, event);
    }
}

void Focus::followEscape(const InputEvent& event) {
    const auto* pressed = std::get_if<KeyPressed>(&event);
    const auto* released = std::get_if<KeyReleased>(&event);
    if (pressed && !pressed->stroke.isRepeat) {
        const bool isFree = pressed->stroke.key == "escape" && !(holder_ && holder_->usesEscape());
        if (isFree) askedToLeave_ = area();
        // Another key pressed while escape is held makes isFree false and so calls the escape off.
        // Repeats don't get here, so holding it down changes nothing.
        isEscapeDown_ = isFree && !askedToLeave_ && !dynamic_cast<InputField*>(holder()) &&
                        !input().isKeyDownBeside("escape");
    } else if (released && released->key == "escape") {
        // The exchange comes first, so the release ends the press even where an area entered
        // meanwhile withholds the answer.
        hasEscape_ = std::exchange(isEscapeDown_, false) && !area();
    } else if (std::holds_alternative<AllReleased>(event)) {
        isEscapeDown_ = false;
    }
}

void Focus::tell(Control& holder, const InputEvent& event) {
    if (auto* pressed = std::get_if<KeyPressed>(&event))
        guarded(holder, "keyPressed", [&] {
            holder.keyPressed(pressed->stroke);
            // keyPressed may have moved the focus; the key must not then type into the former
            // holder as well.
            if (&holder != holder_.get() || !holder.takesText()) return;
            if (const std::string typed = text_.setBy(pressed->stroke); !typed.empty())
                holder.textTyped(typed);
        });
    else if (auto* typed = std::get_if<TextTyped>(&event))
        guarded(holder, "textTyped", [&] { holder.textTyped(typed->text); });
    else if (auto* composed = std::get_if<TextComposed>(&event))
        guarded(holder, "textComposed", [&] { holder.textComposed(composed->text, composed->cursor); });
}

}  // namespace engine
