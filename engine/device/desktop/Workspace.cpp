#include "engine/device/desktop/Workspace.h"

// The X11 headers define words like None and Status for all that comes after them, so this stands alone in
// its folder.
#include <SDL2/SDL_syswm.h>
#include <X11/Xatom.h>

#include <optional>

namespace engine {

namespace {

/// Asks what X11's desktops grant a window. SDL would wait until the window is on the screen, which one on
/// another workspace never is.
class X11Desktop {
public:
    X11Desktop(Display* display, Window window) : display_(display), window_(window) {}

    void bringHere() const {
        constexpr long askedByPerson = 2;
        if (const auto workspace = present()) send("_NET_WM_DESKTOP", *workspace, askedByPerson);
        send("_NET_ACTIVE_WINDOW", askedByPerson);
        XFlush(display_);
    }

private:
    Atom name(const char* text) const { return XInternAtom(display_, text, False); }
    Window root() const { return DefaultRootWindow(display_); }

    std::optional<long> present() const {
        Atom type = None;
        int bits = 0;
        unsigned long count = 0, rest = 0;
        unsigned char* value = nullptr;
        XGetWindowProperty(display_, root(), name("_NET_CURRENT_DESKTOP"), 0, 1, False, XA_CARDINAL, &type,
                           &bits, &count, &rest, &value);
        const std::optional<long> workspace =
            count == 1 && bits == 32 ? std::optional(*reinterpret_cast<long*>(value)) : std::nullopt;
        if (value) XFree(value);
        return workspace;
    }

    void send(const char* wish, long first, long second = 0) const {
        XEvent event{};
        event.xclient = {.type = ClientMessage, .window = window_, .message_type = name(wish), .format = 32};
        event.xclient.data.l[0] = first;
        event.xclient.data.l[1] = second;
        XSendEvent(display_, root(), False, SubstructureNotifyMask | SubstructureRedirectMask, &event);
    }

    Display* const display_;
    const Window window_;
};

}  // namespace

void bringHere(SDL_Window* window) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (SDL_GetWindowWMInfo(window, &system) && system.subsystem == SDL_SYSWM_X11)
        return X11Desktop(system.info.x11.display, system.info.x11.window).bringHere();
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS) return;
    // Elsewhere a window that is shown anew appears where the person is.
    SDL_HideWindow(window);
    SDL_ShowWindow(window);
    SDL_RaiseWindow(window);
}

}  // namespace engine
