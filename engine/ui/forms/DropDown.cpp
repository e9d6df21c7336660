/*
 * Makes the list from its template when it is opened and destroys it when it is closed, so `open_`
 * also tells whether it is open. While it is, keys and typed letters move the highlight in the
 * list, and a pick goes through `choose`, which closes the list, stores the index and then tells
 * the listeners.
 */
#include "engine/ui/forms/DropDown.h"

#include <glib.h>

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Focus.h"
#include "engine/ui/forms/OptionList.h"

namespace engine {

REGISTER(DropDown);

std::string DropDown::selectedText() const {
    const bool isThere = selectedIndex >= 0 && selectedIndex < int(options.size());
    return isThere ? options[std::size_t(selectedIndex)] : "";
}

void DropDown::clearOptions() {
    options.clear();
    selectedIndex = -1;
}

/// The list lies on top of everything else on the canvas.
void DropDown::open() {
    if (open_ || options.empty() || !list) return;
    SceneObject* top = &object();
    // Goes on to the root, so of nested canvases the outermost wins; without any, the list is made
    // under this object.
    for (SceneObject* above = top; above; above = above->parent())
        if (above->get<Canvas>()) top = above;
    SceneObject& made = list->make(top);
    open_ = made.get<OptionList>();
    if (open_) open_->show(*this);
}

void DropDown::close() {
    if (open_) world().destroy(open_->object());
    open_ = nullptr;
}

void DropDown::choose(int index) {
    close();
    // Picking the same option again closes the list but raises no event.
    const bool isNew = index != selectedIndex;
    selectedIndex = index;
    if (isNew) onValueChanged(this);
}

/// A press on the list takes the keyboard away as well, but to nobody.
void DropDown::focusChanged(bool hasIt) {
    if (!hasIt && focus().holder()) close();
}

void DropDown::keyPressed(const KeyStroke& stroke) {
    const std::string& key = stroke.key;
    // A key held down since it opened the list must not pick at once.
    const bool isPick = (key == "return" || key == "space") && !stroke.isRepeat;
    if (!open_) {
        if (key == "down" || key == "up" || isPick) open();
        return;
    }
    const int last = int(options.size()) - 1, here = open_->highlighted();
    if (key == "escape") return close();
    if (isPick) return choose(here);
    if (key == "down") open_->highlight(std::min(here + 1, last));
    if (key == "up") open_->highlight(std::max(here - 1, 0));
    if (key == "home") open_->highlight(0);
    if (key == "end") open_->highlight(last);
}

/// A letter goes to the next option that begins with it.
void DropDown::textTyped(const std::string& typed) {
    // A space is a pick in `keyPressed`, not the beginning of an option.
    if (!open_ || typed == " ") return;
    auto folded = [](const std::string& text) {
        char* made = g_utf8_casefold(text.c_str(), -1);
        std::string result = made;
        g_free(made);
        return result;
    };
    const std::string wanted = folded(typed);
    const int count = int(options.size());
    for (int step = 1; step <= count; ++step) {
        // Starts behind the highlight and wraps round: with 5 options and 3 highlighted it tries
        // 4, 0, 1, 2 and 3, so the same letter again walks through all that match.
        const int index = (open_->highlighted() + step) % count;
        if (folded(options[std::size_t(index)]).starts_with(wanted)) return open_->highlight(index);
    }
}

void DropDown::onLateFrame() {
    Control::onLateFrame();
    if (label) label->text = selectedText();
}

void DropDown::onDisable() {
    Control::onDisable();
    // The list may hang under a canvas far above, where it would not vanish together with this
    // object.
    close();
}

}  // namespace engine
