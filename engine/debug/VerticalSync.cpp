/*
 * Reads and sets SDL's swap interval, where only a positive one counts as vertical sync.
 */
#include "engine/debug/VerticalSync.h"

#include <SDL2/SDL.h>

#include "engine/graphics/Graphics.h"

namespace engine {

bool hasVerticalSync() { return graphics().window() && SDL_GL_GetSwapInterval() > 0; }

void setVerticalSync(bool isOn) {
    if (graphics().window()) SDL_GL_SetSwapInterval(isOn ? 1 : 0);
}

}  // namespace engine
