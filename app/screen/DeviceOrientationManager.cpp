/*
 * Checks at intervals how the device is held and turns the picture to match, as far as the device
 * allows. `Init()` resets the shared state and adds the object whose late frames drive the checks.
 * Each check picks a way up and passes it to `SetCurrentOrientation()`, which tells the listeners.
 * `ForceOrientation()` either fixes a way up, which stops the checks, or lets them go on.
 */
#include "app/screen/DeviceOrientationManager.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"

namespace Kelvaro::Util {

using engine::device;
using engine::logInfo;
using engine::PhysicalOrientation;
using enum engine::ScreenOrientation;

REGISTER(DeviceOrientationManager);

namespace {

/// The same shape the other way up. What is neither counts as left landscape.
ScreenOrientation mirrorOf(ScreenOrientation orientation) {
    switch (orientation) {
        case Portrait:
            return PortraitUpsideDown;
        case PortraitUpsideDown:
            return Portrait;
        case LandscapeRight:
            return LandscapeLeft;
        default:
            return LandscapeRight;
    }
}

}  // namespace

void DeviceOrientationManager::Init() {
    logInfo("DeviceOrientationManager - Init");
    AutoRotateScreen = true;
    forceRotateScreen = false;
    lastKnownDeviceOrientation = PhysicalOrientation::Unknown;
    engine::SceneObject& keeper = engine::world().add("DeviceOrientationManager");
    engine::world().keep(keeper);
    keeper.add<DeviceOrientationManager>();
}

void DeviceOrientationManager::onCreate() {
    logInfo("DeviceOrientationManager - Awake");
    m_currentOrientation = device().orientation();
    nextOrientationCheckTime = engine::Time::realNow + 1;
}

void DeviceOrientationManager::onLateFrame() {
    if (!AutoRotateScreen || engine::Time::realNow < nextOrientationCheckTime) return;
    checkOrientation();
    nextOrientationCheckTime = engine::Time::realNow + ORIENTATION_CHECK_INTERVAL;
}

void DeviceOrientationManager::checkOrientation() {
    const PhysicalOrientation held = device().physicalOrientation;
    const bool isUpright =
        held >= PhysicalOrientation::Portrait && held <= PhysicalOrientation::LandscapeRight;
    if (!isUpright && !forceRotateScreen) return;
    // One check uses the force up, whether or not it finds an allowed way up.
    forceRotateScreen = false;
    const bool isKnown = held != PhysicalOrientation::Unknown;
    // Only an unknown reading leaves the remembered one in place. After portrait, a forced check
    // with an unknown reading therefore still starts from portrait.
    if (isKnown) lastKnownDeviceOrientation = held;

    // The upright ones have the same numbers in both.
    auto wanted = ScreenOrientation(int(lastKnownDeviceOrientation));
    if (!isUpright || !device().mayRotateTo(wanted)) wanted = preferred(wanted);
    if (wanted == Unknown || wanted == device().orientation()) return;
    logInfo("DeviceOrientationManager: Old orientation: {0}", device().orientation());
    logInfo("DeviceOrientationManager: New orientation: {0}", wanted);
    SetCurrentOrientation(wanted);
}

/// The nearest to the wanted one that is allowed; unknown where none is.
ScreenOrientation DeviceOrientationManager::preferred(ScreenOrientation wanted) {
    const bool isUpright = IsPortrait(wanted) || IsLandscape(wanted);
    const ScreenOrientation first = isUpright ? wanted : LandscapeLeft;
    // If portrait is wanted but only landscape is allowed, both portraits fail and `LandscapeLeft`
    // is returned. Repeated entries do no harm.
    for (ScreenOrientation next :
         {first, mirrorOf(first), LandscapeLeft, LandscapeRight, Portrait, PortraitUpsideDown})
        if (device().mayRotateTo(next)) return next;
    return Unknown;
}

void DeviceOrientationManager::SetCurrentOrientation(ScreenOrientation orientation) {
    device().setOrientation(orientation);
    // The new value is stored before the event, so listeners that ask `CurrentOrientation()` get
    // it. Setting the same one again tells nobody.
    if (std::exchange(m_currentOrientation, orientation) != orientation)
        OnScreenOrientationChanged(orientation);
}

void DeviceOrientationManager::ForceOrientation(ScreenOrientation orientation,
                                                std::optional<bool> setForceRotateScreen) {
    logInfo("DeviceOrientationManager: ForceOrientation: {0}", orientation);
    if (orientation == Unknown) return;
    AutoRotateScreen = orientation == AutoRotation;
    if (AutoRotateScreen) {
        forceRotateScreen = setForceRotateScreen.value_or(forceRotateScreen);
        // Makes the check due at the next late frame instead of after the rest of the interval.
        nextOrientationCheckTime = engine::Time::realNow;
    } else {
        SetCurrentOrientation(orientation);
    }
}

// The force matters only with `AutoRotation`: a flat device showing landscape is then turned to an
// allowed way up, while one already in portrait is left alone.
void DeviceOrientationManager::ForceOrientationPortrait(ScreenOrientation orientation) {
    ForceOrientation(orientation, !IsPortrait(m_currentOrientation));
}

void DeviceOrientationManager::ForceOrientationLandscape(ScreenOrientation orientation) {
    ForceOrientation(orientation, !IsLandscape(m_currentOrientation));
}

}  // namespace Kelvaro::Util
