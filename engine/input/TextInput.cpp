/*
 * Counts the wishes for text across all TextWish objects and keeps SDL's text input on while the
 * count is above zero.
 */
#include "engine/input/TextInput.h"

#include <SDL2/SDL.h>

#include "engine/input/Input.h"
#include "engine/text/Characters.h"

namespace engine {

void TextWish::set(bool isWanted) {
    static int wishes = 0;
    if (std::exchange(isWanted_, isWanted) == isWanted) return;
    wishes += isWanted ? 1 : -1;
    if (wishes == 0)
        SDL_StopTextInput();
    else if (!isTextInputOn())
        SDL_StartTextInput();
}

std::string TextWish::setBy(const KeyStroke& first) {
    constexpr std::string_view numberPad = "keypad ";
    const bool hadText = isTextInputOn();
    set(true);
    // With text on already, the key arrives as TextTyped too and would be typed twice; with
    // control or alt it is a command.
    if (hadText || first.control || first.alt) return {};
    const std::string sign =
        first.key.starts_with(numberPad) ? first.key.substr(numberPad.size()) : first.key;
    return charactersOf(sign).size() == 1 ? sign : "";
}

bool isTextInputOn() { return SDL_IsTextInputActive(); }

}  // namespace engine
