#define DOCTEST_CONFIG_IMPLEMENT
#include <SDL2/SDL.h>
#include <doctest/doctest.h>

// The graphics driver and the font library keep some memory until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\nleak:libEGL\nleak:libGLESv2\nleak:libfontconfig\nleak:libpango\nleak:libglib";
}

int main(int argumentCount, char** arguments) {
    // Held open here, so that the driver isn't loaded anew for each test.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_GL_LoadLibrary(nullptr);
    return doctest::Context(argumentCount, arguments).run();
}
