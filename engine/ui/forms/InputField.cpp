/*
 * Joins an `EditedText`, which knows caret, selection and undo, to the keyboard, the pointer and
 * the `FieldText` that shows it. The public `text` may be set from outside, so `takeOver` brings
 * `edited_` into line before it is worked with, and `edit` writes a change back and tells the
 * listeners. Text and view count places differently once there are dots or a composed text;
 * `shownPlace` and `placeShownAs` translate. The late frame shows whatever came of it all.
 */
#include "engine/ui/forms/InputField.h"

#include <SDL2/SDL.h>
#include <glib.h>

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/input/Clipboard.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/text/Characters.h"
#include "engine/ui/Focus.h"
#include "engine/ui/forms/FieldText.h"
#include "engine/ui/forms/ScrollView.h"

namespace engine {

REGISTER(InputField);

namespace {

constexpr std::string_view dot = "•";
constexpr double blink = 0.53;        // seconds
constexpr double doubleClick = 0.45;  // seconds between two presses
constexpr float sameSpot = 8;         // pixels

const Color restingEdge{0.776f, 0.812f, 0.867f};
const Color focusedEdge{0.184f, 0.498f, 0.839f};
const Color wrongEdge{0.827f, 0.227f, 0.365f};

}  // namespace

// What may be typed.

/// Without the signs that don't belong into this kind of field, nor the end of the line that was copied.
std::string InputField::accepted(std::string_view typed) const {
    constexpr const char* breaks = "\r\n";
    if (!isMultiline) {
        // If there is nothing but breaks, the search gives `npos` and all of it is removed; in the
        // next line `npos + 1` is then 0, which fits the empty rest.
        typed.remove_prefix(std::min(typed.find_first_not_of(breaks), typed.size()));
        typed.remove_suffix(typed.size() - (typed.find_last_not_of(breaks) + 1));
    }
    const std::string& now = edited_.text();
    // `before` grows with each sign taken, so the rules see the text as it will be. An empty
    // number field makes `-1,52` of `-1,5.2`: the minus stands first, and the second point is
    // dropped.
    std::string taken, before = now.substr(0, std::size_t(edited_.selectionBegin()));
    const std::string behind = now.substr(std::size_t(edited_.selectionEnd()));
    for (std::size_t place = 0; place < typed.size();) {
        char32_t sign = nextCharacter(typed, place);
        // A line end of `\r\n` thus counts as one break.
        if (sign == '\r') continue;
        const bool isBreak = sign == '\n' || sign == 0x2028 || sign == 0x2029;
        if (isBreak && !isMultiline) sign = ' ';
        if (g_unichar_iscntrl(sign) && sign != '\n') continue;
        const int digit = g_unichar_digit_value(sign);
        if (content == Content::Digits || content == Content::Number) {
            const bool isSign = (sign == '-' || sign == '+') && before.empty();
            const bool isPoint =
                (sign == '.' || sign == ',') && (before + behind).find_first_of(".,") == before.npos;
            if (digit >= 0)
                sign = char32_t('0' + digit);  // whichever script it was typed in
            else if (content == Content::Digits || !(isSign || isPoint))
                continue;
        }
        const bool isBlank = g_unichar_isspace(sign);
        if (content == Content::Email && isBlank) continue;
        if (content == Content::Name && isBlank && (before.empty() || before.back() == ' ')) continue;
        taken += toText(sign);
        before += toText(sign);
    }
    return taken;
}

/// The text may have been set from outside.
void InputField::takeOver() {
    // Both may have been changed since the last call, so they are passed on even if the text is
    // the same.
    edited_.limit = characterLimit;
    edited_.isSecret = isSecret();
    if (text == edited_.text()) return;
    edited_.setText(text);
    // `setText` may have mended invalid bytes. Without copying its result back, the texts would
    // differ at every call, and each would throw away caret and undo history.
    text = edited_.text();
    composed_.clear();
}

void InputField::edit(const std::function<void()>& change) {
    takeOver();
    stirredAt_ = Time::realNow;
    if (isReadOnly) return;
    change();
    if (text == edited_.text()) return;
    // Text and error are settled before the event, so a listener reads the new text and may set an
    // error of its own.
    text = edited_.text();
    error.clear();
    onChanged(this);
}

void InputField::type(const std::string& typed) {
    std::string rest;
    edit([&] {
        const std::string wanted = accepted(typed);
        // `insert` gives the number of bytes that had room; what lies behind them is left for the
        // next field.
        rest = wanted.substr(std::size_t(edited_.insert(wanted)));
    });
    const bool isFull = characterLimit > 0 && edited_.length() >= characterLimit;
    if (!next || !isFull || isReadOnly) return;
    // In a row of fields for one character each, `123` typed into the first leaves `1` there and
    // hands `23` to the second, which does the same. The keyboard moves along only if this field
    // had it.
    if (hasFocus()) next->select();
    if (!rest.empty()) next->type(rest);
}

// The keyboard.

void InputField::select() { focus().set(this); }

void InputField::selectAll() {
    takeOver();
    edited_.selectAll();
}

void InputField::focusChanged(bool hasIt) {
    takeOver();
    composed_.clear();
    presses_ = hasIt ? presses_ : 0;
    stirredAt_ = Time::realNow;
    textWish_.set(hasIt);
    if (hasIt) {
        // Reached by key or by code, the field is selected as a whole; a press places the caret
        // itself.
        if (!isPressed()) edited_.selectAll();
        onSelected(this);
    } else {
        // Drops the selection and lets the next visit start at the beginning.
        edited_.moveTo(0);
        onEnded(this);
    }
}

void InputField::textTyped(const std::string& typed) {
    composed_.clear();
    type(typed);
}

void InputField::textComposed(const std::string& composed, int cursor) {
    takeOver();
    if (isReadOnly) return;
    // The composed text is to replace the selection, which therefore goes as soon as composing
    // begins.
    if (!composed.empty() && edited_.hasSelection()) edit([&] { edited_.eraseBefore(); });
    composed_ = validText(composed);
    const char* begin = composed_.c_str();
    const long length = g_utf8_strlen(begin, -1);
    // The cursor counts code points, `composedCursor_` bytes: with two kana of 3 bytes each,
    // cursor 1 becomes 3. A cursor out of range is clamped to the ends.
    composedCursor_ = int(g_utf8_offset_to_pointer(begin, std::clamp(long(cursor), 0L, length)) - begin);
    stirredAt_ = Time::realNow;
}

void InputField::keyPressed(const KeyStroke& stroke) {
    if (!composed_.empty()) return;  // the input method has the keys
    takeOver();
    stirredAt_ = Time::realNow;
    const std::string& key = stroke.key;
    if (key == "escape") return focus().set(nullptr);
    if (key == "return") {
        // With control held, return submits a field of several lines too.
        if (isMultiline && !stroke.control) return type("\n");
        if (!stroke.isRepeat) submit();
        return;
    }
    if (key == "backspace" || key == "delete") return erase(stroke);
    if (stroke.control && useShortcut(stroke)) return;
    moveCaret(stroke);
}

void InputField::submit() {
    if (onSubmitted.hasListeners())
        onSubmitted(this);
    else
        focus().moveOn();
}

/// In an empty field of a row the backspace key goes on in the one before.
void InputField::erase(const KeyStroke& stroke) {
    const auto by = stroke.control ? EditedText::By::Word : EditedText::By::Character;
    if (stroke.key == "delete") return edit([&] { edited_.eraseBehind(by); });
    if (!text.empty()) return edit([&] { edited_.eraseBefore(by); });
    // Fields know their successor but not the one before, so that is searched for in the whole
    // world.
    for (InputField* field : world().findAll<InputField>()) {
        if (field->next != this) continue;
        field->select();
        field->edit([&] { field->edited_.eraseBefore(by); });
        return;
    }
}

bool InputField::useShortcut(const KeyStroke& stroke) {
    const std::string& key = stroke.key;
    if (key == "a") {
        edited_.selectAll();
    } else if (key == "c") {
        copy();
    } else if (key == "x") {
        copy();
        // A password can't be copied, so cutting leaves it alone instead of losing it.
        if (!isPassword && edited_.hasSelection()) edit([&] { edited_.eraseBefore(); });
    } else if (key == "v") {
        type(clipboardText());
    } else if (key == "y" || (key == "z" && stroke.shift)) {
        edit([&] { edited_.redo(); });
    } else if (key == "z") {
        edit([&] { edited_.undo(); });
    } else {
        // Lets control with an arrow, home or end go on to `moveCaret`.
        return false;
    }
    return true;
}

void InputField::copy() {
    if (!isPassword && edited_.hasSelection()) setClipboardText(edited_.selected());
}

void InputField::moveCaret(const KeyStroke& stroke) {
    if (!view) return;
    // An earlier key in the same frame may have changed the text; the layout asked below must be
    // that of the present one.
    showText();
    const std::string& key = stroke.key;
    const int caret = edited_.caret();
    int place = caret;
    if (key == "left" || key == "right") {
        place = besides(caret, key == "left", stroke.control);
        // An arrow without shift collapses the selection to its end on that side as seen, which
        // may be the caret or the anchor, instead of going one character further.
        if (edited_.hasSelection() && !stroke.shift && !stroke.control) {
            const int anchor = edited_.anchor();
            const bool isCaretLeft = view->layout().caret(shownPlace(caret)).min.x <
                                     view->layout().caret(shownPlace(anchor)).min.x;
            place = isCaretLeft == (key == "left") ? caret : anchor;
        }
    } else if (key == "home" || key == "end") {
        const int shown = shownPlace(caret);
        place = key == "home"
                    ? (stroke.control ? 0 : placeShownAs(view->layout().lineStart(shown)))
                    : (stroke.control ? int(text.size()) : placeShownAs(view->layout().lineEnd(shown)));
    } else if ((key == "up" || key == "down") && isMultiline) {
        place = placeShownAs(view->placeInLine(shownPlace(caret), key == "up" ? -1 : 1));
    } else {
        return;
    }
    edited_.moveTo(place, stroke.shift);
}

/// Left and right are meant as seen, in texts that are read from right to left as well.
int InputField::besides(int place, bool toTheLeft, bool byWord) {
    const int shown = shownPlace(place);
    const int step = toTheLeft ? view->layout().toTheLeft(shown) : view->layout().toTheRight(shown);
    if (!byWord || step == shown) return placeShownAs(step);
    // Compares places, not sides: where a text reads from right to left, a step to the left goes
    // forward in it and so looks for the next word.
    return step > shown ? edited_.next(place, EditedText::By::Word)
                        : edited_.previous(place, EditedText::By::Word);
}

// Finger and mouse.

int InputField::placeUnder(const PointerEvent& event) const {
    return view ? placeShownAs(view->placeAt(event.pointOn(view->transform()))) : 0;
}

/// Once places the caret, twice selects the word, three times all.
void InputField::pressed(PointerEvent& event) {
    takeOver();
    showText();
    // Stores the new time and measures against the old one in a single step.
    const double since = input().latestPressAt() - std::exchange(pressedAt_, input().latestPressAt());
    const bool isNext = since < doubleClick && glm::distance(event.position, pressedPoint_) < sameSpot;
    // Losing the keyboard sets the count to 0, so a quick press afterwards is a first one again.
    presses_ = isNext ? presses_ + 1 : 1;
    stirredAt_ = Time::realNow;
    pressedPoint_ = event.position;
    // A field for one character is selected whole, so that the next one typed replaces it.
    if (presses_ > 2 || characterLimit == 1)
        edited_.selectAll();
    else if (presses_ == 2)
        edited_.selectWord(placeUnder(event));
    else
        edited_.moveTo(placeUnder(event),
                       input().isKeyDown("left shift") || input().isKeyDown("right shift"));
}

/// A finger scrolls what the field stands on; a mouse selects.
void InputField::onBeginDrag(PointerEvent& event) {
    event.isCarrying = false;
    if (!canBeUsed() || (event.isFinger && object().getAbove<ScrollView>())) event.pass();
}

void InputField::onDrag(PointerEvent& event) {
    // There the whole selection made by the press stays as it is.
    if (characterLimit != 1) edited_.moveTo(placeUnder(event), /*selects=*/true);
    stirredAt_ = Time::realNow;
}

// What is seen.

/// Dots take the place of a password's characters; what is being composed stands at the caret.
int InputField::shownPlace(int place) const {
    // Each character is one dot, however many bytes it has, so its index times the size of a dot
    // is its place.
    const int shown = isSecret() ? edited_.indexOf(place) * int(dot.size()) : place;
    // With the caret at 2 and 3 composed bytes, place 4 is shown at 7, while place 2 stays in
    // front of them.
    return place > edited_.caret() ? shown + int(composed_.size()) : shown;
}

int InputField::placeShownAs(int shown) const {
    const int caret = isSecret() ? edited_.indexOf(edited_.caret()) * int(dot.size()) : edited_.caret();
    // The way back: 7 gives 4 again, and a point within the composed text, such as 4, falls back
    // to the caret at 2.
    if (shown > caret) shown = std::max(caret, shown - int(composed_.size()));
    return isSecret() ? edited_.placeOf(shown / int(dot.size())) : shown;
}

void InputField::showText() {
    if (!view) return;
    std::string shown = text;
    if (isSecret()) {
        shown.clear();
        for (int i = 0; i < edited_.length(); ++i) shown += dot;
    }
    // Taken before the composed text is put in, as that goes exactly here and is not part of
    // `text` yet.
    const int caret = shownPlace(edited_.caret());
    shown.insert(std::size_t(caret), composed_);
    if (view->text != shown) view->text = shown;
    // Of a text that nobody edits the beginning is shown.
    view->marks = {.caret = hasFocus() ? caret + (composed_.empty() ? 0 : composedCursor_) : 0,
                   .selectionBegin = hasFocus() ? shownPlace(edited_.selectionBegin()) : 0,
                   .selectionEnd = hasFocus() ? shownPlace(edited_.selectionEnd()) : 0,
                   .composedBegin = caret,
                   .composedEnd = caret + int(composed_.size())};
    // Counted from the last stir, so the caret is lit right after a key or press and goes dark
    // 0.53 seconds later.
    const bool isLit = std::fmod(Time::realNow - stirredAt_, 2 * blink) < blink;
    view->showsCaret = hasFocus() && !isReadOnly && isLit;
    // Goes by what is shown, so the placeholder gives way to a text still being composed.
    if (placeholder) placeholder->setEnabled(shown.empty());
}

void InputField::showEdge() {
    if (errorLabel) errorLabel->text = error;
    auto* box = dynamic_cast<RoundedBox*>(findFace());
    if (!box) return;
    const Color goal = !error.empty() ? wrongEdge : hasFocus() ? focusedEdge : restingEdge;
    // The exponent makes the fade independent of the frame rate: 0.05 seconds cover about 63
    // percent of the way, in one frame or in two.
    box->borderColor = mix(box->borderColor, goal, 1 - std::exp(-20 * Time::realDelta));
}

/// An input method shows its choices beside the caret.
void InputField::placeCandidates() {
    const Camera* camera = graphics().mainCamera();
    if (!view || !camera) return;
    const Bounds caret = view->caretBounds();
    const Vec2 low = camera->toScreen(caret.min()), high = camera->toScreen(caret.max());
    int width = 1, height = 1;
    SDL_GetWindowSize(graphics().window(), &width, &height);
    // SDL wants window units, which can be larger than the screen's pixels, and counts y from the
    // top. In a window 600 high with 1200 pixels, an upper edge at 1000 becomes 600 - 500 = 100.
    const Vec2 scale = Vec2(width, height) / graphics().screenSize();
    const SDL_Rect area{int(low.x * scale.x), height - int(high.y * scale.y),
                        std::max(int((high.x - low.x) * scale.x), 1), int((high.y - low.y) * scale.y)};
    SDL_SetTextInputRect(&area);
}

void InputField::onLateFrame() {
    Control::onLateFrame();
    // In this order a text set from outside is seen in the same frame, and the candidates are
    // placed by the marks that `showText` has just set.
    takeOver();
    showText();
    showEdge();
    if (hasFocus()) placeCandidates();
}

void InputField::onDisable() {
    Control::onDisable();
    // An unfinished composition was never part of `text`; kept, it would be shown again and block
    // the keys once the field is back.
    composed_.clear();
}

}  // namespace engine
