#pragma once

#include <string>

namespace engine {

struct KeyStroke;

/// Somebody's wish for text. As long as anybody has one, the keyboard gives text (`TextTyped`) beside its
/// keys: with accents, and composed where the language needs that. A touch screen may then bring up a
/// keyboard of its own.
class TextWish {
public:
    TextWish() = default;
    TextWish(const TextWish&) = delete;
    ~TextWish() { set(false); }

    void set(bool isWanted);
    /// For whoever can be typed to without a field: the wish comes with the first key that a real keyboard
    /// sends, so that no other covers the screen. Gives what that key has typed, if there was no text for it.
    std::string setBy(const KeyStroke& first);

private:
    bool isWanted_ = false;
};

bool isTextInputOn();

}  // namespace engine
