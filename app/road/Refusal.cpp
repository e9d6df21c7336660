/*
 * Builds a dialog from a template, writes the reason into it and fits it to where the refusal
 * leads. The cases build on each other: `BackToMap` keeps the template's own button, `StaysHere`
 * has it only remove the dialog, and `Nowhere` also changes the title and takes the button away.
 */
#include "app/road/Refusal.h"

#include "app/localization/KelvaroLocalizedText.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/forms/Dialog.h"

namespace Kelvaro {

void refuse(const std::string& why, AfterRefusal after) {
    // Logged before the test below, so a refusal that isn't shown still leaves its reason.
    engine::logError("It can't be opened: {0}", why);
    if (engine::world().activeScene->child("Refusal")) return;  // one is enough to leave
    const auto shown = engine::Template::load("templates/Refusal.json");
    engine::SceneObject& refusal = shown->make();
    engine::SceneObject& dialog = *refusal.child("Dialog");
    const auto write = [&](const char* label, const char* text, const char* key) {
        KelvaroLocalizedText::write(*dialog.child(label)->get<engine::Label>(), text, key);
    };
    dialog.child("Panel/Text")->get<engine::Label>()->text = why;
    if (after == AfterRefusal::BackToMap) return;
    auto& onAnswered = dialog.get<engine::Dialog>()->onConfirmed;
    // What the template has connected must go first, or it would run beside the new answer.
    onAnswered.clear();
    onAnswered.connect(refusal, [&refusal] { engine::world().destroy(refusal); });
    write("Panel/Confirm/Text", "Ok", "sign_out_ok");
    if (after == AfterRefusal::StaysHere) return;
    write("Panel/Title", "Kelvaro can't go on", "start_refused");
    dialog.child("Panel/Confirm")->hide();
}

}  // namespace Kelvaro
