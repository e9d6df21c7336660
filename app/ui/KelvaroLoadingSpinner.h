#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// Turns while something is being waited for, and gives up by itself after a while.
class KelvaroLoadingSpinner : public engine::Component {
public:
    engine::Ref<engine::SceneObject> spinRectComponent;  // what turns
    float rotateSpeed = -200;                            // degrees a second, against the clock
    float timoutTimer = 20;                              // seconds that it may take
    float timer = 15;                                    // seconds left
    bool appNotFocused = false;  // the next frame holds the time that the app was away

    void setCustomTimeOut(float seconds) { timer = seconds; }

    void onEnable() override { timer = timoutTimer; }
    void onFrame() override;
    void onAppFocus(bool) override { appNotFocused = true; }
    void onAppPause(bool) override { appNotFocused = true; }

    FIELDS(spinRectComponent, rotateSpeed, timoutTimer, timer)
    OPERATIONS(setCustomTimeOut)
};

}  // namespace Kelvaro
