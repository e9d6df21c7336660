#include "engine/device/WindowLoop.h"

#include <SDL2/SDL.h>

#include <cstdlib>

#include "engine/Engine.h"
#include "engine/device/FramePace.h"
#include "engine/device/desktop/Workspace.h"
#include "engine/files/OnlyCopy.h"
#include "engine/graphics/pictures/PictureSource.h"
#include "engine/input/WindowInput.h"

namespace engine {

namespace {

/// For desktops that don't find the one in their menu by the window's name. It holds up no frame.
void showIcon(SDL_Window* window, const std::filesystem::path& file) {
    constexpr int side = 128;
    inBackground([file] {
        return PictureSource::open(file)->draw(side, side);
    }).then([window](const auto& drawn) {
        Bitmap icon = drawn.result();
        SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), side, side, 32,
                                                                        side * 4, SDL_PIXELFORMAT_RGBA32);
        SDL_SetWindowIcon(window, surface);
        SDL_FreeSurface(surface);
    });
}

class WindowLoop {
public:
    WindowLoop(Engine& engine, OnlyCopy& onlyCopy, const std::string& icon)
        : engine_(engine), onlyCopy_(onlyCopy) {
        showIcon(window_, engine.assets.folder() / icon);
    }

    void run() {
        while (!isClosing_) {
            takeCalls();
            engine_.hasFocus() ? play() : rest();
        }
    }

private:
    void play() {
        // After a halt, for a large scene or a sleeping machine, the game goes on where it was.
        constexpr double longestFrame = 1 / 3.;
        takeEvents();
        engine_.step(std::min(pace_.secondsSinceLast(), longestFrame));
        engine_.graphics.show();
        pace_.wait();
    }

    /// No time passes, but saves end and answers come in. The picture is made anew only where it was lost.
    void rest() {
        constexpr int longestWait = 250;  // milliseconds
        SDL_WaitEventTimeout(nullptr, longestWait);
        takeEvents();
        pace_.secondsSinceLast();
        engine_.update(0);
        if (!std::exchange(isPictureLost_, false) || has(SDL_WINDOW_MINIMIZED)) return;
        engine_.draw();
        engine_.graphics.show();
    }

    void takeCalls() {
        while (const auto link = onlyCopy_.takeCall()) {
            if (!link->empty()) engine_.links.open(*link);
            bringHere(window_);
        }
    }

    void takeEvents() {
        for (SDL_Event event; SDL_PollEvent(&event);) {
            if (event.type == SDL_QUIT) isClosing_ = true;
            if (event.type == SDL_WINDOWEVENT) take(event.window);
            if (event.type == SDL_KEYDOWN && leavesFullScreen(event.key.keysym)) continue;
            if (event.type == SDL_KEYDOWN && !event.key.repeat) take(event.key.keysym);
            person_.take(event);
        }
    }

    void take(const SDL_WindowEvent& change) {
        isPictureLost_ |=
            change.event == SDL_WINDOWEVENT_EXPOSED || change.event == SDL_WINDOWEVENT_SIZE_CHANGED;
        if (change.event == SDL_WINDOWEVENT_FOCUS_LOST || change.event == SDL_WINDOWEVENT_MINIMIZED)
            engine_.setFocus(false);
        if (change.event == SDL_WINDOWEVENT_FOCUS_GAINED) engine_.setFocus(true);
    }

    /// Whoever has gone there by F11 comes back by Escape, as in browsers, and the game goes on.
    bool leavesFullScreen(const SDL_Keysym& key) {
        if (key.sym != SDLK_ESCAPE || !std::exchange(wentFullScreen_, false)) return false;
        SDL_SetWindowFullscreen(window_, 0);
        return true;
    }

    void take(const SDL_Keysym& key) {
        if ((key.mod & KMOD_CTRL) && keyName(key) == "q") isClosing_ = true;
        if (key.sym != SDLK_F11) return;
        wentFullScreen_ = !has(SDL_WINDOW_FULLSCREEN);
        SDL_SetWindowFullscreen(window_, wentFullScreen_ ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    }

    bool has(SDL_WindowFlags flag) const { return SDL_GetWindowFlags(window_) & flag; }

    Engine& engine_;
    OnlyCopy& onlyCopy_;
    SDL_Window* window_ = engine_.graphics.window();
    WindowInput person_{window_};
    FramePace pace_;
    bool isClosing_ = false;
    bool wentFullScreen_ = false;
    bool isPictureLost_ = false;
};

}  // namespace

void introduceToDesktop(const std::string& title) {
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    SDL_SetHint(SDL_HINT_SCREENSAVER_INHIBIT_ACTIVITY_NAME, "Somebody is playing");
    // Through the older system of windows a picture that a desktop enlarges is blurred.
    if (std::getenv("WAYLAND_DISPLAY")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "wayland,x11");
}

void showOnScreen(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

void runInWindow(Engine& engine, OnlyCopy& onlyCopy, const std::string& icon) {
    WindowLoop(engine, onlyCopy, icon).run();
}

}  // namespace engine
