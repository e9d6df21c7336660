/*
 * Reads and writes the clipboard through SDL, copying the text before SDL's buffer is freed.
 */
#include "engine/input/Clipboard.h"

#include <SDL2/SDL.h>

namespace engine {

std::string clipboardText() {
    char* copied = SDL_GetClipboardText();
    const std::string text = copied ? copied : "";
    SDL_free(copied);
    return text;
}

void setClipboardText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

}  // namespace engine
