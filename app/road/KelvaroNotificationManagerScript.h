#pragma once

#include <functional>
#include <string>

#include "engine/text/Label.h"
#include "engine/ui/Button.h"

namespace Kelvaro {

/// A question to a parent, with a button to agree and one to leave it. It is made from the game
/// manager's `confirmationDialog`, whose buttons also close it.
class KelvaroNotificationManagerScript : public engine::Component {
public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Button> confirmButton, cancelButton;
    engine::Ref<engine::Label> questionText;

    /// Either callback may be none.
    void initNotificationWindow(Callback windowConfirmed, Callback windowCancelled,
                                const std::string& question);
    void buttonConfirmed();
    void buttonCancel();

    void setConfirmButtonText(const std::string& text);
    void setCancelButtonText(const std::string& text);
    /// In place of agreeing and leaving there are two answers. The escape key is neither of them.
    void offerYesAndNo();
    void hideCancelButton() { offerCancel(false); }
    void showCancelButton() { offerCancel(true); }
    void changeConfirmColorToColor(engine::Color color);

    // In products of several languages the key's text takes the place of the given one.

    void addQuestionTranslationKeyAndTranslate(const std::string& key);
    void addConfirmButtonTranslationKeyAndTranslate(const std::string& key);
    void addCancelButtonTranslationKeyAndTranslate(const std::string& key);

    FIELDS(confirmButton, cancelButton, questionText)
    OPERATIONS(buttonConfirmed, buttonCancel)

private:
    void offerCancel(bool isOffered);

    Callback confirmedCallback, cancelledCallback;
};

}  // namespace Kelvaro
