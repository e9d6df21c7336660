/*
 * Takes the keyboard when it is enabled and hands it back when it is disabled; in between it looks
 * in each frame whether the person asked to leave, and answers by a click on the button that
 * stands for leaving.
 */
#include "engine/ui/forms/Dialog.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"

namespace engine {

REGISTER(Dialog);

void Dialog::onCreate() {
    auto answer = [this](const Ref<Button>& button, Event<>& event) {
        if (!button) return;
        // The handler outlives this call, but `event` refers to a member of the dialog, not to a
        // local. Hiding comes first, so a listener may show the dialog again without that being
        // undone.
        button->onClick.connect(*this, [this, &event] {
            if (!staysOpen) object().hide();
            event();
        });
    };
    answer(confirm, onConfirmed);
    answer(cancel, onCancelled);
}

void Dialog::onEnable() {
    before_ = focus().holder();
    focus().enter(object());
}

void Dialog::onFrame() {
    const bool isNotice = confirm && !(cancel && cancel->object().isActive());
    if (isNotice && !focus().holder() && !focus().isCovered(confirm->object()))
        focus().moveOn(/*backwards=*/true);  // to its button, which return then presses
    if (!focus().isAskedToLeave(object())) return;
    if (isChoice) {
        object().hide();
        return onLeft();
    }
    if (const Ref<Button>& wayOut = isNotice ? confirm : cancel) wayOut->click();
}

void Dialog::onDisable() {
    focus().leave(object());
    // The former holder may have been disabled or covered meanwhile; then it doesn't get the
    // keyboard back.
    if (before_ && before_->canBeUsed() && !focus().isCovered(before_->object())) focus().set(before_.get());
}

}  // namespace engine
