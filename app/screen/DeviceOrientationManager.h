#pragma once

#include <array>
#include <optional>

#include "engine/core/Event.h"
#include "engine/device/Device.h"
#include "engine/scene/Component.h"

namespace Kelvaro::Util {

using engine::ScreenOrientation;

/// Turns the picture to the way the device is held, among the ways up that are allowed.
class DeviceOrientationManager : public engine::Component {
public:
    static constexpr double ORIENTATION_CHECK_INTERVAL = 0.5;  // seconds

    static inline bool AutoRotateScreen = true;
    static inline engine::Event<ScreenOrientation> OnScreenOrientationChanged;

    /// Runs once, before the first scene.
    static void Init();

    static ScreenOrientation CurrentOrientation() { return m_currentOrientation; }
    static void SetCurrentOrientation(ScreenOrientation orientation);

    /// Auto-rotation looks at once how the device is held; with `setForceRotateScreen` it then finds
    /// an allowed way up even for a device that lies flat. Any other orientation is fixed.
    static void ForceOrientation(ScreenOrientation orientation,
                                 std::optional<bool> setForceRotateScreen = std::nullopt);
    static void ForceOrientationPortrait(ScreenOrientation orientation);
    static void ForceOrientationLandscape(ScreenOrientation orientation);
    static bool IsPortrait(ScreenOrientation orientation) { return engine::isPortrait(orientation); }
    static bool IsLandscape(ScreenOrientation orientation) { return engine::isLandscape(orientation); }

    void onCreate() override;
    void onLateFrame() override;

private:
    static void checkOrientation();
    static ScreenOrientation preferred(ScreenOrientation wanted);

    static inline ScreenOrientation m_currentOrientation = ScreenOrientation::LandscapeLeft;
    static inline bool forceRotateScreen = false;
    static inline double nextOrientationCheckTime = 0;  // seconds since the start
    static inline engine::PhysicalOrientation lastKnownDeviceOrientation{};
};

}  // namespace Kelvaro::Util
