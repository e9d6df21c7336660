/*
 * Logs the safe area's corner, size and side edges beside the screen's width, once at start, so
 * later changes don't show.
 */
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Notes in the log what part of the screen nothing covers.
class KelvaroSafeArea : public engine::Component {
public:
    void onStart() override {
        const engine::Rect area = engine::device().safeArea();
        engine::logInfo("Safe area: {0}, {1}, {2} x {3}", area.min.x, area.min.y, area.size.x, area.size.y);
        engine::logInfo("Safe area, left edge: {0}", area.min.x);
        // Left edge plus width: 40 and 1000 give 1040.
        engine::logInfo("Safe area, right edge: {0}", area.max().x);
        engine::logInfo("Screen width: {0}", engine::graphics().screenSize().x);
    }
};
REGISTER(KelvaroSafeArea);

}  // namespace Kelvaro
