#pragma once

#include <utility>

#include "engine/core/Service.h"
#include "engine/input/Input.h"
#include "engine/input/TextInput.h"
#include "engine/ui/Control.h"

namespace engine {

/// Which control has the keyboard. A press gives it away or takes it; the tab key moves it on in the
/// order of the tree.
class Focus : public Service<Focus> {
public:
    Control* holder() const { return holder_.get(); }
    /// None: nobody has it.
    void set(Control* control);
    /// The same by a press: whoever points sees where they are.
    void point(Control* control) {
        isByKeyboard_ = false;
        set(control);
    }
    void moveOn(bool backwards = false);
    /// From now on the tab key stays within this object, as in a dialog, until that is left.
    void enter(SceneObject& area);
    void leave(SceneObject& area);
    /// Something is open over the screen: a dialog, or a list.
    bool isWithinArea() { return area(); }
    /// What is open over the screen covers the object, which is no part of it.
    bool isCovered(const SceneObject& object) { return area() && !object.isBelow(*area()); }
    /// Escape was pressed in this frame, and is meant for what was entered last: this object.
    bool isAskedToLeave(const SceneObject& area) const { return askedToLeave_ == &area; }
    /// Escape came up in this frame, with nothing entered and nobody typing. Only the first to ask hears it.
    /// Held down it is one, and none while other keys are down: then a hand has fallen on the keyboard.
    bool takeEscape() { return std::exchange(hasEscape_, false); }
    /// Whether the person gets about by keyboard, and needs to see where they are.
    bool isByKeyboard() const { return holder_ && isByKeyboard_; }

    /// Tab, return and space of this frame.
    void step();

private:
    /// What was entered last, of all that is still there.
    SceneObject* area();
    void followEscape(const InputEvent& event);
    void tell(Control& holder, const InputEvent& event);

    Ref<Control> holder_;
    TextWish text_;  // of one that is no field
    std::vector<Ref<SceneObject>> areas_;
    Ref<SceneObject> askedToLeave_;
    bool hasEscape_ = false;
    bool isEscapeDown_ = false;  // alone, and meant for nobody else
    bool isByKeyboard_ = false;
};

inline Focus& focus() { return Focus::current(); }

}  // namespace engine
