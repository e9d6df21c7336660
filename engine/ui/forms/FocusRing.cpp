/*
 * Finds out late in each frame whether the outline is due and draws by that answer; it takes no
 * pointer hits itself.
 */
#include "engine/ui/forms/FocusRing.h"

#include "engine/ui/Focus.h"

namespace engine {

REGISTER(FocusRing);

void FocusRing::onLateFrame() {
    takesHits = false;
    const Control* control = object().getAbove<Control>();
    isSeen_ = control && control->hasFocus() && focus().isByKeyboard();
}

void FocusRing::draw(Painter& painter) {
    if (isSeen_) RoundedBox::draw(painter);
}

}  // namespace engine
