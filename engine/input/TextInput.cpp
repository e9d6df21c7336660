#include "engine/input/TextInput.h"

#include <SDL2/SDL.h>

namespace engine {

void setTextInput(bool isOn) { isOn ? SDL_StartTextInput() : SDL_StopTextInput(); }

bool isTextInputOn() { return SDL_IsTextInputActive(); }

}  // namespace engine
