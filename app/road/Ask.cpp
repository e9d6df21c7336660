/*
 * Puts questions and notices over whatever is open. `tell` builds on `askFirst`, which makes each
 * dialog from the game manager's `confirmationDialog`, so both need a game manager that has one.
 */
#include "app/road/Ask.h"

#include "app/GameManagerScript.h"
#include "app/gate/ParentalWindow.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"

namespace Kelvaro {

void askParent(std::function<void()> action) {
    if (auto* gate = ParentalWindow::find()) return gate->ask(std::move(action));
    engine::logError("askParent - The scene has no gate");
}

void tell(const std::string& text) {
    // A text that is already on show isn't put up a second time, however often it is told.
    for (const auto* open : engine::world().findAll<KelvaroNotificationManagerScript>())
        if (open->questionText->text == text) return;
    auto& notice = askFirst(text, {});
    notice.hideCancelButton();
    engine::world().keep(notice.object());
}

// The dialog is given back so that the caller can still change its words and buttons.
KelvaroNotificationManagerScript& askFirst(const std::string& text, std::function<void()> action,
                                           std::function<void()> otherwise) {
    const auto& question = GameManagerScript::instance->confirmationDialog;
    auto& dialog = *question->make().get<KelvaroNotificationManagerScript>();
    dialog.initNotificationWindow(std::move(action), std::move(otherwise), text);
    return dialog;
}

}  // namespace Kelvaro
