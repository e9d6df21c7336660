/*
 * Fills in the machine's values once, at construction, if there is a window, and later passes
 * requests about sleep, orientation and links on to SDL. The screen's data come from SDL, the
 * names and the id from uname and system files; the current mode, dots per inch, id and model keep
 * their defaults where nothing can be read. Without a window, a new orientation resizes only the
 * graphics, and links are recorded but not opened.
 */
#include "engine/device/Device.h"

#include <SDL2/SDL.h>
#include <glib.h>
#include <sys/utsname.h>

#include <algorithm>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/files/Files.h"
#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

// Leading white space, blank lines included, is skipped. A file that can't be opened gives an
// empty string, which the callers test for.
std::string firstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file) >> std::ws, line);
    return line;
}

/// What /etc/os-release calls the system, or its kernel where there is no such file.
std::string systemName(const utsname& kernel) {
    // The prefix has 13 characters and the closing quote is one more: a line of 17 characters such
    // as PRETTY_NAME="Abc" yields the 3 from index 13 on.
    std::ifstream file("/etc/os-release");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("PRETTY_NAME=\"") && line.size() > 14) return line.substr(13, line.size() - 14);
    return kernel.sysname;
}

std::string preferredLanguage() {
    // SDL may return null, and a locale may lack a country, which leaves just "en" instead of
    // "en-GB". The texts are copied before the list is freed.
    SDL_Locale* locales = SDL_GetPreferredLocales();
    std::string language = "en";
    if (locales && locales[0].language) {
        language = locales[0].language;
        if (locales[0].country) language += std::string("-") + locales[0].country;
    }
    SDL_free(locales);
    return language;
}

DisplayMode read(const SDL_DisplayMode& mode) { return {mode.w, mode.h, mode.refresh_rate}; }

}  // namespace

Device::Device(App runningApp, bool hasWindow) : app(std::move(runningApp)), hasWindow_(hasWindow) {
    if (hasWindow) readDesktop();
}

void Device::readDesktop() {
    // SDL reports a failure as a negative index; the first display is taken then.
    const int display = std::max(SDL_GetWindowDisplayIndex(graphics().window()), 0);
    SDL_DisplayMode mode;
    displayModes.clear();
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i)
        if (SDL_GetDisplayMode(display, i, &mode) == 0) displayModes.push_back(read(mode));
    if (SDL_GetCurrentDisplayMode(display, &mode) == 0) displayMode = read(mode);
    // Some drivers don't tell.
    if (displayMode.refreshRate <= 0) displayMode.refreshRate = 60;
    float diagonalDots = 0;
    if (SDL_GetDisplayDPI(display, &diagonalDots, nullptr, nullptr) == 0 && diagonalDots > 0)
        dotsPerInch = diagonalDots;

    // Zeroed first, so that the names are empty and not garbage if uname fails.
    utsname kernel{};
    uname(&kernel);
    // The machine's own id is nobody else's business.
    if (auto known = firstLine("/etc/machine-id"); !known.empty())
        id = sha256(known + app.bundleId).substr(0, 32);
    if (auto known = firstLine("/sys/devices/virtual/dmi/id/product_name"); !known.empty()) model = known;
    name = kernel.nodename;
    system = systemName(kernel);
    systemVersion = kernel.release;
    language = preferredLanguage();
}

Rect Device::safeArea() const {
    // A 1280 x 720 screen with margins (0, 20) and (0, 40) gives an area from (0, 20) with size
    // 1280 x 660.
    return {safeMarginMin, graphics().screenSize() - safeMarginMin - safeMarginMax};
}

void Device::letScreenSleep(bool maySleep) {
    maySleep_ = maySleep;
    keepScreenAwake();
}

void Device::setFocus(bool hasFocus) {
    hasFocus_ = hasFocus;
    keepScreenAwake();
}

// Both setters end here because the two flags count together: the screen is held awake only while
// sleep is forbidden and the window has focus.
void Device::keepScreenAwake() const {
    if (maySleep_ || !hasFocus_)
        SDL_EnableScreenSaver();
    else
        SDL_DisableScreenSaver();
}

void Device::setOrientation(ScreenOrientation orientation) {
    if (orientation == ScreenOrientation::Unknown || orientation == ScreenOrientation::AutoRotation) return;
    // Stored before the early returns below, so orientation() reports the request even where the
    // picture keeps its shape.
    orientation_ = orientation;
    const Vec2 size = graphics().screenSize();
    if (isPortrait(orientation) == (size.y > size.x)) return;
    Vec2 turned{size.y, size.x};
    if (hasWindow_) {
        // This flag contains the bit of SDL_WINDOW_FULLSCREEN, so both kinds of full screen are
        // left as they are.
        if (SDL_GetWindowFlags(graphics().window()) & SDL_WINDOW_FULLSCREEN_DESKTOP) return;
        SDL_Rect room;
        // Shrinks to fit but never enlarges, keeping the proportions: 1080 x 1920 in a usable 1920
        // x 1040 is scaled by 1040 / 1920 to about 585 x 1040.
        if (SDL_GetDisplayUsableBounds(0, &room) == 0)
            turned *= std::min({1.f, float(room.w) / turned.x, float(room.h) / turned.y});
        SDL_SetWindowSize(graphics().window(), int(turned.x), int(turned.y));
    }
    graphics().resize(int(turned.x), int(turned.y));
}

void Device::allowRotations(bool portrait, bool upsideDown, bool landscapeLeft, bool landscapeRight) {
    // Indexed by ScreenOrientation, so the order has to match the enum; Unknown and AutoRotation
    // stay false.
    rotations_ = {false, portrait, upsideDown, landscapeLeft, landscapeRight, false};
}

namespace {

/// Never a file, which the desktop might run.
bool isFolderOfTheApp(const std::string& url) {
    // Null for whatever isn't a well-formed file URI, which the check below refuses.
    g_autofree char* path = g_filename_from_uri(url.c_str(), nullptr, nullptr);
    std::error_code error;
    if (!path || !std::filesystem::is_directory(path, error)) return false;
    // The app's folder itself gives "." and is accepted, while a folder beside it starts with ".."
    // and is refused. Symbolic links are resolved first, and an error leaves the path empty.
    const auto below = std::filesystem::relative(path, files().folder(), error);
    return !below.empty() && *below.begin() != "..";
}

}  // namespace

bool Device::openUrl(const std::string& url) {
    const bool isOutside =
        url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
    if (!isOutside && !isFolderOfTheApp(url)) {
        logWarning("{0} is neither a web page nor a mail address", url);
        return false;
    }
    // Recorded before the desktop is asked, so a link that fails to open is listed too.
    openedUrls.push_back(url);
    if (!hasWindow_ || SDL_OpenURL(url.c_str()) == 0) return true;
    logError("The desktop can't open {0}: {1}", url.substr(0, url.find('?')), SDL_GetError());
    return false;
}

}  // namespace engine
