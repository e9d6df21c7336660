#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Camera.h"

namespace Kelvaro {

/// Pictures for the stores: at the space key, each screen of a mock-up of a device in each language.
/// They go to "Screenshots" and "ScreenshotsTmp" beside the app's files.
class ScreenShooter : public engine::Component {
public:
    engine::Ref<engine::Camera> cam, mainCamera;
    engine::Ref<engine::SceneObject> currentDeviceGO;  // its children are the screens
    engine::Ref<engine::SceneObject> currentScreenGO;
    std::vector<engine::Ref<engine::SceneObject>> devices;
    std::string screenshotPath = "shots1";
    bool isTakingScreenshot = false;

    /// Does nothing while the last series is still being taken.
    void TakeDeviceScreenshots();
    void HideAllDevices();
    static void HideAllScreens(engine::SceneObject& device);
    /// Fits the cameras to the screen's first sprite.
    void PrepareScreenshot();
    static engine::Vec2 GetDimensionInPX(const engine::SceneObject& object);

    void onFrame() override;
    void onDisable() override { isTakingScreenshot = false; }

    FIELDS(cam, mainCamera, currentDeviceGO, devices, screenshotPath)
    OPERATIONS(TakeDeviceScreenshots)

private:
    engine::Routine takeSeries();
    engine::Routine TakeLocalizedScreenshots();
    void save(const std::string& language, const std::string& folder);
};

}  // namespace Kelvaro
