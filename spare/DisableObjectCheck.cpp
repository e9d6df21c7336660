/*
 * Compares the camera's aspect with a limit that depends on portraitMode, and hides the object if
 * the result matches disableOnDevice. disableAtState picks the moment, on creation or at the
 * start; with none the check doesn't run.
 */
#include "app/screen/ScreenShape.h"
#include "engine/core/Log.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Hides its object on phones, or on tablets.
class DisableObjectCheck : public engine::Component {
public:
    enum class DisableAtState { none, awake, start };
    enum class DisableOnDevice { none, iPhone, iPad };

    DisableAtState disableAtState = DisableAtState::none;
    DisableOnDevice disableOnDevice = DisableOnDevice::none;
    bool portraitMode = false;

    void onCreate() override {
        if (disableAtState == DisableAtState::awake) check();
    }
    void onStart() override {
        if (disableAtState == DisableAtState::start) check();
    }

    FIELDS(disableAtState, disableOnDevice, portraitMode)

private:
    void check() {
        const float aspect = cameraAspect();
        engine::logInfo("DisableObjectCheck: aspect {0}", aspect);
        // With portraitMode on, an aspect of 0.46 counts as narrow and one of 0.75 doesn't.
        const bool isNarrow = aspect < (portraitMode ? 0.65f : 1.5f);
        // DisableOnDevice::none equals neither choice, so the object then stays.
        if (disableOnDevice == (isNarrow ? DisableOnDevice::iPhone : DisableOnDevice::iPad)) object().hide();
    }
};
REGISTER(DisableObjectCheck);

}  // namespace Kelvaro
