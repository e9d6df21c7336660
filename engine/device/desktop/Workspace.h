#pragma once

struct SDL_Window;

namespace engine {

/// Brings a window to the workspace that the person sees, and to the front there.
void bringHere(SDL_Window* window);

}  // namespace engine
