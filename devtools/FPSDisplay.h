#pragma once

#include <string>

#include "engine/text/Label.h"

namespace Kelvaro::Util {

/// Frames a second, in the upper left corner.
class FPSDisplay : public engine::Component {
public:
    bool _showFPS = false;
    float updateInterval = 0.5f;  // seconds

    /// From "00" to "199", made once.
    static const std::string& labelFor(float fps);

    void onFrame() override;
    void onDestroy() override;

    FIELDS(_showFPS, updateInterval)

private:
    void measure();
    void setUpLabel();

    float _fps = 0, accum = 0, timeleft = 0;
    int frames = 0;
    engine::Ref<engine::Label> label_;
};

}  // namespace Kelvaro::Util
