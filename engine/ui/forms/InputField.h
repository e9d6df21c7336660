#pragma once

#include "engine/core/Event.h"
#include "engine/input/TextInput.h"
#include "engine/ui/Control.h"
#include "engine/ui/forms/EditedText.h"

namespace engine {

class FieldText;
class Label;

/// Where a person types. `templates/forms/` has it ready to use.
///
/// Return submits, or moves on to the next control where nobody listens for that; in a field of
/// several lines it begins a new one, and submits with the control key.
class InputField : public Control {
public:
    /// What is asked for; other signs aren't taken.
    enum class Content { Any, Name, Email, Number, Digits };

    /// Set it at any time. The events tell only of what a person does.
    std::string text;
    Content content = Content::Any;
    /// In characters as people see them; 0 is none.
    int characterLimit = 0;
    /// Shows dots, and lets nothing of it into the clipboard.
    bool isPassword = false;
    bool isMultiline = false;
    bool isReadOnly = false;
    /// Takes the keyboard when this one is full, and what was typed or pasted beyond: passcodes are
    /// a row of fields of one character.
    Ref<InputField> next;
    /// What is wrong with the text; shown below the field until the person changes something.
    std::string error;

    Ref<FieldText> view;     // shows the text
    Ref<Label> placeholder;  // seen while there is none
    Ref<Label> errorLabel;

    Event<InputField*> onChanged, onSubmitted;
    /// When it takes the keyboard, and when it has lost it.
    Event<InputField*> onSelected, onEnded;

    /// As if the person had typed it.
    void type(const std::string& typed);
    void select();
    void selectAll();
    void clear() { text.clear(); }
    void setText(const std::string& newText) { text = newText; }
    void setError(const std::string& message) { error = message; }
    /// Whether a password is shown as it is.
    void setRevealed(bool isRevealed) { isRevealed_ = isRevealed; }

    std::string selectedText() const { return edited_.selected(); }

    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onLateFrame() override;
    void onDisable() override;

    MORE_FIELDS(Control, text, content, characterLimit, isPassword, isMultiline, isReadOnly, next, error,
                view, placeholder, errorLabel, onChanged, onSubmitted, onSelected, onEnded)
    OPERATIONS(type, select, selectAll, clear, setText, setError, setRevealed)

protected:
    void pressed(PointerEvent& event) override;
    void activated() override {}
    void focusChanged(bool hasFocus) override;
    void keyPressed(const KeyStroke& stroke) override;
    void textTyped(const std::string& typed) override;
    void textComposed(const std::string& composed, int cursor) override;

private:
    bool isSecret() const { return isPassword && !isRevealed_; }
    std::string accepted(std::string_view typed) const;
    void takeOver();
    void edit(const std::function<void()>& change);
    void moveCaret(const KeyStroke& stroke);
    int besides(int place, bool toTheLeft, bool byWord);
    bool useShortcut(const KeyStroke& stroke);
    void copy();
    void erase(const KeyStroke& stroke);
    void submit();

    int shownPlace(int place) const;
    int placeShownAs(int shown) const;
    int placeUnder(const PointerEvent& event) const;
    void showText();
    void showEdge();
    void placeCandidates();

    EditedText edited_;
    TextWish textWish_;
    std::string composed_;
    int composedCursor_ = 0;  // in bytes
    bool isRevealed_ = false;
    double stirredAt_ = 0;  // when the caret began to blink
    double pressedAt_ = -1;
    Vec2 pressedPoint_{0};
    int presses_ = 0;  // one after the other at one place
};

}  // namespace engine
