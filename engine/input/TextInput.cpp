#include "engine/input/TextInput.h"

#include <SDL2/SDL.h>

namespace engine {

void setTextInput(bool isOn) { isOn ? SDL_StartTextInput() : SDL_StopTextInput(); }

}  // namespace engine
