/*
 * Fills a dialog with a question and two buttons and runs the callback of the button that is
 * pressed. Words reach a label as plain text or by a key. The key's way starts from the text that
 * the label already has, so plain words have to be set before the key.
 */
#include "app/road/KelvaroNotificationManagerScript.h"

#include "app/localization/KelvaroLocalizedText.h"
#include "app/localization/Worded.h"
#include "engine/ui/forms/Dialog.h"

namespace Kelvaro {

REGISTER(KelvaroNotificationManagerScript);

namespace {

engine::Label& labelOf(const engine::Button& button) {
    return *engine::Ref(button.object().getBelow<engine::Label>(/*inactiveToo=*/true));
}

// Hands the label's present text on together with the key.
void translate(engine::Label& label, const std::string& key) {
    label.object().getOrAdd<KelvaroLocalizedText>().manuallyUpdateOnly = true;
    KelvaroLocalizedText::write(label, label.text, key);
}

}  // namespace

void KelvaroNotificationManagerScript::initNotificationWindow(Callback windowConfirmed,
                                                              Callback windowCancelled,
                                                              const std::string& question) {
    // Nothing runs yet: the callbacks wait for a button. A second call replaces the question and
    // both callbacks.
    questionText->text = question;
    confirmedCallback = std::move(windowConfirmed);
    cancelledCallback = std::move(windowCancelled);
}

/// Each of two buttons has its half of the panel; a single one is in the middle.
void KelvaroNotificationManagerScript::offerCancel(bool isOffered) {
    cancelButton->object().setActive(isOffered);
    auto& confirm = *confirmButton->get<engine::Box>();
    // With "Cancel", the button spans 0.5 to 1 of the panel and mirrors the other's offset: 20
    // there gives -20 here. Alone it spans 0.25 to 0.75, which is just as wide, with no offset.
    confirm.anchorMin.x = isOffered ? 0.5f : 0.25f;
    confirm.anchorMax.x = isOffered ? 1 : 0.75f;
    confirm.position.x = isOffered ? -cancelButton->get<engine::Box>()->position.x : 0;
}

void KelvaroNotificationManagerScript::buttonConfirmed() {
    // An empty `std::function` throws when it is called, so a callback that wasn't given has to be
    // passed over.
    if (confirmedCallback) confirmedCallback();
}

void KelvaroNotificationManagerScript::buttonCancel() {
    if (cancelledCallback) cancelledCallback();
}

void KelvaroNotificationManagerScript::setConfirmButtonText(const std::string& text) {
    KelvaroLocalizedText::write(labelOf(*confirmButton), text, {});
}

void KelvaroNotificationManagerScript::setCancelButtonText(const std::string& text) {
    KelvaroLocalizedText::write(labelOf(*cancelButton), text, {});
}

void KelvaroNotificationManagerScript::offerYesAndNo() {
    setConfirmButtonText(worded("yes", "Yes"));
    setCancelButtonText(worded("no", "No"));
    object().getBelow<engine::Dialog>()->isChoice = true;
}

/// The colours of a button's states only shade its face, so it is the face that changes.
void KelvaroNotificationManagerScript::changeConfirmColorToColor(engine::Color color) {
    // A button without a graphic of its own keeps its look.
    if (auto* face = confirmButton->get<engine::Graphic>()) face->color = color;
}

void KelvaroNotificationManagerScript::addQuestionTranslationKeyAndTranslate(const std::string& key) {
    translate(*questionText, key);
}

void KelvaroNotificationManagerScript::addConfirmButtonTranslationKeyAndTranslate(const std::string& key) {
    translate(labelOf(*confirmButton), key);
}

void KelvaroNotificationManagerScript::addCancelButtonTranslationKeyAndTranslate(const std::string& key) {
    translate(labelOf(*cancelButton), key);
}

}  // namespace Kelvaro
