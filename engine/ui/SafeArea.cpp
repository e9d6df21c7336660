/*
 * Turns the device's safe area into anchors, as shares of the screen; position and size become 0
 * so that nothing is added to them.
 */
#include "engine/ui/SafeArea.h"

#include "engine/device/Device.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(SafeArea);

void SafeArea::shape(Box& own, const Rect&) {
    const Rect safe = device().safeArea();
    own.anchorMin = safe.min / graphics().screenSize();
    own.anchorMax = safe.max() / graphics().screenSize();
    own.position = own.size = Vec2(0);
}

}  // namespace engine
