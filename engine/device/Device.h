#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Service.h"

namespace engine {

/// How the picture stands on the screen, or that it may follow the way the device is held.
enum class ScreenOrientation {
    Unknown,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
    AutoRotation,
};

/// How the device is held.
enum class PhysicalOrientation {
    Unknown,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
    FaceUp,
    FaceDown,
};

struct DisplayMode {
    int width = 0, height = 0;  // pixels
    int refreshRate = 0;        // pictures a second
};

/// The machine that the app runs on, as plain values: read from the desktop when there is a
/// window, else those of a usual tablet. Tests set what they like.
class Device : public Service<Device> {
public:
    struct App {
        std::string bundleId;
        std::string version;
    };

    Device(App runningApp, bool hasWindow);

    const App app;

    // The screen.

    std::vector<DisplayMode> displayModes{{1280, 720, 60}};
    DisplayMode displayMode{1280, 720, 60};
    int targetFrameRate = -1;  // pictures a second; -1: as many as the screen shows
    float dotsPerInch = 160;
    float pixelsPerCentimetre() const { return dotsPerInch / 2.54f; }
    Vec2 safeMarginMin{0}, safeMarginMax{0};  // left and lower, right and upper edge, in pixels

    /// The part of the screen that nothing covers, in pixels from the lower left corner.
    Rect safeArea() const;
    /// Whether the screen goes dark when nobody touches it. It always may while the app is put away.
    void letScreenSleep(bool maySleep);
    /// Whether this window is in front, and whoever plays means it.
    bool hasFocus() const { return hasFocus_; }
    void setFocus(bool hasFocus);

    // Which way up. A window takes the shape that is asked for.

    PhysicalOrientation physicalOrientation = PhysicalOrientation::LandscapeLeft;
    ScreenOrientation orientation() const { return orientation_; }
    void setOrientation(ScreenOrientation orientation);
    /// Which ways up the picture may turn by itself: the first four orientations.
    bool mayRotateTo(ScreenOrientation orientation) const { return rotations_.at(std::size_t(orientation)); }
    void allowRotations(bool portrait, bool upsideDown, bool landscapeLeft, bool landscapeRight);

    // Who and where.

    std::string id = "00000000000000000000000000000000";  // the same each time, and no other device has it
    std::string model = "Tablet";
    std::string name = "Tablet";
    std::string system = "Linux";
    std::string systemVersion = "1";
    std::string language = "en";  // as the system names it: "en-GB", "he", "zh-TW" …

    // The world outside.

    /// Hands a web page or a mail draft ("mailto:…") to the desktop. False for anything else.
    bool openUrl(const std::string& url);
    std::vector<std::string> openedUrls;
    /// Asks the app store to show its review sheet, which it may or may not do. A desktop has no store.
    void askForReview() { ++reviewsAskedFor; }
    int reviewsAskedFor = 0;

private:
    void readDesktop();

    void keepScreenAwake() const;

    const bool hasWindow_;
    bool maySleep_ = true, hasFocus_ = true;
    ScreenOrientation orientation_ = ScreenOrientation::LandscapeLeft;
    std::array<bool, 6> rotations_{false, true, true, true, true, false};
};

inline Device& device() { return Device::current(); }

inline bool isPortrait(ScreenOrientation orientation) {
    return orientation == ScreenOrientation::Portrait || orientation == ScreenOrientation::PortraitUpsideDown;
}
inline bool isLandscape(ScreenOrientation orientation) {
    return orientation == ScreenOrientation::LandscapeLeft ||
           orientation == ScreenOrientation::LandscapeRight;
}

}  // namespace engine
