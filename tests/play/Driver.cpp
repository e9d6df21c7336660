#include <SDL2/SDL.h>

// The graphics driver and the font library keep some memory until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\nleak:libEGL\nleak:libGLESv2\nleak:libfontconfig\nleak:libpango\nleak:libglib";
}

extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

// Where the driver keeps what belongs to one thread, the search for leaks reads at a wrong address
// and now and then falls over it.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

namespace {

/// Holds the driver open, so that it isn't loaded anew for each engine of a process.
const bool isDriverHeld = [] {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
}();

}  // namespace
